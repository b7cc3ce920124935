/*
 * Shows the settings of mobile ordering: an order estimate in minutes, a temporary pause, and four
 * switches. The estimate and the disabled message are fields that name their setting by `iKey`,
 * and the switches are plain rows of key, title and description. The pause differs: its switch
 * sends a request of its own through `saveSettingBy`, and its message and re-enable date are
 * rendered only while the stored setting says paused.
 */
import { useDispatch } from "react-redux";
import { pauseMobileOrders } from "@/backoffice/delivery";
import { systemAlert } from "@/platform/alert";
import { settingText } from "@/records/settings";
import { saveSettingBy } from "@/store/actions/session/saveSettings";
import type { Dispatch } from "@/store/reducer";
import { WHITE } from "@/ui/colors";
import { DatePicker } from "@/ui/pickers/DatePicker";
import { SettingsField } from "@/ui/settings/SettingsField";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsItem, SettingsItems, type SwitchRow } from "@/ui/settings/SettingsItem";
import { SettingsRow } from "@/ui/settings/SettingsRow";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { tellError } from "@/ui/settings/tellError";
import { useSetting } from "@/ui/settings/useSetting";

/**
 * `OrderEstimateSetting` and `switches` are constants declared further down. That works because
 * they are read when this renders, after the whole module has run; reading them while the module
 * loads would throw.
 */
export const MobileSettings = () => (
  <SettingsGroup label="Mobile Ordering" description="Configure website and app ordering settings for your shop.">
    <OrderEstimateSetting />
    <SettingsSection>
      <PauseSetting />
      <SettingsItems rows={switches} />
    </SettingsSection>
  </SettingsGroup>
);

/**
 * An empty setting is shown as "0". On the way back, "15" becomes the number 15, while a cleared
 * field parses to NaN and so becomes 0.
 */
const OrderEstimateSetting = () => (
  <SettingsSection
    title="ONLINE ORDERING - ORDER ESTIMATE"
    description="Estimate in minutes that is added onto mobile order times."
  >
    <SettingsField
      iKey="ORDER_ESTIMATE"
      label="Minutes"
      keyboardType="number-pad"
      toText={(stored) => settingText(stored) || "0"}
      takes={takesMinutes}
      toValue={(text) => Number.parseInt(text, 10) || 0}
    />
  </SettingsSection>
);

/**
 * An empty text has to pass, or the user could not clear the field before typing another number.
 * The alert is raised here, so a caller needs only the answer.
 */
function takesMinutes(text: string) {
  const isNumber = text === "" || !Number.isNaN(Number.parseInt(text, 10));
  if (!isNumber) systemAlert("Invalid Number of Minutes", "Please use only decimals");
  return isNumber;
}

function PauseSetting() {
  const dispatch = useDispatch<Dispatch>();
  const [paused] = useSetting("MOBILE_ORDERS_TEMP_DISABLED");
  const [until, saveUntil] = useSetting("MOBILE_ORDERS_TEMP_DATE");
  // The stored flag is compared as text: "1" means paused, and everything else, an empty setting
  // included, means not paused.
  const isPaused = settingText(paused) === "1";
  const pause = (isOn: boolean) => {
    // The constant carries the setting's own key, so that the shorthand object below becomes `{
    // MOBILE_ORDERS_TEMP_DISABLED: "1" }`. Renaming it would save under another key.
    const MOBILE_ORDERS_TEMP_DISABLED = isOn ? "1" : "0";
    const send = () => pauseMobileOrders(MOBILE_ORDERS_TEMP_DISABLED);
    // The action gets both the request and the value it stands for. A rejection goes to
    // `tellError` instead of being left unhandled.
    dispatch(saveSettingBy(send, { MOBILE_ORDERS_TEMP_DISABLED })).catch(tellError);
  };
  // The date is stored as text. An unset one parses to NaN, and `|| null` turns that into the
  // picker's empty value, as it does a stored "0".
  return (
    <>
      <SettingsItem
        text="Disable Mobile Ordering (Temporarily)"
        description="Disables orders from being placed on the ordering website and the mobile app."
        value={isPaused}
        onPress={pause}
      />
      {isPaused && (
        <>
          <SettingsField
            iKey="MOBILE_ORDERS_DISABLED_MESSAGE"
            label="Disabled Message (Re-enable Date will also be shown if set)"
          />
          <SettingsRow label="Mobile order re-enable date" description="Auto enable mobile orders after this date">
            <DatePicker
              time="datetime"
              minuteInterval={15}
              aria-label="Mobile order re-enable date"
              title="Mobile order re-enable date"
              placeholder="Click to select date for auto enabling"
              value={Number.parseInt(settingText(until), 10) || null}
              onChange={saveUntil}
              style={{ backgroundColor: WHITE }}
            />
          </SettingsRow>
        </>
      )}
    </>
  );
}

/**
 * Each row is a setting's key, its title and its description, in the order of display.
 */
const switches: SwitchRow[] = [
  [
    "IN_STORE_PICKUP_ENABLED",
    "Pay at store",
    "Allow your customers to place orders on the website and mobile app without payment. Orders will appear as Saved Orders on the checkout screen and can be paid when the customer arrives.",
  ],
  [
    "SCHEDULING_ENABLED",
    "Allow scheduled orders",
    "Allow your customers to place orders on the website and mobile app for pickup at a future time. ",
  ],
  [
    "ASAP_ENABLED",
    "Allow ASAP Orders",
    "Allow your customers to place orders on the website and mobile app for as soon as possible.",
  ],
  [
    "ASAP_ORDER_ADD_ESTIMATE",
    "Add order estimate to asap order time",
    "This setting will add the order estimate to the current time and set that as a scheduled time for a ticket.",
  ],
];
