/*
 * Lays out boxed rows of amounts, the light and alt looks of a box, and card images, all from
 * fixed values and without state.
 */
import { ScrollView } from "react-native";
import { Row } from "@/ui/layout/Row";
import { ShadowBox } from "@/ui/layout/ShadowBox";
import { DottedRow } from "@/ui/text/DottedRow";
import { getCardImage } from "@/ui/text/getCardImage";
import { TaveText } from "@/ui/text/TaveText";

/**
 * Each look has a single key, which is spread as the prop and also read back as React key and
 * caption, so a second key would not show in the caption.
 */
export default () => (
  <ScrollView contentContainerStyle={{ padding: 24, gap: 16 }}>
    <ShadowBox>
      <DottedRow label="Subtotal" value="$12.50" />
      <DottedRow label="Tax" value="$1.03" />
      <DottedRow label="Total" value="$13.53" bold marginTop />
    </ShadowBox>
    <Row style={{ gap: 24 }}>
      {[{ light: true }, { alt: true }].map((look) => (
        <ShadowBox key={Object.keys(look)[0]} {...look} style={{ flex: 1, padding: 24 }}>
          <TaveText>{Object.keys(look)[0]}</TaveText>
        </ShadowBox>
      ))}
    </Row>
    <Row items="center" style={{ gap: 24 }}>
      {["Visa", "MASTERCARD", "American Express", "discover", "other"].map((brand) => (
        <Row key={brand}>{getCardImage(brand)}</Row>
      ))}
    </Row>
  </ScrollView>
);
