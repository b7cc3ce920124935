import { StyleSheet } from "react-native";
import { COLORS, WHITE } from "@/ui/colors";
import { Row } from "@/ui/layout/Row";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";

interface Props {
  label: string;
  icon: string;
  /** The badge's, in a row that lies on the accent colour. */
  background?: string;
}

/** A report in the side list. */
export const ReportLabel = ({ label, icon, background }: Props) => (
  <Row items="center">
    <Icon
      name={icon}
      size={17}
      color={background ? COLORS.ACCENT : WHITE}
      background={background ?? COLORS.ACCENT}
      style={styles.badge}
    />
    <TaveText numberOfLines={2} style={[styles.label, { color: background ? WHITE : COLORS.TEXT_LIGHT_BLACK }]}>
      {label}
    </TaveText>
    <Icon name="chevron-right" size={14} color={background ? WHITE : COLORS.TEXT_GRAY} />
  </Row>
);

const styles = StyleSheet.create({
  badge: { width: 40, height: 40, borderRadius: 20 },
  label: { flex: 1, marginHorizontal: SPACE.L, fontSize: 18, fontWeight: "600" },
});
