/*
 * Lays out the cash drawer settings as a single group of switches. It keeps no state: the rows
 * below go straight to SettingsItems, and each gives a setting key, a title and a description in
 * that order.
 */
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsItems, type SwitchRow } from "@/ui/settings/SettingsItem";

export const CashSettings = () => (
  <SettingsGroup
    label="Cash Drawer"
    description="Configure cash drawer management settings at the POS and create rules for automatically opening drawers."
  >
    <SettingsItems rows={switches} />
  </SettingsGroup>
);

/**
 * The component above can use this constant although it is declared later, because it reads it
 * when it renders, after the module has been evaluated.
 */
const switches: SwitchRow[] = [
  [
    "REQUIRE_CASH_DRAWER",
    "Require cash drawer for charge",
    "Before being able to do any charges, require a cash drawer to be opened",
  ],
  [
    "REQUIRE_EMPLOYEE_PIN_CASH_DRAWER_EVENT",
    "Require employee PIN to execute cash drawer events",
    "If enabled, an employee must enter their PIN before closing a cash drawer or executing a pay in or pay out event",
  ],
  [
    "ENABLE_STORE_BANKS",
    "Use store banks to manage your cash",
    "If enabled, the store banks tab will appear and the cash drawer tab will be hidden",
  ],
  [
    "V2_CASH_DRAWER_COMMAND",
    "Enable V2 of Cash Drawer Command",
    "An in development command for cash drawers to stop printing excess paper",
  ],
];
