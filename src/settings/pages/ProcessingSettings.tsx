/*
 * Lets card processing fees be passed on to customers, with separate switches for the point of
 * sale and for online orders. The rates in the description are display text: no fee is calculated
 * here, so editing them changes the wording and not a charge.
 */
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsItems, type SwitchRow } from "@/ui/settings/SettingsItem";
import { SettingsSection } from "@/ui/settings/SettingsSection";

export const ProcessingSettings = () => (
  <SettingsGroup
    label="Processing Fees"
    description="Pass the card processing fee onto the customer. If card is not present, then the processing fee will be 2.9% + 30¢. If card is present, then the processing fee will be 2.9% + 5¢."
  >
    <SettingsSection
      title="PLATFORM OPTIONS"
      description="If enabled, a surcharge labeled 'Processing' will be applied to each card transaction that is not greater than your cost of acceptance. Prior to activation, please ensure full compliance with state laws and card merchant regulations. Enable at your own discretion."
    >
      <SettingsItems rows={switches} />
    </SettingsSection>
  </SettingsGroup>
);

/**
 * The website and the mobile app share the second key, so they can't be switched separately from
 * this page.
 */
const switches: SwitchRow[] = [
  ["PASS_PROCESSING_FEES_POS", "Point of Sale", "Charges a processing on all card orders placed on the POS."],
  [
    "PASS_PROCESSING_FEES_MOBILE",
    "Online ordering website & Mobile ordering app",
    "Charges a processing fee on all website & app orders.",
  ],
];
