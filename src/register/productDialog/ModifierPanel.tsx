import { Component } from "react";
import { StyleSheet } from "react-native";
import { systemAlert } from "@/platform/alert";
import { selectModifierOption } from "@/pricing/selections";
import { CUSTOMIZATION_TYPES, type Customization, type CustomizationOption, type Product } from "@/records/menu";
import type { LineItemSelection } from "@/records/tickets";
import { COLORS, WHITE } from "@/ui/colors";
import { MarlText } from "@/ui/text/MarlText";
import { toDollars } from "@/values/money";
import { capitalize } from "@/values/text";
import { TwoColumns } from "./ChoiceTile";
import { Option, shownPrice } from "./Option";

export interface ModifierProps {
  modifier: Customization;
  product: Product;
  /** What is chosen so far, in all groups. */
  customizations: LineItemSelection[];
  /** Gets the new list. */
  update: (selections: LineItemSelection[]) => void;
  /** The line can't be added before something is chosen here. */
  isMissing?: boolean;
}

/** The options of one modifier group, to choose from. */
export abstract class ModifierPanel<Props extends ModifierProps, State = object> extends Component<Props, State> {
  /** Most taps concern one group: the others don't draw anew, which takes most of the time that a tap takes. */
  override shouldComponentUpdate({ modifier, product, customizations, isMissing }: Props, state: State) {
    const { props } = this;
    if (state !== this.state || modifier !== props.modifier || product !== props.product) return true;
    const before = findRelevant(modifier, props.customizations);
    const after = findRelevant(modifier, customizations);
    return isMissing !== props.isMissing || before.length !== after.length || before.some((s, at) => s !== after[at]);
  }

  /** A tap on an option, or on its counter. */
  updateOption = (option: CustomizationOption, quantity = 1) => {
    const { product, modifier, customizations, update } = this.props;
    const chosen = selectModifierOption(product, modifier, [...customizations], option, quantity, systemAlert);
    update(chosen);
    this.onChosen(chosen);
  };

  protected onChosen(_selections: LineItemSelection[]) {}

  protected ownSelections = (held = this.props.customizations) =>
    held.filter(({ MODIFIER_ID }) => MODIFIER_ID === this.props.modifier.ID);

  /** Where one price pays for all options. */
  protected renderFixedPrice() {
    const { modifier, customizations } = this.props;
    const [first] = modifier.OPTIONS;
    if (modifier.TYPE !== CUSTOMIZATION_TYPES.MULTI_SELECT_FIXED || !first) return null;
    return (
      <MarlText dm style={styles.price}>
        {toDollars(shownPrice(first, modifier, customizations), true)}
      </MarlText>
    );
  }

  protected renderOptions() {
    const { modifier, product, customizations } = this.props;
    const own = this.ownSelections();
    return (
      <TwoColumns>
        {modifier.OPTIONS.map((option) => {
          const selection = own.find(({ OPTION_ID }) => OPTION_ID === option.ID);
          return (
            <Option
              key={option.ID}
              option={option}
              modifier={modifier}
              product={product}
              selections={customizations}
              active={selection !== undefined}
              quantity={selection?.QUANTITY}
              onPress={() => this.updateOption(option)}
              onCounterPress={(quantity) => this.updateOption(option, Math.max(1, quantity))}
            />
          );
        })}
      </TwoColumns>
    );
  }
}

/** What a group shows depends on its own selections, on the size, and on the options that it waits for. */
const findRelevant = ({ ID, DEPENDENCIES = [] }: Customization, selections: LineItemSelection[]) =>
  selections.filter(
    ({ MODIFIER_ID, MODIFIER_TYPE, OPTION_ID }) =>
      MODIFIER_ID === ID ||
      MODIFIER_TYPE === CUSTOMIZATION_TYPES.VARIANT ||
      DEPENDENCIES.some((needed) => needed.OPTION_ID === OPTION_ID),
  );

interface MarkProps {
  isMissing?: boolean;
  children: string;
}

/** Says that something has to be chosen; louder once somebody has tried to go on without. */
export const RequiredMark = ({ isMissing, children }: MarkProps) => (
  <MarlText dm style={[styles.required, isMissing && styles.missing]}>
    {children}
  </MarlText>
);

interface RangeProps {
  modifier: Customization;
  isMissing?: boolean;
  capitalized?: boolean;
}

/** How many options have to be chosen, and may be. */
export function SelectionRange({ modifier, isMissing, capitalized }: RangeProps) {
  const { MIN_SELECTIONS: min, MAX_SELECTIONS: max } = modifier;
  const limits = min === max ? [max > 0 && `pick ${max}`] : [min > 0 && `min ${min}`, max > 0 && `max ${max}`];
  return limits.map(
    (limit) =>
      limit && (
        <MarlText dm key={limit} style={[styles.limit, isMissing && styles.missing]}>
          {capitalized ? capitalize(limit) : limit}
        </MarlText>
      ),
  );
}

const styles = StyleSheet.create({
  price: { flexShrink: 0, fontSize: 20, fontWeight: "700", color: COLORS.TEXT_LIGHT_BLACK },
  required: { flexShrink: 0, fontSize: 16, fontWeight: "700", color: COLORS.RED },
  limit: {
    flexShrink: 0,
    paddingVertical: 4,
    paddingHorizontal: 10,
    borderRadius: 6,
    overflow: "hidden",
    fontSize: 14,
    fontWeight: "700",
    color: COLORS.CHIP_TEXT,
    backgroundColor: COLORS.CHIP,
  },
  missing: {
    paddingVertical: 4,
    paddingHorizontal: 10,
    borderRadius: 6,
    overflow: "hidden",
    color: WHITE,
    backgroundColor: COLORS.RED,
  },
});
