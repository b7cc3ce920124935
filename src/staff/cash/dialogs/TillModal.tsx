/*
 * Offers a money field that can be typed into or filled from a count of bills and coins.
 * CountedAmount owns the form side and opens the TillModal through a ref; the modal keeps its
 * typed counts in state and hands back one total in cents when saved. That total is written into
 * the form's amount as dollars text, replacing what was there.
 */
import { Component, createRef, useRef } from "react";
import { StyleSheet, View } from "react-native";
import type { Cents } from "@/records/common";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { TabModal } from "@/ui/dialogs/TabModal";
import { Unsaved } from "@/ui/dialogs/Unsaved";
import { EditableCounter } from "@/ui/fields/EditableCounter";
import type { FormState } from "@/ui/fields/formState";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { maskCount } from "@/values/masks";
import { toDollars } from "@/values/money";
import { sum } from "@/values/sum";
import { DialogBody } from "../../common/StaffDialog";
import { MoneyField } from "./CashDialog";

const maskBills = maskCount(5);

/** What each is worth, by its label. */
const BILLS: Record<string, Cents> = { $1: 100, $5: 500, $10: 1000, $20: 2000, $50: 5000, $100: 10_000 };
/**
 * The dollar coin is labelled "$1.00" and the bill "$1". The labels are the keys of the counts, so
 * they must differ between the two tables, or one would overwrite the other in the total.
 */
const COINS: Record<string, Cents> = { "$0.01": 1, "$0.05": 5, "$0.10": 10, "$0.25": 25, "$1.00": 100 };

const TABS = [
  { label: "Bills", value: 0 },
  { label: "Coins", value: 1 },
];

/** How many there are of each, as typed. */
type Counts = Record<string, string>;

/**
 * Works in whole cents, so nothing is lost to fractions. Three "$5" and four "$0.25" give 3 * 500
 * + 4 * 25 = 1600. A label that was not filled in, or was emptied, counts as 0.
 */
const totalOf = (counts: Counts): Cents =>
  sum(Object.entries({ ...BILLS, ...COINS }).map(([label, worth]) => Number(counts[label] ?? 0) * worth));

/** Counts a drawer's bills and coins. It opens on the count that was last saved. */
class TillModal extends Component<{ onSubmit: (total: Cents) => void }, { counts: Counts }> {
  private readonly dialog = createRef<TabModal>();
  /**
   * Must be declared before state, which starts with this very object. Unsaved changes are found
   * by comparing the two by identity, not by content.
   */
  private saved: Counts = {};

  override state = { counts: this.saved };

  open = () => {
    // Counts that were typed but not saved are dropped here, and the last saved ones return.
    this.setState({ counts: this.saved });
    this.dialog.current?.open();
  };

  private readonly save = () => {
    // State objects are replaced and not altered, so the saved count can share the object with the
    // state.
    this.saved = this.state.counts;
    this.props.onSubmit(totalOf(this.saved));
    this.dialog.current?.close();
  };

  private count(label: string, typed: string) {
    // Makes a new object at each entry, which is what marks the count as unsaved, even if the same
    // number is typed again.
    this.setState(({ counts }) => ({ counts: { ...counts, [label]: maskBills(typed) } }));
  }

  override render() {
    const { counts } = this.state;
    return (
      <TabModal ref={this.dialog} height="auto" tabs={TABS}>
        {(tab) => (
          <DialogBody>
            <Unsaved when={counts !== this.saved} />
            <View style={styles.rows}>
              {Object.keys(tab === 0 ? BILLS : COINS).map((label) => (
                <View key={label} style={styles.row}>
                  <TaveText>{label}</TaveText>
                  <EditableCounter
                    label={label}
                    value={counts[label] ?? 0}
                    onChange={(typed) => this.count(label, typed)}
                  />
                </View>
              ))}
            </View>
            <TaveButton onPress={this.save}>Save</TaveButton>
          </DialogBody>
        )}
      </TabModal>
    );
  }
}

/** A form's `amount`: typed, or counted bill by bill. */
export function CountedAmount({ label, options }: { label: string; options: FormState }) {
  const till = useRef<TillModal>(null);
  const handleTillSubmit = (total: Cents) => options.setFieldValue("amount", toDollars(total));
  return (
    <View style={styles.field}>
      <MoneyField flex autoFocus label={label} name="amount" options={options} />
      <TaveButton alt containerStyle={styles.button} onPress={() => till.current?.open()}>
        Till Modal
      </TaveButton>
      <TillModal ref={till} onSubmit={handleTillSubmit} />
    </View>
  );
}

/**
 * The height follows the longer table: six bills take 6 * 60 = 360, while five coins would need
 * 300. A further coin row beyond six would need the larger of the two lengths.
 */
const ROW = 60;

const styles = StyleSheet.create({
  rows: { height: ROW * Object.keys(BILLS).length }, // "Save" stays where it is
  row: {
    height: ROW,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
    paddingHorizontal: SPACE.L,
  },
  field: { flexDirection: "row", alignItems: "flex-start", gap: SPACE.L },
  // Beside the field's box, below its label.
  button: { marginTop: 44, paddingVertical: SPACE.M + 1, paddingHorizontal: SPACE.XL },
});
