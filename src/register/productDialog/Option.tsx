import { StyleSheet } from "react-native";
import { fetchModifierMultiplier, isScaledByVariant } from "@/pricing/lines";
import { areOptionIngredientsAvailable } from "@/pricing/stock";
import type { Cents } from "@/records/common";
import {
  CUSTOMIZATION_TYPES,
  type Customization,
  type CustomizationOption,
  ITEM_WEIGHT_MODIFIER_TYPE,
  type Product,
} from "@/records/menu";
import type { LineItemSelection } from "@/records/tickets";
import { COLORS, WHITE } from "@/ui/colors";
import { toDollars } from "@/values/money";
import { ChoiceTile } from "./ChoiceTile";
import { Counter } from "./Counter";

type Priced = Pick<CustomizationOption, "NAME" | "PRICE">;

interface Props {
  option: CustomizationOption | Priced;
  /** Its `TYPE` decides how the tile looks; that alone will do for what belongs to no group. */
  modifier: Customization | Pick<Customization, "TYPE">;
  onPress: () => void;
  /** Gets the next number. */
  onCounterPress?: (quantity: number) => void;
  active?: boolean;
  quantity?: number;
  product: Product;
  /** What is chosen so far, in all groups. */
  selections: LineItemSelection[];
}

const { SINGLE_SELECT, MULTI_SELECT, MULTI_SELECT_FIXED, VARIANT } = CUSTOMIZATION_TYPES;
const plainTypes: number[] = [SINGLE_SELECT, MULTI_SELECT, MULTI_SELECT_FIXED, VARIANT, ITEM_WEIGHT_MODIFIER_TYPE];

/** An option as a tile. In groups that count, it has a counter. */
export function Option({ option, modifier, onPress, onCounterPress, active = false, quantity = 0, ...props }: Props) {
  const { product, selections } = props;
  const isPlain = plainTypes.includes(modifier.TYPE);
  const shortage =
    "ID" in option && "ID" in modifier ? areOptionIngredientsAvailable(product, option, modifier, selections) : null;
  return (
    <ChoiceTile
      name={option.NAME}
      amount={
        modifier.TYPE === MULTI_SELECT_FIXED ? undefined : toDollars(shownPrice(option, modifier, selections), true)
      }
      active={active}
      onPress={onPress}
      warning={shortage}
      veil={"ENABLED" in option && option.ENABLED === 0 && (isPlain ? "Mobile Disabled" : "Disabled")}
      counter={
        !isPlain && (
          <Counter
            value={quantity}
            onChange={(count) => onCounterPress?.(Number(count))}
            label={option.NAME}
            buttonSize={24}
            iconSize={10}
            buttonStyle={[styles.button, active && styles.activeButton]}
            iconColor={active ? COLORS.TEXT_LIGHT_BLACK : WHITE}
            textStyle={active && styles.activeCount}
            style={styles.counter}
          />
        )
      }
    />
  );
}

/** What an option costs with the chosen size, rounded down. A hair is added: 100 times 1.15 is 114.99999999999999. */
export const shownPrice = ({ PRICE }: Priced, group: Pick<Customization, "TYPE">, held: LineItemSelection[]): Cents =>
  Math.floor(PRICE * (isScaledByVariant(group.TYPE) ? fetchModifierMultiplier(held, group) : 1) + 1e-6);

const styles = StyleSheet.create({
  counter: { marginRight: 16 },
  button: { borderRadius: 6 },
  activeButton: { backgroundColor: WHITE },
  activeCount: { color: WHITE },
});
