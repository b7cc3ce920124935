/*
 * Shows the loyalty switches in one section, built from a table of rows and without state of its
 * own.
 */
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsItems, type SwitchRow } from "@/ui/settings/SettingsItem";
import { SettingsSection } from "@/ui/settings/SettingsSection";

export const LoyaltySettings = () => (
  <SettingsGroup label="Loyalty" description="Configure loyalty settings for your customers.">
    <SettingsSection title="GLOBAL OPTIONS">
      <SettingsItems rows={switches} />
    </SettingsSection>
  </SettingsGroup>
);

/**
 * A row reads as key, title, description. The key decides which setting is switched, so the
 * wording can change without affecting stored values.
 */
const switches: SwitchRow[] = [
  ["REWARDS_ENABLED", "Rewards Enabled", "If customers should accumulate rewards to use for redeeming free items."],
  [
    "REWARDS_PROMPT",
    "Available Rewards Prompt",
    "If customers with available rewards to redeem will be prompted with a reminder at checkout to use rewards.",
  ],
];
