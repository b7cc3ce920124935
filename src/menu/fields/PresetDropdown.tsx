/*
 * Loads the modifier presets on mounting and offers those of the wanted type in a dropdown bound
 * to the form. Until there is a list, a frame with the same label stands in its place and shows
 * either the wait or the failure with a retry.
 */
import { Component } from "react";
import { StyleSheet } from "react-native";
import { fetchModifierPresets } from "@/backoffice/products";
import { TextLink } from "@/ui/buttons/TextLink";
import { ModalDropdown } from "@/ui/fields/ModalDropdown";
import { ModalElement } from "@/ui/fields/ModalElement";
import { Loading } from "@/ui/lists/Loading";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { type Bound, fieldStyles } from "./bound";

const LABEL = "Sizing options";

/** Chooses among the back office's ready-made modifier groups of one `type`. They are read each time it comes up. */
export class PresetDropdown extends Component<Bound & { type: number }> {
  private readonly presets = new Loading(this, fetchModifierPresets);

  override componentDidMount() {
    this.presets.load();
  }

  override render() {
    const { type, ...field } = this.props;
    const { value: presets, hasFailed, load } = this.presets;
    // An empty list is truthy, so it leads to a dropdown without entries, not to a lasting
    // "Loading".
    if (!presets) {
      return (
        <ModalElement simple {...field} label={LABEL} containerStyle={fieldStyles.field} textInputStyle={styles.absent}>
          <TaveText role={hasFailed ? "alert" : undefined} style={styles.text}>
            {hasFailed ? "The sizes could not be loaded." : "Loading"}
          </TaveText>
          {hasFailed && (
            <TextLink inRow onPress={load}>
              Try Again
            </TextLink>
          )}
        </ModalElement>
      );
    }
    // Filtering happens at each render, so a new type needs no new request. A preset named Cups
    // with the internal name Bar reads "Cups - (Bar)"; without an internal name, just "Cups".
    const data = presets
      .filter(({ TYPE }) => TYPE === type)
      .map(({ ID, NAME, INTERNAL_NAME }) => ({
        value: ID,
        label: INTERNAL_NAME ? `${NAME} - (${INTERNAL_NAME})` : NAME,
      }));
    return <ModalDropdown {...field} label={LABEL} placeholder="Select preset" data={data} />;
  }
}

const styles = StyleSheet.create({
  absent: { minHeight: 55, gap: SPACE.L },
  text: { flex: 1, fontSize: 18, fontWeight: "400" },
});
