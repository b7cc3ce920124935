import { memo, useRef } from "react";
import { StyleSheet, View } from "react-native";
import { ITEM_WEIGHT_MODIFIER_TYPE, type Product } from "@/records/menu";
import type { LineItemSelection } from "@/records/tickets";
import { SectionTitle } from "../products/SectionTitle";
import { TwoColumns } from "./ChoiceTile";
import { isWeight } from "./lineDraft";
import { RequiredMark } from "./ModifierPanel";
import { Option } from "./Option";
import { unitsOf, WeightModal } from "./WeightModal";

interface Props {
  product: Product;
  customizations: LineItemSelection[];
  update: (selections: LineItemSelection[]) => void;
  /** The line can't be added without it. */
  isMissing: boolean;
}

const group = { TYPE: ITEM_WEIGHT_MODIFIER_TYPE };

/** The weight of a product that is sold by it. */
export const WeightSection = memo(function WeightSection({ product, customizations, update, isMissing }: Props) {
  const modal = useRef<WeightModal>(null);
  const cost = product.WEIGHT_UNIT_COST;
  if (!cost) return null;
  const weight = customizations.find(isWeight);
  const units = weight && ` (${unitsOf(weight)} Units)`;
  const others = customizations.filter((selection) => selection !== weight);
  const tile = { modifier: group, product, selections: customizations };
  return (
    <View>
      <WeightModal ref={modal} product={product} addWeight={(added) => update([...others, added])} />
      <View style={styles.header}>
        <SectionTitle>Weight</SectionTitle>
        <RequiredMark isMissing={isMissing && !weight}>Required</RequiredMark>
      </View>
      <TwoColumns>
        <Option {...tile} option={{ NAME: "Base Price", PRICE: product.PRICE }} active onPress={() => {}} />
        <Option
          {...tile}
          option={{ NAME: `Price per Unit${units ?? ""}`, PRICE: cost }}
          active={weight !== undefined}
          onPress={() => {
            if (weight) update(others);
            modal.current?.open();
          }}
        />
      </TwoColumns>
    </View>
  );
});

const styles = StyleSheet.create({ header: { flexDirection: "row", alignItems: "center", gap: 12 } });
