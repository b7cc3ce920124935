import { PillButton } from "@/ui/buttons/PillButton";
import { GRAY, LINE_WHITE } from "@/ui/colors";
import { Container } from "@/ui/layout/Container";
import { Row } from "@/ui/layout/Row";
import { RADIUS, SPACE, TOUCH } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { WrenText } from "@/ui/text/WrenText";
import type { Filter } from "./choices";

/** What the next report is asked for, and the button that asks. */
export const Filters = ({ filters, onGenerate }: { filters: Filter[]; onGenerate: () => void }) => (
  <Container py={SPACE.L}>
    <Row items="center" justify="between" mb={SPACE.M}>
      <WrenText size={20} height={28} semiBold>
        Filters
      </WrenText>
      <PillButton slim label="Generate Report" width={170} height={TOUCH} onTouch={onGenerate} />
    </Row>
    <Container border={1} borderColor={LINE_WHITE} borderRadius={RADIUS}>
      {filters.map(({ label, value, onTouch }, at) => (
        <Row
          key={label}
          items="center"
          px={SPACE.L}
          py={SPACE.M}
          borderBottom={at < filters.length - 1 ? 1 : 0}
          borderColor={LINE_WHITE}
          aria-label={`${label}: ${value}`}
          onTouch={onTouch}
        >
          <WrenText size={15} height={22} color={GRAY}>
            {label}
          </WrenText>
          <WrenText flex mx={SPACE.M} size={15} height={22} lines={2} text="right" medium>
            {value}
          </WrenText>
          <Icon name="chevron-right" size={12} color={GRAY} />
        </Row>
      ))}
    </Container>
  </Container>
);
