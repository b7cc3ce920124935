import { BLACK, LINE_WHITE } from "@/ui/colors";
import { Row } from "@/ui/layout/Row";
import { SPACE, TOUCH } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { WrenText } from "@/ui/text/WrenText";

/** The top of a report's page: the way back, and its title. */
export const Header = ({ label, onClose }: { label?: string; onClose: () => void }) => (
  <Row items="center" p={SPACE.S} borderBottom={1} borderColor={LINE_WHITE}>
    <Icon name="arrow-left" size={16} color={BLACK} width={TOUCH} height={TOUCH} onTouch={onClose} />
    {label ? (
      <WrenText role="heading" flex mr={TOUCH} size={18} height={24} text="center" semiBold>
        {label}
      </WrenText>
    ) : null}
  </Row>
);
