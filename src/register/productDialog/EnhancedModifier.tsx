import { StyleSheet, View } from "react-native";
import { CUSTOMIZATION_TYPES } from "@/records/menu";
import type { LineItemSelection } from "@/records/tickets";
import { SPACE } from "@/ui/sizes";
import { isGroupShown } from "./groupChecks";
import { ModifierPanel, type ModifierProps, RequiredMark, SelectionRange } from "./ModifierPanel";

interface Props extends ModifierProps {
  /** Called when the group has all that it can take. */
  moveNext: () => void;
}

/** A modifier group under a tab with its name. */
export class EnhancedModifier extends ModifierPanel<Props> {
  protected override onChosen(chosen: LineItemSelection[]) {
    const { modifier, moveNext } = this.props;
    const holdsOne =
      modifier.TYPE === CUSTOMIZATION_TYPES.SINGLE_SELECT || modifier.TYPE === CUSTOMIZATION_TYPES.VARIANT;
    const limit = holdsOne ? 1 : modifier.MAX_SELECTIONS;
    // Later, when a group that the choice reveals has its tab.
    if (limit > 0 && this.ownSelections(chosen).length >= limit) setTimeout(moveNext, 50);
  }

  override render() {
    const { modifier, customizations, isMissing } = this.props;
    if (!isGroupShown(modifier, customizations)) return null;
    return (
      <View style={styles.panel}>
        <View style={styles.header}>
          {this.renderFixedPrice()}
          {modifier.REQUIRED ? <RequiredMark isMissing={isMissing}>Selection Required</RequiredMark> : null}
          <SelectionRange modifier={modifier} isMissing={isMissing} capitalized />
        </View>
        {this.renderOptions()}
      </View>
    );
  }
}

const styles = StyleSheet.create({
  panel: { paddingHorizontal: SPACE.XL },
  header: { flexDirection: "row", alignItems: "center", gap: SPACE.M, marginBottom: SPACE.M },
});
