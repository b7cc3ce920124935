/*
 * Shows how this device behaves at checkout, with a separate switch for forced offline mode. The
 * table of switches and the seconds field are tied to settings by key and marked `device`. The
 * offline switch has no key: it shows a flag from the offline slice of the store and changes it by
 * dispatching an action. Whether the seconds field appears depends on the timeout switch, whose
 * value is read here as well.
 */
import { useDispatch, useSelector } from "react-redux";
import type { SettingValue } from "@/records/settings";
import type { RootState } from "@/store/reducer";
import { updateOfflineForceMode } from "@/store/slices/offline";
import { SettingsField } from "@/ui/settings/SettingsField";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsItem, SettingsItems, type SwitchRow } from "@/ui/settings/SettingsItem";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { useSetting } from "@/ui/settings/useSetting";
import { numberToBoolean } from "@/values/flags";

export function CheckoutSettings() {
  const dispatch = useDispatch();
  const isForcedOffline = useSelector(({ offline }: RootState) => offline.forceMode);
  // The `true` corresponds to `device` on the rows below, so this follows the same value that the
  // timeout switch sets. Turning that switch off removes the seconds field.
  const [timesOut] = useSetting("REGISTER_RECEIPT_TIMEOUT", true);
  return (
    <SettingsGroup
      label="Checkout Screens"
      description="Enable or disable screens at checkout, such as entering an order type, to allow for a slower or faster checkout process."
    >
      <SettingsSection title="Order Type Screen">
        <SettingsItems device rows={switches} />
        {numberToBoolean(timesOut) && (
          <SettingsField
            device
            savesOnLeave
            iKey="REGISTER_RECEIPT_TIMEOUT_SECONDS"
            label="Leave Receipt after this amount of time (Seconds)"
            keyboardType="number-pad"
            toValue={readSeconds}
          />
        )}
      </SettingsSection>
      <SettingsSection title="Advanced Settings">
        <SettingsItem
          text="Force Offline Mode"
          description="Force device to be in offline mode for checkout."
          value={isForcedOffline}
          onForce={(isOn) => dispatch(updateOfflineForceMode(isOn))}
        />
      </SettingsSection>
    </SettingsGroup>
  );
}

/**
 * Takes the whole number at the start of the text: "45" gives 45 and "12.7" gives 12. Blank text
 * or "abc" gives NaN, which must not be stored, so "30" is used instead.
 */
function readSeconds(text: string): SettingValue {
  const seconds = Number.parseInt(text, 10);
  return Number.isFinite(seconds) ? seconds : "30";
}

const switches: SwitchRow<true>[] = [
  ["REGISTER_ASK_ORDER_TYPE", "Show Order Type Screen", "Enable for this device."],
  [
    "REGISTER_COMPLETE_ON_RECEIPT",
    "Go to Register after Receipt Selected",
    "Once a receipt has been selected, leave checkout and go back to the register.",
  ],
  [
    "REGISTER_RECEIPT_TIMEOUT",
    "Leave Receipt Screen after Inactivity ",
    "Once at the end of the checkout flow, if no action is taken for 30 seconds leave the checkout screen and go back to the register.",
  ],
];
