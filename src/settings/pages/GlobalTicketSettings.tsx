/*
 * Edits the settings for orders and tickets that apply to the whole location, then lets one device
 * be made the receiver of scanned items. The switches are grouped by panel title in a table, and
 * the page turns each entry into a section. The reset time is a choice from a fixed list, while
 * the scanner host is chosen from the devices in the store. Except for the busy flag of the
 * scanner button, the values shown come from settings or the store, not from local state.
 */
import { useState } from "react";
import { useSelector } from "react-redux";
import { settingText } from "@/records/settings";
import type { RootState } from "@/store/reducer";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { toTextChoice } from "@/ui/fields/choices";
import { type Choice, SettingsChoice } from "@/ui/settings/SettingsChoice";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsItems, type SwitchRow } from "@/ui/settings/SettingsItem";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { useSetting } from "@/ui/settings/useSetting";

/**
 * Panels appear in the order in which the table lists them, since Object.entries keeps the
 * insertion order of such text keys. A title is also the React key, and an object can't hold it
 * twice. For the reset time, a label's position is its hour, so "3am" at index 3 is stored as
 * "180" and "12am" as "0". "Don't" is stored as the text "null", the same text that `unset` gives.
 */
export const GlobalTicketSettings = () => (
  <SettingsGroup
    label="Global Ticket Options"
    description="Global settings that are applied across all devices logged into the same Tavero location."
  >
    {Object.entries(switches).map(([title, rows]) => (
      <SettingsSection key={title} title={title}>
        <SettingsItems rows={rows} />
      </SettingsSection>
    ))}
    <SettingsSection
      title="DAILY CLEAN UP"
      description="hoose a daily time to automatically mark all unfulfilled orders as complete. This will not effect any scheduled orders for future dates."
    >
      <SettingsChoice
        iKey="ORDER_RESET_TIME"
        label="Complete all unscheduled orders (eastern time)"
        choices={resetTimes}
        unset="null"
      />
    </SettingsSection>
    <ScannerHost />
  </SettingsGroup>
);

/**
 * Offers two ways to change one setting: picking a device from the list, or pressing the button to
 * name the device in use. Both work on BARCODE_SCAN_DEVICE.
 */
function ScannerHost() {
  const devices = useSelector(({ shop }: RootState) => shop.devices);
  // The device record may be absent, hence the optional access. The ID is taken as text because it
  // is both compared with the stored host and saved as the new one.
  const own = useSelector(({ shop }: RootState) => settingText(shop.device?.ID));
  const [host, save] = useSetting("BARCODE_SCAN_DEVICE");
  const [isSaving, setSaving] = useState(false);
  // The flag goes up before the save starts and comes down once it has resolved, so the button
  // shows as loading for as long as the save takes.
  const takeOver = async () => {
    setSaving(true);
    await save(own);
    setSaving(false);
  };
  // The button is disabled when this device is already the host. Both sides are compared as text,
  // so an ID held as a number and one held as a string can still match.
  return (
    <SettingsSection
      title="BARCODE SCANNER HOST DEVICE"
      description="Choose which device scanned items should be sent to."
    >
      <SettingsChoice
        iKey="BARCODE_SCAN_DEVICE"
        label="Host Device"
        choices={devices.map((each) => toTextChoice(each))}
      />
      <TaveButton loading={isSaving} disabled={settingText(host) === own} onPress={takeOver}>
        Set to this device
      </TaveButton>
    </SettingsSection>
  );
}

/** In minutes after midnight. */
const resetTimes: Choice[] = [
  { label: "Don't", value: "null" },
  ...["12am", "1am", "2am", "3am", "4am", "5am"].map((label, hour) => ({ label, value: String(hour * 60) })),
];

/** By the title of their panel. */
const switches: Record<string, SwitchRow[]> = {
  "AUTO COMPLETE - BY PLATFORM": [
    ["AUTO_COMPLETE_REGISTER_ORDERS", "Register", "Mark all register orders as complete."],
    ["AUTO_COMPLETE_KIOSK_ORDERS", "Kiosk", "Mark all kiosk orders as complete."],
    ["AUTO_COMPLETE_MOBILE_ORDERS", "Mobile app", "Mark all app orders as complete."],
    ["AUTO_COMPLETE_WEB_ORDERS", "Online ordering", "Mark all website orders as complete."],
    ["AUTO_COMPLETE_TAB_ORDERS", "Saved orders", "Mark all saved orders as complete."],
  ],
  "AUTO COMPLETE - BY ITEM TYPE": [
    ["AUTO_COMPLETE_CUSTOM_PRODUCTS", "Custom Products", "Mark all Custom Product line items as complete"],
  ],
  "GENERAL TICKET OPTIONS": [
    [
      "CONFIRM_COMPLETE_ORDER",
      "Ignore ticket completion confirmation",
      "Complete order on ticket screen without having a confirmation popup.",
    ],
    [
      "VIEW_TICKET_HIGHLIGHT",
      "Highlight unviewed mobile ticket",
      "When a mobile order comes in, highlight it until it's been clicked on.",
    ],
    [
      "NAME_MODAL_DEFAULT",
      "Name shows first on patron popup",
      "When clicking add name or phone during checkout, default to showing the name screen first.",
    ],
    [
      "QUICK_KDS_FORMAT",
      "Quick KDS Format",
      "Format the KDS for quick completion of tickets and coordination between team members.",
    ],
    [
      "PIN_PROTECT_REFUNDS",
      "PIN Protect Voiding and Refunding Tickets",
      "PIN protect voiding and refunding tickets on the point of sale.",
    ],
  ],
  "SAVED TICKET MODAL": [
    [
      "SAVED_TICKET_MODAL_TABS",
      "Breakdown Saved Tickets",
      "Separate saved tickets into tabs of ASAP, Scheduled, and Past.",
    ],
  ],
  "APPLY DISCOUNTS TO GIFT CARDS": [
    [
      "GIFT_CARD_DISCOUNTS",
      "Apply Discounts To Gift Card Purchases",
      "When enabled, ticket discounts will also discount gift card purchases.",
    ],
  ],
};
