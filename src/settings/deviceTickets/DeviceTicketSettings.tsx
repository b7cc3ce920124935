/*
 * Builds the page for how this device shows, sorts out and announces tickets. Most controls are
 * bound to one device setting by its key and need no code here beyond their texts. The exception
 * is the moment at which tickets are fired: one choice on the screen, but several flags in the
 * settings, so it is translated both when read and when saved. Filters, colour and sounds are
 * components of their own, placed among the rest.
 */
import { useSelector } from "react-redux";
import { FIRE_TICKET_SETTING_OPTIONS } from "@/backoffice/constants";
import type { Settings } from "@/records/settings";
import type { RootState } from "@/store/reducer";
import { toTextChoice } from "@/ui/fields/choices";
import { Dropdown } from "@/ui/fields/Dropdown";
import { type Choice, SettingsChoice } from "@/ui/settings/SettingsChoice";
import { SettingsField } from "@/ui/settings/SettingsField";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsItem, SettingsItems, type SwitchRow } from "@/ui/settings/SettingsItem";
import { SettingsRow } from "@/ui/settings/SettingsRow";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { useSaveSettings } from "@/ui/settings/useSetting";
import { DeviceColor } from "./DeviceColor";
import { SoundOptions } from "./SoundOptions";
import { TicketFilters } from "./TicketFilters";

/**
 * `numberField`, `switches` and `focusFields` are declared further down. That works because they
 * are read when this renders, after the module has loaded; the same elements built at module level
 * would fail.
 */
export const DeviceTicketSettings = () => (
  <SettingsGroup
    label="Device Ticket Options"
    description="Device settings that determine how tickets will display specifically on this device’s KDS screen."
  >
    <TicketFilters />
    <DefaultTicketType />
    <FireTickets />
    <SettingsSection title="TICKETING OPTIONS">
      <SettingsItems device rows={switches} />
      <SettingsChoice
        device
        iKey="SAVE_TICKET_FOCUS_FIELD"
        label="Field to focus on when the saved ticket modal is opened."
        placeholder="Field to focus on"
        choices={focusFields}
      />
      <SettingsItem
        device
        iKey="AUTOCLOSE_SAVED_TICKETS_MODAL"
        text="Close Saved Tickets Modal on Select"
        description="Close the saved tickets modal when a ticket is selected"
      />
      <DeviceColor />
    </SettingsSection>
    <SettingsSection
      title="SCHEDULED ORDERS PREP WINDOW"
      description="Choose how many minutes before pickup for scheduled orders to automatically move to ‘Received’ status."
    >
      <SettingsField {...numberField} iKey="SCHEDULED_VIEW" label="Scheduled Order Ticket View Minutes" />
    </SettingsSection>
    <SettingsSection
      title="TICKET TIMER"
      description="Information about the ticket timer that displays on the ticket screen."
    >
      <SettingsItem
        device
        iKey="TICKET_TIMER"
        text="Display ticket timer"
        description="If enabled a ticket timer will count up from when the ticket was created."
      />
      <SettingsField {...numberField} iKey="TICKET_TIMER_WARNING" label="Ticket Timer Warning (seconds)" />
      <SettingsField {...numberField} iKey="TICKET_TIMER_ERROR" label="Ticket Timer Error (in seconds)" />
    </SettingsSection>
    <SoundOptions />
  </SettingsGroup>
);

/**
 * Shared by the fields that take a number. `as const` keeps the exact types, `true` and
 * "number-pad", where a plain object would widen them to boolean and string.
 */
const numberField = { device: true, keyboardType: "number-pad" } as const;

/** Orders of these kinds don't begin at a register. */
const FROM_ELSEWHERE = ["MOBILE", "DELIVERY", "DRIVE"];

/**
 * Offers the order types that can be started here, and "None" after them. "None" is stored as the
 * text "null", and `unset` names the same text, so a device without the setting also shows "None".
 */
function DefaultTicketType() {
  const types = useSelector(({ menu }: RootState) => menu.orderTypes);
  // All three conditions must hold. An enabled type that isn't archived is still left out when its
  // `TYPE` is "DELIVERY".
  const choices = types
    .filter(({ ARCHIVED, ENABLED, TYPE }) => !ARCHIVED && ENABLED && !FROM_ELSEWHERE.includes(TYPE))
    .map((type) => toTextChoice(type));
  return (
    <SettingsSection title="Default Ticket Type">
      <SettingsChoice
        device
        iKey="DEFAULT_ORDER_TYPE"
        label="Select Types(s)"
        placeholder="Default Ticket Type"
        choices={[...choices, { label: "None", value: "null" }]}
        unset="null"
      />
    </SettingsSection>
  );
}

/**
 * Shows one choice over flags that exclude each other. They are kept exclusive by `choose`, which
 * writes all of them in each save.
 */
function FireTickets() {
  // The selector returns a text, so changes to other device settings don't render this again
  // unless the choice itself differs.
  const chosen = useSelector(({ shop }: RootState) => fetchSelectedFireTicketOption(shop.deviceSettings));
  const save = useSaveSettings(true);
  // Switching on the new flag alone would leave the old one on. With two keys A and B, choosing B
  // saves A as "0" and B as "1"; choosing `AT_CHECKOUT` matches neither and saves both as "0".
  const choose = (option: string) => save(Object.fromEntries(fireKeys.map((key) => [key, key === option ? "1" : "0"])));
  return (
    <SettingsSection
      title="Fire Ticket Settings"
      description="Choose when tickets get sent to kitchen displays and printers"
    >
      <SettingsRow label="Select when to fire tickets">
        <Dropdown
          placeholder="Select when to fire tickets"
          items={fetchFireTicketOptions()}
          value={chosen}
          onChange={choose}
        />
      </SettingsRow>
    </SettingsSection>
  );
}

/** No setting of its own: it holds while none of the others does. */
const AT_CHECKOUT = "FIRE_TICKET_ON_CHECKOUT";
/**
 * Without this filter, `choose` would save a flag for checkout too, although that choice is read
 * from the absence of the others.
 */
const fireKeys = Object.keys(FIRE_TICKET_SETTING_OPTIONS).filter((key) => key !== AT_CHECKOUT);

/**
 * Built from the full table, not from `fireKeys`, so that checkout can be chosen like the rest.
 */
const fetchFireTicketOptions = () =>
  Object.entries(FIRE_TICKET_SETTING_OPTIONS).map(([value, label]) => ({ label, value }));
/**
 * Should two flags be "1", the one that comes first in `fireKeys` is shown, and the next choice
 * puts the flags in order. Flags that are missing or hold another value count as off.
 */
const fetchSelectedFireTicketOption = (settings: Settings) =>
  fireKeys.find((key) => settings[key] === "1") ?? AT_CHECKOUT;

/**
 * "None" is a real null here, unlike the text "null" that stands for no default ticket type.
 */
const focusFields: Choice[] = [
  { label: "Name", value: "NAME" },
  { label: "Phone Number", value: "PHONE" },
  { label: "None", value: null },
];

/**
 * Each row is the setting's key, its title and its description. The order here is the order on the
 * screen, and the descriptions are what the user reads, so they have to change along with the
 * behaviour behind a key.
 */
const switches: SwitchRow<true>[] = [
  [
    "SAVED_TICKET_SAVE_PATRON",
    "Save patron on Saved Ticket creation",
    "When a saved ticket is created, prompt the employee if this patron should be saved.",
  ],
  [
    "NEW_ORDER_TO_SAVED_TICKET",
    "Default to saved tickets screen",
    "When you press New Order at the end of checkout, go to the saved ticket screen instead of the register screen.",
  ],
  ["TICKET_COLLAPSE", "Collapse tickets on ticket screen", "Collapse all tickets on the ticket screen by default"],
  ["COMPACT_TICKETS", "Compact mode", "Removes the checkboxes and fits more tickets at once."],
  [
    "TICKET_SCREEN_SWIPE",
    "Tickets Swipe",
    "Adds the ability to swipe tickets to move the ticket in progress or completed.",
  ],
  ["IGNORE_MODIFIER_NAMES", "Hide Modifier Names", "Hides modifier names on the ticket display."],
  ["HIDE_TICKET_NUMBERS", "Hide Ticket Numbers", "Hide ticket numbers on the ticket display"],
  ["HIDE_CUSTOM_ITEMS", "Hide Custom Product Items", "Hide custom product on the ticket screen"],
  [
    "PATRON_NAME_OVERRIDE_TICKET_NAME",
    "Patron Name Override",
    "Attaching a patron during checkout overrides the current ticket name to be the patron's name",
  ],
  [
    "TICKET_EXPO_SCREEN",
    "Expo Screen",
    "Set this device as an expo screen that will be needed to final complete a ticket",
  ],
  [
    "FLUSH_TICKET_ON_CREATE",
    "Reset Cart on Create Ticket",
    "When a new ticket is created using the plus button at the top of the register, close the modal and flush the ticket from the cart.",
  ],
];
