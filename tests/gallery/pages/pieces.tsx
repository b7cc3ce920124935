/*
 * Shows a long dropdown, a bar of pills, boxed rows and card images. The dropdown and the bar
 * share one chosen number, so a choice in either moves both.
 */
import { Fragment, useState } from "react";
import { ScrollView } from "react-native";
import { PillBar } from "@/ui/buttons/PillBar";
import { Dropdown } from "@/ui/fields/Dropdown";
import { Row } from "@/ui/layout/Row";
import { ShadowBox } from "@/ui/layout/ShadowBox";
import { DottedRow } from "@/ui/text/DottedRow";
import { getCardImage } from "@/ui/text/getCardImage";

/**
 * Each value equals its index, from 0 to 1999, and the label repeats it, which makes a wrong row
 * easy to spot.
 */
const products = Array.from({ length: 2000 }, (_, value) => ({ label: `Product ${value}`, value }));
const brands = ["Visa", "Mastercard", "Discover", "American Express"];
const tabs = ["Sales", "Refunds", "Tips"].map((label, id) => ({ id, label }));

/** Small things that screens show and choose with. */
export default function Pieces() {
  // Null means that nothing is chosen, which the bar reads as 0 and shows as Sales. Product 7
  // gives 7 % 3 = 1, so Refunds lights up, since tab ids are indexes too.
  const [chosen, setChosen] = useState<number | null>(null);
  return (
    <ScrollView contentContainerStyle={{ padding: 24, gap: 24 }}>
      <Dropdown
        items={products}
        value={chosen}
        onChange={setChosen}
        placeholder="Choose a product"
        searchPlaceholder="Search"
      />
      <PillBar data={tabs} value={(chosen ?? 0) % 3} onChange={setChosen} />
      <ShadowBox>
        <DottedRow label="Subtotal" value="$12.00" />
        <DottedRow label="Total" value="$13.02" bold marginTop />
      </ShadowBox>
      <Row style={{ gap: 24 }}>
        <ShadowBox light style={{ flex: 1, padding: 16 }}>
          <DottedRow label="Light" value="1" />
        </ShadowBox>
        <ShadowBox alt style={{ flex: 1, padding: 16 }}>
          <DottedRow label="Alt" value="1" />
        </ShadowBox>
      </Row>
      <Row style={{ gap: 24 }}>
        {brands.map((brand) => (
          <Fragment key={brand}>{getCardImage(brand)}</Fragment>
        ))}
      </Row>
    </ScrollView>
  );
}
