/*
 * Shows the text components in several sizes, weights and colors, then one list of icons twice,
 * first with the solid prop and then without it, so both forms can be compared.
 */
import { ScrollView } from "react-native";
import { COLORS } from "@/ui/colors";
import { Row } from "@/ui/layout/Row";
import { Icon } from "@/ui/text/Icon";
import { MarlText } from "@/ui/text/MarlText";
import { TaveText } from "@/ui/text/TaveText";
import { WrenText } from "@/ui/text/WrenText";

/**
 * WrenText takes its weight as a boolean prop, so the computed key turns bold into the prop bold
 * set to true. The const assertion keeps the names literal for that.
 */
export default () => (
  <ScrollView contentContainerStyle={{ padding: 24, gap: 12 }}>
    <TaveText>TaveText: Iced latte, 2 × $4.50</TaveText>
    <TaveText style={{ fontSize: 14 }}>TaveText at 14</TaveText>
    <TaveText style={{ color: COLORS.RED, fontWeight: "400" }}>TaveText at 400, red</TaveText>
    <MarlText style={{ fontSize: 22 }}>MarlText: Montserrat</MarlText>
    <MarlText style={{ fontSize: 22, fontWeight: "700" }}>MarlText: Montserrat at 700</MarlText>
    <MarlText dm style={{ fontSize: 22 }}>
      MarlText dm
    </MarlText>
    {(["thin", "normal", "medium", "semiBold", "bold", "black"] as const).map((weight) => (
      <WrenText key={weight} size={20} {...{ [weight]: true }}>
        WrenText {weight}
      </WrenText>
    ))}
    <WrenText size={20} lines={1} width={240} background={COLORS.NON_ACTIVE}>
      One line that ends in an ellipsis where the box ends
    </WrenText>
    <Row style={{ gap: 16, flexWrap: "wrap" }}>
      {icons.map((name) => (
        <Icon key={name} name={name} size={24} color={COLORS.TEXT_LIGHT_BLACK} solid />
      ))}
    </Row>
    <Row style={{ gap: 16, flexWrap: "wrap" }}>
      {icons.map((name) => (
        <Icon key={name} name={name} size={24} color={COLORS.TEXT_LIGHT_BLACK} />
      ))}
    </Row>
  </ScrollView>
);

/**
 * Declared after the component that reads it, which works because rendering starts after the
 * module has loaded. The first text must end in a space, or its last name would merge with the
 * next one. Names also serve as keys, so none may repeat.
 */
const icons = (
  "times arrow-left check-circle clock search cash-register trash-alt bars cog abacus bell-exclamation " +
  "biking-mountain box-usd comment-alt-lines gift-card pencil sack-dollar exclamation-circle"
).split(" ");
