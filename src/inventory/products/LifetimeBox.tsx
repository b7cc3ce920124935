/*
 * Shows a product's stored lifetime, a number of minutes, in one of three unit fields and saves
 * what is entered there. `show` turns stored minutes into a unit and a text, and `minutesOf` turns
 * them back, so the two have to stay inverse for whole multiples. Typing touches nothing but the
 * state; the submit key or the switch sends a value, and the new `LIFETIME` then comes back
 * through the props, where `componentDidUpdate` decides whether it may replace the text.
 */
import { Component } from "react";
import { StyleSheet, View } from "react-native";
import type { Product } from "@/records/menu";
import type { WithActions } from "@/store/setupReduxConnection";
import { NOT_REACHED, Submission } from "@/ui/dialogs/Submission";
import { FormError, NOT_SAVED_YET } from "@/ui/fields/FormError";
import { ModalText } from "@/ui/fields/ModalText";
import { Switch } from "@/ui/fields/Switch";
import { readNumber } from "@/values/readNumber";
import { explain } from "../common/numbers";
import { Box } from "../common/parts";

const UNITS = {
  MINUTES: { minutes: 1, label: "Mark new quantity as expired after (minutes):", placeholder: "25" },
  HOURS: { minutes: 60, label: "Mark new quantity as expired after (hours)", placeholder: "5" },
  DAYS: { minutes: 1440, label: "Mark new quantity as expired after (days)", placeholder: "3" },
};
type Units = keyof typeof UNITS;

interface Props extends WithActions {
  product: Product;
}

/** One field holds the lifetime; the other two are empty. */
interface State {
  units: Units;
  text: string;
}

/** After how long added stock counts as expired. The keyboard's submit key saves it. */
export class LifetimeBox extends Component<Props, State> {
  /**
   * Read from the props once, at mounting; later values come in through `componentDidUpdate`.
   */
  override state = show(this.props.product.LIFETIME);

  override componentDidUpdate({ product }: Props) {
    const { LIFETIME } = this.props.product;
    // It stays, in its unit, when it is saved, and also when an earlier save is answered or another device changes it.
    const isTyped = LIFETIME != null && minutesOf(this.state) !== (product.LIFETIME ?? 0);
    // Compared with the previous props, a text that differs from the old value is the user's own.
    // With 0 stored and 12 hours typed, 720 is not 0, so the text survives a change to 60. Null,
    // which means off, clears it in any case.
    if (LIFETIME !== product.LIFETIME && !isTyped) this.setState(show(LIFETIME));
  }

  private readonly updateLifetime = (minutes: number | null) =>
    new Submission().run({
      send: () => this.props.actions.saveLifetime(this.props.product.ID, minutes),
      failed: ["Expiration Not Saved", NOT_REACHED],
    });

  private readonly submit = () => {
    // Null stands for unreadable text and isn't sent, while 0, from an emptied field, is a real
    // lifetime and is.
    const minutes = minutesOf(this.state);
    if (minutes !== null) this.updateLifetime(minutes);
  };

  override render() {
    const { LIFETIME } = this.props.product;
    const isOn = LIFETIME != null;
    const minutes = minutesOf(this.state);
    // Without `isOn`, a product that is switched off would show the note, because its empty field
    // counts as 0 and 0 is not null.
    const unsaved = isOn && minutes !== LIFETIME ? NOT_SAVED_YET : null;
    const problem = minutes === null ? explain(this.state.text) : unsaved;
    const toggle = (
      <Switch label="Track expirations" value={isOn} onPress={() => this.updateLifetime(isOn ? null : 0)} />
    );
    return (
      <Box title="Track expirations?" end={toggle}>
        {(Object.keys(UNITS) as Units[]).map((units) => {
          // Typing in another field sets `units` to that field's unit, so the former field empties
          // by itself.
          const isChosen = units === this.state.units;
          return (
            <View key={units}>
              <ModalText
                label={UNITS[units].label}
                placeholder={UNITS[units].placeholder}
                disabled={!isOn}
                keyboardType="number-pad"
                returnKeyType="done"
                value={isChosen ? this.state.text : ""}
                onChangeText={(text) => this.setState({ units, text: text === "0" ? "" : text })}
                onSubmitEditing={this.submit}
                containerStyle={styles.field}
                labelStyle={styles.label}
              />
              <FormError error={isChosen ? problem : null} />
            </View>
          );
        })}
      </Box>
    );
  }
}

/** In the largest unit that it fills. */
function show(lifetime: number | null | undefined): State {
  // Null, undefined and 0 give the same empty field, which `minutesOf` reads as 0.
  if (!lifetime) return { units: "MINUTES", text: "" };
  // Days are tried before hours: 4320 gives 3 days, 3600 is no whole number of days and gives 60
  // hours, and 90 fits neither and stays in minutes.
  const units = (["DAYS", "HOURS"] as const).find((each) => lifetime % UNITS[each].minutes === 0) ?? "MINUTES";
  return { units, text: String(lifetime / UNITS[units].minutes) };
}

function minutesOf({ units, text }: State): number | null {
  const number = text.trim() ? readNumber(text) : 0;
  // `&&` hands on both null and 0 as they are; "3" in `DAYS` becomes 4320.
  return number && Math.round(number * UNITS[units].minutes);
}

const styles = StyleSheet.create({ field: { marginTop: 0 }, label: { fontSize: 18 } });
