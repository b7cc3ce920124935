/*
 * Shows one switch, for whether saved tickets are enabled; it has no `device` mark and no
 * description.
 */
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsItem } from "@/ui/settings/SettingsItem";

export const SavedTicketSettings = () => (
  <SettingsGroup
    label="Saved Tickets"
    description="The ability to have tickets that are sent to back of house but are not paid for yet."
  >
    <SettingsItem iKey="DAILY_TABS_ENABLED" text="Saved Tickets Enabled" />
  </SettingsGroup>
);
