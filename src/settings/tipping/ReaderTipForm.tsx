/*
 * Edits the tips that a card reader offers and converts them between records and texts. toValues
 * turns the stored settings into one text per field, the form hands the edited texts to onSubmit,
 * and the parent calls toReaderTips to get settings back. The three agree on the field names,
 * which are built from PLACES, so a renamed field has to change in all of them.
 */
import { StyleSheet, View } from "react-native";
import type { ReaderTipSettings } from "@/records/readers";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS, WHITE } from "@/ui/colors";
import { ModalText } from "@/ui/fields/ModalText";
import { TaveForm } from "@/ui/fields/TaveForm";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { SPACE } from "@/ui/sizes";
import { decimalToDollars, toDollars } from "@/values/money";
import { readNumber } from "@/values/readNumber";

/** The texts of the fields: "fixed1" to "fixed3", "percent1" to "percent3" and "threshold". */
export type ReaderTipValues = Record<string, string>;

/**
 * The form saves nothing itself: the parent does that on submit, and isSaving shows its progress
 * on the button.
 */
interface Props {
  tips: ReaderTipSettings;
  isSaving: boolean;
  onSubmit: (values: ReaderTipValues) => void;
}

/**
 * Places count from 1, as the names and labels show them, so reading a list takes place - 1:
 * "percent1" is percentages[0].
 */
const PLACES = [1, 2, 3];

/** What a reader offers: amounts for small payments, percentages for the others. */
export const ReaderTipForm = ({ tips, isSaving, onSubmit }: Props) => (
  <SettingsSection title="Reader Tipping Options" style={styles.panel}>
    <TaveForm values={toValues(tips)} onSubmit={onSubmit} style={styles.form}>
      {({ options, handleSubmit }) => {
        // What the fields have in common. It is spread ahead of a field's own props, so that those
        // win where both set the same one.
        const field = { options, placeholder: "", labelStyle: styles.label };
        return (
          <>
            <View style={styles.row}>
              {PLACES.map((place) => (
                <ModalText
                  key={place}
                  {...field}
                  dollars
                  name={`fixed${place}`}
                  label={`Fixed Tip ${place}`}
                  containerStyle={styles.third}
                />
              ))}
            </View>
            <View style={styles.row}>
              {PLACES.map((place) => (
                <ModalText
                  key={place}
                  {...field}
                  keyboardType="number-pad"
                  name={`percent${place}`}
                  label={`Percentage Tip ${place}`}
                  containerStyle={styles.third}
                />
              ))}
            </View>
            <ModalText
              {...field}
              dollars
              containerStyle={styles.field}
              name="threshold"
              label="Percent Threshold"
              description="The dollar amount that tipping will go from dollar to percentage based"
            />
            <TaveButton loading={isSaving} onPress={handleSubmit}>
              Save Settings
            </TaveButton>
          </>
        );
      }}
    </TaveForm>
  </SettingsSection>
);

/**
 * Has a text for each field even where the record lacks a list or an entry: a missing percentage
 * becomes "". With percentages of [15, 20], percent1 is "15", percent2 is "20" and percent3 is "".
 */
export const toValues = ({ fixed_amounts, percentages, smart_tip_threshold }: ReaderTipSettings): ReaderTipValues => ({
  ...Object.fromEntries(PLACES.map((place) => [`fixed${place}`, toDollars(fixed_amounts?.[place - 1])])),
  ...Object.fromEntries(PLACES.map((place) => [`percent${place}`, String(percentages?.[place - 1] ?? "")])),
  threshold: toDollars(smart_tip_threshold),
});

/** Null while a percentage is no whole number. */
export function toReaderTips(values: ReaderTipValues): ReaderTipSettings | null {
  // A text that can't be read becomes NaN, which the whole-number test below refuses just as it
  // does a fraction. A single check so covers both: "18" passes, "12.5" doesn't.
  const percentages = PLACES.map((place) => readNumber(values[`percent${place}`] ?? "") ?? Number.NaN);
  // One bad percentage refuses the whole form, since the settings are saved together.
  if (!percentages.every(Number.isInteger)) return null;
  // Null speaks of the percentages alone; the dollar fields are converted without a test here.
  return {
    percentages,
    fixed_amounts: PLACES.map((place) => decimalToDollars(values[`fixed${place}`])),
    smart_tip_threshold: decimalToDollars(values.threshold),
  };
}

/**
 * The fields of a row start from a width of 120 and grow to share what is left; where three don't
 * fit beside each other, the row wraps.
 */
const styles = StyleSheet.create({
  panel: { borderWidth: 1, borderColor: COLORS.BORDER, backgroundColor: WHITE },
  form: { gap: SPACE.XL },
  row: { flexDirection: "row", flexWrap: "wrap", gap: SPACE.M },
  field: { marginTop: 0 },
  third: { flexGrow: 1, flexBasis: 120, marginTop: 0 },
  label: { fontSize: 17, fontWeight: "400" },
});
