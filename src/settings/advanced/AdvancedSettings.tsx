/*
 * Lays out the advanced page: switches for beta features, the field for the settings PIN, then
 * maintenance and version details. The switches come from a table at the end, while the PIN field
 * brings its own input check and its own message after saving.
 */
import { systemAlert } from "@/platform/alert";
import { SettingsField } from "@/ui/settings/SettingsField";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsItems, type SwitchRow } from "@/ui/settings/SettingsItem";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { Maintenance } from "./Maintenance";
import { VersionInformation } from "./VersionInformation";

/**
 * `takes` lets through digits or nothing: "0420" passes, "12a" and "1 2" don't. The empty text has
 * to pass, because saving it is how the PIN is removed; `onSaved` then picks its message by
 * whether any text is left, so even "0" counts as a PIN.
 */
export const AdvancedSettings = () => (
  <SettingsGroup label="Advanced Settings" description="Settings that are used for advanced use cases.">
    <SettingsSection
      title="Beta Features"
      description="Features that are still being tested but you can access at your own risk"
    >
      <SettingsItems device rows={betaFeatures} />
    </SettingsSection>
    <SettingsSection title="Security" description="Set things to secure your point of sale">
      <SettingsField
        iKey="SETTINGS_PIN"
        label="Settings Screen Pin Protect"
        placeholder="Click to input pin protection"
        secureTextEntry
        keyboardType="number-pad"
        takes={(text) => /^\d*$/.test(text)}
        onSaved={(pin) =>
          pin
            ? systemAlert("Pin Saved", "Next time loading into the settings you'll be asked for the pin")
            : systemAlert("Pin Removed", "The settings open without a pin now")
        }
      />
    </SettingsSection>
    <Maintenance />
    <VersionInformation />
  </SettingsGroup>
);

/**
 * Each row holds the setting's key, its title and its description, in that order. A further row is
 * enough to get a further switch.
 */
const betaFeatures: SwitchRow<true>[] = [
  [
    "BETA_INCREMENTAL_CHARGES",
    "Incremental Charges",
    "Allows users to tip after the payment. This is a proposed solution but not tested.",
  ],
  ["BARCODE_SCANNER", "Bluetooth Barcode Scanner", "Enables Bluetooth scanning for this device"],
  ["SIGNATURE_SCREEN", "Signature Screen", "Enables a signature screen after the card screen."],
  ["CHECKOUT_ASSUME_CARD", "Assume Card during Checkout", "When entering checkout, assume it's a card payment"],
  ["CARD_READER_V2", "V2 Card Reader App", "Using the Rewritten Card Reader App"],
];
