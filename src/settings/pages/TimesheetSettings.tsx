/*
 * Lays out the settings for clocking in and out: a PIN switch and a number of minutes for early
 * clock-ins, then a list of switches built from a table of rows. The minutes are typed as text,
 * and readMinutes turns them into a number or tells the user why it can't.
 */
import { systemAlert } from "@/platform/alert";
import { SettingsField } from "@/ui/settings/SettingsField";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsItem, SettingsItems, type SwitchRow } from "@/ui/settings/SettingsItem";
import { SettingsSection } from "@/ui/settings/SettingsSection";

export const TimesheetSettings = () => (
  <SettingsGroup label="Timesheets" description="Configure settings for your employees clocking in and out.">
    <SettingsSection title="TIME CARD EARLY CLOCK IN">
      <SettingsItem
        iKey="TIME_CARD_CLOCK_IN_PIN"
        text="Require PIN to Clock in Early"
        description="Clocking in early for shift will require manager PIN."
      />
      <SettingsField
        iKey="TIME_CARD_CLOCK_IN_MINUTES_EARLY"
        label="Custom Minutes Early"
        keyboardType="number-pad"
        toValue={readMinutes}
      />
    </SettingsSection>
    <SettingsSection title="GLOBAL OPTIONS">
      <SettingsItems rows={switches} />
    </SettingsSection>
  </SettingsGroup>
);

/**
 * Undefined means that there is no number, and the user has been told by then.
 */
function readMinutes(text: string): number | undefined {
  // Digits at the start are enough: "15 min" gives 15 and "7.5" gives 7, while "" and "abc" give
  // NaN and end in the alert.
  const minutes = Number.parseInt(text, 10);
  if (Number.isFinite(minutes)) return minutes;
  systemAlert("", "Minutes threshold must be a numerical value");
}

/**
 * A row holds the setting's key, its title and its description, in that order.
 */
const switches: SwitchRow[] = [
  [
    "REQUIRE_TIME_CARD_BLESSINGS",
    "Require Tip Confirmation",
    "When an employee clocks out, require a manager to confirm their tip payout.",
  ],
  [
    "TIME_CARD_BLESSING_CASH_DRAWER_PAYOUTS",
    "Tip Confirmation Creates Cash Drawer Payouts",
    "When a tip is confirmed, create a cash drawer payouts event.",
  ],
  [
    "TIME_CARD_BREAKS_SHOW_ALERT",
    "Show Alert on Early Break End",
    "Employee will be shown an alert if they try to end a break before the allotted time.",
  ],
];
