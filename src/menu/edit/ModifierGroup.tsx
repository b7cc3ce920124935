/*
 * Draws one modifier group for editing and stores nothing itself: the switch hands the group back
 * as it stands, and a pressed option goes to the parent with its group's ID added. The parent owns
 * the data and must pass a changed group as a new object, since memo compares props by reference.
 */
import { memo } from "react";
import { StyleSheet, View } from "react-native";
import type { Customization, CustomizationOption, Product } from "@/records/menu";
import { TwoColumns } from "@/register/productDialog/ChoiceTile";
import { Option } from "@/register/productDialog/Option";
import { Switch } from "@/ui/fields/Switch";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

interface Props {
  product: Product;
  group: Customization;
  onToggle: (group: Customization) => void;
  /**
   * Gets a copy of the option whose CUSTOMIZATION_ID is set to this group's ID, so the receiver
   * needn't search the groups for its owner.
   */
  onPressOption: (option: CustomizationOption) => void;
}

/** A modifier group in the product editor: its switch, and its options as the register shows them. */
export const ModifierGroup = memo(({ product, group, onToggle, onPressOption }: Props) => (
  <View style={styles.group}>
    <View style={styles.header}>
      <TaveText style={styles.name}>{group.NAME}</TaveText>
      <Switch label={group.NAME} value={Boolean(group.ENABLED)} onPress={() => onToggle(group)} />
    </View>
    <TwoColumns>
      {group.OPTIONS.map((option) => (
        <Option
          key={option.ID}
          option={option}
          modifier={group}
          product={product}
          selections={[]}
          quantity={1}
          onPress={() => onPressOption({ ...option, CUSTOMIZATION_ID: group.ID })}
        />
      ))}
    </TwoColumns>
  </View>
));

const styles = StyleSheet.create({
  group: { marginBottom: SPACE.XL },
  header: { flexDirection: "row", alignItems: "center", gap: SPACE.L, marginBottom: SPACE.M },
  name: { flex: 1, fontWeight: "500" },
});
