/*
 * Edits a stock rule, which is stored as one row for each of its days, the rows sharing time,
 * type, quantity and `ID`. `valuesOf` folds the rows into one set of form values, and `save` sends
 * them back as a single rule with a list of days. Before an existing rule is saved its rows are
 * fetched again, so that the user's changes are laid over the latest version and not over the one
 * that the dialog opened with. The time is held as a moment in the form and as an offset in the
 * rule.
 */
import type { FormikProps } from "formik";
import { StyleSheet, View } from "react-native";
import { array, number, object } from "yup";
import type { Time } from "@/records/common";
import { type InventoryRule, STOCK_RULE_TYPES } from "@/records/stock";
import { Touchable } from "@/ui/buttons/Touchable";
import { BLACK, COLORS, WHITE } from "@/ui/colors";
import { ModalElement } from "@/ui/fields/ModalElement";
import { ModalSelector } from "@/ui/fields/ModalSelector";
import { ModalText } from "@/ui/fields/ModalText";
import { OwnChanges } from "@/ui/fields/OwnChanges";
import { ModalDatePicker } from "@/ui/pickers/ModalDatePicker";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { numberField } from "../common/numbers";
import { Pair } from "../common/parts";
import { RecordDialog } from "./RecordDialog";
import { DAY_NAMES, offsetOfTime, timeOfOffset } from "./rules";

/**
 * `date` and `quantity` can be empty strings, as in a new rule; the schema has to pass before
 * `save` converts them to numbers.
 */
interface Values {
  date: Time | "";
  /** The time that the dialog opened with. */
  storedDate: Time | "";
  quantity: string;
  /** The rule's `TYPE`. */
  reset: number;
  /** In the order in which they were chosen. */
  days: number[];
}

/** An automatic stock rule, given by its rows. */
export class RuleModal extends RecordDialog<InventoryRule[], Values> {
  protected readonly texts = {
    noun: "Rule",
    add: "Add Rule",
    edit: "Edit Rule",
    create: "Create Rule",
    save: "Save Rule",
    remove: "Delete Rule",
    question: "Are you sure you want to delete this rule?",
  };
  /**
   * `storedDate` has no entry because no field edits it; it just travels along for the comparison
   * in `save`.
   */
  protected readonly schema = object({
    days: array().min(1, "Rule days are required"),
    date: number().required("Date is required"),
    quantity: numberField("Quantity is required"),
  });

  protected valuesOf(rows: InventoryRule[] | null): Values {
    // The first row speaks for the rule; `DAY` is the one thing read from the others.
    const rule = rows?.[0];
    const date = rule ? timeOfOffset(rule.OFFSET) : "";
    return {
      date,
      storedDate: date,
      quantity: String(rule?.QUANTITY ?? ""),
      reset: rule?.TYPE ?? STOCK_RULE_TYPES.RESET,
      days: rows?.map(({ DAY }) => DAY) ?? [],
    };
  }

  protected async save(rows: InventoryRule[] | null, entered: Values) {
    const { product, actions } = this.props;
    // Null for a new rule, which has nothing to renew. A rejection here ends the save before
    // anything is written.
    const now = rows && (await actions.renewStockRule(rows));
    const rule = now?.[0];
    // Three versions meet: the one opened, the current one and the one entered. If the quantity
    // went from 5 to 8 elsewhere and the user changed just the days, 8 is kept along with the new
    // days.
    const values = now ? new OwnChanges(this.valuesOf(rows)).layOver(this.valuesOf(now), entered) : entered;
    const { date, storedDate, quantity, reset, days } = values;
    // Without a rule the `ID` is undefined, which marks a new one. `Math.trunc` drops a fraction,
    // so 8.9 is sent as 8.
    return actions.saveStockRule(product.ID, rule?.ID, {
      DAYS: days,
      RESET: reset === STOCK_RULE_TYPES.RESET,
      // Worked out anew after the clocks have changed, a time near midnight would move by a day.
      TIME: rule && date === storedDate ? rule.OFFSET : offsetOfTime(Number(date)),
      QUANTITY: Math.trunc(Number(quantity)),
    });
  }

  protected remove(rows: InventoryRule[]) {
    // The rows share one `ID`, so the first is enough to delete the rule with its days. There must
    // be at least one row.
    return this.props.actions.deleteStockRule(this.props.product.ID, rows[0]!.ID);
  }

  protected renderFields(options: FormikProps<Values>) {
    return (
      <>
        <Pair>
          <ModalDatePicker
            flex
            options={options}
            name="date"
            label="Rule Time"
            title="Rule Time"
            time="time"
            minuteInterval={15}
            format="hh:mma"
            placeholder="Select Time"
          />
          <ModalText
            flex
            options={options}
            name="quantity"
            label="Rule Quantity"
            placeholder="25"
            keyboardType="number-pad"
          />
        </Pair>
        <ModalSelector
          options={options}
          name="reset"
          label="Rule Type"
          data={TYPES}
          columns={2}
          textStyle={styles.text}
        />
        <ModalElement simple options={options} name="days" label="Rule Days">
          <View style={styles.days}>
            {DAY_NAMES.map((name, id) => (
              <RuleDay key={name} options={options} id={id} />
            ))}
          </View>
        </ModalElement>
      </>
    );
  }
}

const TYPES = [
  { label: "Reset Inventory", value: STOCK_RULE_TYPES.RESET },
  { label: "Add to Inventory", value: STOCK_RULE_TYPES.ADD },
];

/**
 * `id` is both the place in `DAY_NAMES` and the rule's `DAY`, so the names' order must match the
 * stored numbers.
 */
function RuleDay({ options, id }: { options: FormikProps<Values>; id: number }) {
  const { days } = options.values;
  const isChosen = days.includes(id);
  // A tap removes a chosen day or appends a new one, in a new array: from 2 and 4, tapping 2 and
  // then 0 leaves 4 and 0.
  return (
    <Touchable
      role="checkbox"
      aria-checked={isChosen}
      onPress={() => options.setFieldValue("days", isChosen ? days.filter((day) => day !== id) : [...days, id])}
      style={[styles.day, isChosen && styles.chosen]}
    >
      <TaveText style={[styles.text, { color: isChosen ? WHITE : BLACK }]}>{DAY_NAMES[id]}</TaveText>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  days: { flex: 1, flexDirection: "row", gap: SPACE.S },
  day: {
    flex: 1,
    alignItems: "center",
    paddingVertical: SPACE.L,
    borderWidth: 1,
    borderRadius: RADIUS,
    borderColor: COLORS.BORDER,
  },
  chosen: { borderColor: COLORS.ACCENT, backgroundColor: COLORS.ACCENT },
  text: { fontSize: 18, fontWeight: "500" },
});
