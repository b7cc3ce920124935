/*
 * Configures table service and automatic gratuity, combining plain switches with number fields
 * that check their text when they are left. A rejected entry travels from the field through
 * `onRefused` to one alert shared by the fields, with the message taken from the field's own
 * definition. Toggling table service itself opens a question about restarting. The gratuity fields
 * are rendered just while automatic gratuity is on.
 */
import { useRef, useState } from "react";
import type { SettingKey } from "@/records/settings";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import type { Message } from "@/ui/dialogs/Submission";
import { RestartQuestion } from "@/ui/settings/RestartQuestion";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsInput } from "@/ui/settings/SettingsInput";
import { SettingsItem, SettingsItems, type SwitchRow } from "@/ui/settings/SettingsItem";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { useSetting } from "@/ui/settings/useSetting";
import { numberToBoolean } from "@/values/flags";

export function TableSettings() {
  const restart = useRef<RestartQuestion>(null);
  const alert = useRef<ConfirmModal>(null);
  // A ref rather than state, because a second refusal may arrive before a render and must see the
  // current value at once.
  const isAlerting = useRef(false);
  const [hasGratuity] = useSetting("AUTO_GRATUITY_ENABLED");

  const refuse = async (message: Message) => {
    if (isAlerting.current) return; // the alert itself has taken the focus from the next field
    isAlerting.current = true;
    await alert.current?.open(...message);
    isAlerting.current = false;
  };
  // Splits a definition into key, label and the remaining message. For the zoom field, the message
  // is "Zoom Invalid" followed by "Default zoom has to be a number", which `refuse` spreads into
  // the alert.
  const renderField = ([key, label, ...message]: Field) => (
    <NumberField key={key} iKey={key} label={label} onRefused={() => refuse(message)} />
  );

  return (
    <SettingsGroup label="Table Service Options" description="Configure fine dining settings.">
      <SettingsSection title="General Settings">
        <SettingsItem
          iKey="TABLE_SERVICE_ENABLED"
          text="Enable Table Service"
          description="Allows the ability to create tables and manage checks."
          onToggled={() => restart.current?.open()}
        />
        <SettingsItems rows={switches} />
        {renderField(zoom)}
      </SettingsSection>
      <SettingsSection title="Gratuity Settings">
        <SettingsItem
          iKey="AUTO_GRATUITY_ENABLED"
          text="Auto Gratuity Enabled"
          description="Enabling this will automatically add a gratuity when generating a check."
        />
        {numberToBoolean(hasGratuity) && gratuity.map(renderField)}
      </SettingsSection>
      <RestartQuestion ref={restart} />
      <ConfirmModal ref={alert} alert />
    </SettingsGroup>
  );
}

/**
 * Accepts blank text or one complete number, with optional sign, decimals, exponent and
 * surrounding spaces: "15", ".5", "5." and "1e3" pass. "12%", "1.2.3" and a lone "." fail, since
 * the anchors require the whole text to match.
 */
const NUMBER_OR_BLANK = /^\s*([+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?\s*)?$/i;

/**
 * Saves a number as it was typed, each time it is left; anything else gives way to the stored value. So does what was
 * saved: left once more, it would undo what another manager has entered since.
 */
function NumberField({ iKey, label, onRefused }: { iKey: SettingKey<false>; label: string; onRefused: () => void }) {
  const [stored, save] = useSetting(iKey);
  // Undefined means that nothing is being edited and the stored value shows. An emptied field is
  // "" instead, which `??` keeps, so clearing it doesn't bring the old number back.
  const [typed, setTyped] = useState<string>();
  const text = typed ?? stored?.toString();
  const leave = async () => {
    const isNumber = text !== undefined && NUMBER_OR_BLANK.test(text);
    if (!isNumber) onRefused();
    // After a refusal or a successful save the typed text is dropped; after a failed save it stays
    // for another try. The comparison protects newer input: if "15" is being saved and "18" is
    // typed meanwhile, `now` no longer equals `typed` and "18" remains.
    if (!isNumber || (await save(text))) setTyped((now) => (now === typed ? undefined : now));
  };
  return (
    <SettingsInput
      label={label}
      keyboardType="decimal-pad"
      value={text ?? ""}
      onChangeText={setTyped}
      onLeave={leave}
    />
  );
}

const switches: SwitchRow[] = [
  [
    "TABLE_SERVICE_EXTENDED_CAPTURE",
    "Table Service Extended Capture",
    "Checks paid with card will require entering tips after the time of transaction.",
  ],
  [
    "TABLE_SERVICE_PRINT_TIPS",
    "Print Tips on Receipts",
    "Should physical receipts print a tip input and signature field.",
  ],
  ["TABLE_SERVICE_PRINT_QR_CODE", "Print Pay QR Code", "Should physical receipts print a payment QR Code."],
];

/**
 * The label is followed by whatever parts a Message has, so a definition without its refusal text
 * doesn't compile.
 */
type Field = [key: SettingKey<false>, label: string, ...refusal: Message];

/**
 * Kept apart from the gratuity fields because it is shown whether or not gratuity is on.
 */
const zoom: Field = ["TABLE_DEFAULT_ZOOM", "Default Page Zoom", "Zoom Invalid", "Default zoom has to be a number"];
const gratuity: Field[] = [
  ["AUTO_GRATUITY_SEATS", "Number of Gusts", "Seats Invalid", "Number of guests has to be a number"],
  ["AUTO_GRATUITY_AMOUNT", "Fee Percentage", "Percentage Invalid", "Fee percentage has to be a number"],
];
