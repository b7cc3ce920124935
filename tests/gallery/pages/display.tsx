import { ScrollView } from "react-native";
import { DottedRow } from "@/ui/DottedRow";
import { getCardImage } from "@/ui/getCardImage";
import { Row } from "@/ui/Row";
import { ShadowBox } from "@/ui/ShadowBox";
import { TaveText } from "@/ui/TaveText";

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
