/*
 * Renders the heading and description for payment types, with no controls beneath them.
 */
import { SettingsGroup } from "@/ui/settings/SettingsGroup";

export const PaymentSettings = () => (
  <SettingsGroup
    label="Payment types"
    description="Configure the payment types you want to allow at checkout on the POS and create custom payment types."
  />
);
