/*
 * Keeps the PIN field closed until the PIN has been given, and opens it at once if none is set.
 * One flag decides between the editable field and an empty, locked one. While the flag is off the
 * prompt is opened, and its success turns the flag on.
 */
import { type ComponentRef, useEffect, useRef, useState } from "react";
import { leaveScreen } from "@/access/leaveScreen";
import { systemAlert } from "@/platform/alert";
import { type SettingValue, settingText } from "@/records/settings";
import SettingsPinModal from "@/settings/SettingsPinModal";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { SettingsField } from "@/ui/settings/SettingsField";
import { SettingsInput } from "@/ui/settings/SettingsInput";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { useSetting } from "@/ui/settings/useSetting";
import { SPACE } from "@/ui/sizes";

const field = {
  label: "Printer Screen Pin Protect",
  placeholder: "Click to input pin protection",
  keyboardType: "number-pad",
  autoCapitalize: "none",
} as const;

/** Asks for the printers' PIN when its page is shown, and lets whoever has given it set another. */
export function PrintersPin() {
  const [pin] = useSetting("PRINTERS_PIN");
  // Only the value at the first render counts. Setting a first PIN here therefore doesn't close
  // the field again.
  const [show, setShow] = useState(settingText(pin) === "");
  const prompt = useRef<ComponentRef<typeof SettingsPinModal>>(null);
  // It has to wait for an effect, as the ref is empty until the prompt is mounted.
  useEffect(() => {
    if (!show) prompt.current?.open();
  }, [show]);
  // The field takes digits only, but also no digits at all: saving it empty removes the PIN.
  const tellSaved = (saved: SettingValue) =>
    saved
      ? systemAlert("Pin Saved", "Next time loading into the printer you'll be asked for the pin")
      : systemAlert("Pin Removed", "The printers' settings open without a pin now");
  return (
    <SettingsSection
      title="Security"
      description="Set things to secure your point of sale"
      style={{ marginTop: SPACE.XXL }}
    >
      {show ? (
        <SettingsField {...field} iKey="PRINTERS_PIN" takes={(text) => /^\d*$/.test(text)} onSaved={tellSaved} />
      ) : (
        <SettingsInput {...field} value="" editable={false} />
      )}
      {show && settingText(pin) !== "" && <UntilLock end={leaveScreen} />}
      <SettingsPinModal ref={prompt} printers onSuccess={() => setShow(true)} />
    </SettingsSection>
  );
}
