/*
 * Lays out the delivery settings: whether in-house delivery is on, the zones, and the cash that
 * drivers carry. Each item names its setting by `iKey`, and no code here stores a value itself.
 * What is left to this component is to open things through refs: a new zone on the zone screen,
 * and the question about a restart once delivery has been toggled.
 */
import { type ComponentRef, useRef } from "react";
import { StyleSheet } from "react-native";
import { systemAlert } from "@/platform/alert";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { RestartQuestion } from "@/ui/settings/RestartQuestion";
import { SettingsField } from "@/ui/settings/SettingsField";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsItem } from "@/ui/settings/SettingsItem";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { SPACE } from "@/ui/sizes";
import { readAmount, toDollars } from "@/values/money";
import DeliveryZoneScreen from "../zones/DeliveryZoneScreen";

export function DeliverySettings() {
  // The button for a new zone stands outside the zone screen, so it reaches `addZone` through this
  // ref.
  const zones = useRef<ComponentRef<typeof DeliveryZoneScreen>>(null);
  const restart = useRef<RestartQuestion>(null);
  return (
    <SettingsGroup label="Delivery Options" description="Configure delivery settings for your shop.">
      <SettingsSection>
        <SettingsItem
          iKey="DELIVERY_ENABLED"
          text="Enable In-House Delivery"
          description="Allow your customers to place orders on the Tavero order website and mobile app for in-house delivery."
          onToggled={() => restart.current?.open()}
        />
        <SettingsItem
          device
          iKey="DISPLAY_DELIVERY_STATUS"
          text='Display "Delivery Off"'
          description='Display "Delivery Off" on the Ticket Screen when delivery is disabled.'
        />
      </SettingsSection>
      <DeliveryZoneScreen ref={zones} />
      <TaveButton containerStyle={styles.add} onPress={() => zones.current?.addZone()}>
        Add Delivery Zone
      </TaveButton>
      <DeliveryDriverSettings />
      <RestartQuestion ref={restart} />
    </SettingsGroup>
  );
}

const DeliveryDriverSettings = () => (
  <SettingsSection title="Delivery Drivers" description="Information for delivery Drivers">
    <SettingsItem
      iKey="DRIVER_BANKING"
      text="Enable Delivery Driver Banking"
      description="Monitor your delivery driver's cash balance while they are on the go."
    />
    <SettingsField
      iKey="DRIVER_BANK_DEFAULT"
      label="Delivery Driver Starting Cash Amount"
      emptiesOnFocus
      toText={(cents) => toDollars(cents)}
      toValue={readStartingCash}
    />
  </SettingsSection>
);

/**
 * Gives undefined for a text that can't be read as an amount, after telling the user what to
 * enter.
 */
function readStartingCash(text: string): number | undefined {
  const cents = readAmount(text);
  // Compared with null and not merely tested for truth, since 0 is a valid amount: a driver may
  // start without cash.
  if (cents !== null) return cents;
  systemAlert("Invalid Amount", "Please enter an amount in dollars, such as 25.00.");
}

const styles = StyleSheet.create({ add: { marginBottom: SPACE.XXL } });
