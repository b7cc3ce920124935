/*
 * Edits the tip amounts offered at the register: the usual ones and, while their switch is on,
 * others for small tickets with the limit below which they apply. Each set of buttons is one
 * setting that holds a list, so TipFields keeps what is typed apart from what is stored, merges
 * the two by place and saves the whole list after testTipAmount has passed it. The limit is stored
 * in cents and typed in dollars, which showLimit and readLimit convert.
 */
import { useState } from "react";
import { systemAlert } from "@/platform/alert";
import { type SettingKey, type SettingValue, settingText } from "@/records/settings";
import { SettingsField } from "@/ui/settings/SettingsField";
import { SettingsInput } from "@/ui/settings/SettingsInput";
import { SettingsItem } from "@/ui/settings/SettingsItem";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { useSetting } from "@/ui/settings/useSetting";
import { parseFilter } from "@/values/filter";
import { numberToBoolean } from "@/values/flags";
import { readAmount, toDollars } from "@/values/money";

/** The tips that the register and its display offer, with others for small tickets. */
export function TipButtons() {
  // Read here as well as by the switch below, because it decides whether the small ticket fields
  // are drawn at all.
  const [hasSmallTips] = useSetting("SMALL_TICKET_TIPS");
  return (
    <>
      <SettingsSection
        title="SMALL TICKET TIP AMOUNTS"
        description="For tickets with smaller total dollar amounts, present different tipping options to the customer than the default options"
      >
        <SettingsItem iKey="SMALL_TICKET_TIPS" text="" label="Small ticket tip amounts" />
      </SettingsSection>
      {numberToBoolean(hasSmallTips) && (
        <SettingsSection
          title="SMALL TICKET TIP BUTTON AMOUNTS"
          description="Choose tip amounts presented to the customer when a ticket amount is less than Maxiumum Small Ticket Amount. Amounts can either be percentages (add % character to end of amount) or dollar amounts."
        >
          <SettingsField
            iKey="MAXIMUM_SMALL_TICKET_AMOUNT"
            label="Maximum Small Ticket Amount"
            keyboardType="decimal-pad"
            toText={showLimit}
            takes={takesLimit}
            toValue={readLimit}
          />
          <TipFields iKey="SMALL_TICKET_TIP_OPTIONS" label="Small Ticket Tip Option" />
        </SettingsSection>
      )}
      <SettingsSection
        title="TIP BUTTON AMOUNTS"
        description="Choose default tip amounts to be presented to the customer during checkout. Amounts can either be percentages (add % character to end of amount) or dollar amounts. In addition to these amounts, customers can select a custom option."
      >
        <TipFields iKey="TIP_OPTIONS" label="Tip Option" />
      </SettingsSection>
    </>
  );
}

/**
 * The least number of fields drawn, even when fewer tips are stored.
 */
const BUTTONS = 3;

/**
 * A field for each button. They are one setting: the submit key of any of them saves all, those that nobody has typed here
 * as they are by then.
 */
function TipFields({ iKey, label }: { iKey: SettingKey<false>; label: string }) {
  // The stored value may change while the fields are open; a place that nobody has typed in
  // follows it.
  const [stored, save] = useSetting(iKey);
  // Texts by place, with just the places typed in: { 1: "20%" } means that the second field was
  // changed and the others come from the store.
  const [typed, setTyped] = useState<Record<number, string>>({});
  const list = parseFilter(settingText(stored));
  // A stored list longer than three keeps a field for each entry; cut to three, the next save
  // would drop the rest. A typed "" counts as typed, since ?? falls back on undefined alone.
  const tips = Array.from(
    { length: Math.max(BUTTONS, list.length) },
    (_, place) => typed[place] ?? settingText(list[place]),
  );
  // Saves the texts of the render that the key was pressed in.
  const submit = async () => {
    // The typed texts go only once they are saved, so a refused or failed save leaves them to be
    // corrected. Typing makes a new object, so if someone types during the save, now is no longer
    // typed and the newer text stays.
    if (testTipAmount(tips) && (await save(JSON.stringify(tips)))) setTyped((now) => (now === typed ? {} : now));
  };
  // A field is marked as unsaved by comparing it with the store, so typing the stored text again
  // clears the mark.
  return tips.map((tip, place) => {
    const name = `${label} ${place + 1}`;
    return (
      <SettingsInput
        key={name}
        label={name}
        value={tip}
        isUnsaved={tip !== settingText(list[place])}
        onChangeText={(text) => setTyped({ ...typed, [place]: text })}
        onSubmitEditing={submit}
      />
    );
  });
}

function testTipAmount(tips: string[]): boolean {
  // "15%", "2.50" and ".5" pass; "5.", "$5" and "" don't. An empty field therefore refuses the
  // save, and all the buttons need an amount.
  const isAmount = (tip: string) => /^\d*\.?\d+%?$/.test(tip) && readAmount(tip.replace("%", "")) !== null;
  // Concerns percentages alone: "12.5%" is refused, while "2.50" is an amount in dollars and may
  // have a fraction.
  const isHalf = (tip: string) => tip.endsWith("%") && !Number.isInteger(Number.parseFloat(tip));
  // The form of the texts is tested first, so that the second test sees only numbers. With nothing
  // to refuse, this ends up false.
  const refusal = !tips.every(isAmount)
    ? "Tip amount must be a number (with optional following % sign)"
    : tips.some(isHalf) && "Enter a whole percentage, such as 25%.";
  if (refusal) systemAlert("Invalid Amount ", refusal);
  return !refusal;
}

/**
 * Anything but plain digits, such as a setting that was never filled in, shows as an empty field.
 */
const showLimit = (cents: SettingValue | undefined) => (/^\d+$/.test(settingText(cents)) ? toDollars(cents) : "");

/**
 * Judges a text that may be half typed, so it is laxer than readLimit: "" and "12." pass, "1.2.3"
 * and "12a" don't.
 */
function takesLimit(text: string): boolean {
  const isValid = /^\d*\.?\d*$/.test(text);
  if (!isValid) tellBadLimit();
  return isValid;
}

/**
 * A limit of 0 is kept, because ?? asks only whether there is a number. Without one, the user is
 * told and the result is undefined.
 */
const readLimit = (text: string): number | undefined => readAmount(text) ?? tellBadLimit();

/**
 * Gives undefined, so that it can stand as the fallback value in readLimit.
 */
const tellBadLimit = (): undefined =>
  void systemAlert(
    "Invalid Amount",
    "The maximum small ticket amount must be a number. Please only enter digits or a decimal place",
  );
