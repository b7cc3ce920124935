import { type DrawerContentComponentProps, getDrawerStatusFromState } from "@react-navigation/drawer";
import { Component, createRef, memo } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { Logo } from "@/access/Logo";
import { leaveScreen } from "@/access/leaveScreen";
import { UserPinModal } from "@/access/UserPinModal";
import { getMode, VERSION } from "@/backoffice/config";
import { checkEmployee } from "@/backoffice/employees";
import type { DrawerRoutes } from "@/records/routes";
import { locationSetting, type SettingKey } from "@/records/settings";
import { watchCart } from "@/register/watchCart";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, LINE_WHITE, WHITE } from "@/ui/colors";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { TOUCH } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { MarlText } from "@/ui/text/MarlText";
import { numberToBoolean } from "@/values/flags";

const pick = ({ shop, offline }: RootState) => ({
  settings: shop.settings,
  location: shop.location,
  device: shop.device,
  hasUnsentSales: offline.tickets?.length > 0,
  hasUnsentPunches: offline.timecards?.length > 0,
  hasUnreadTexts: shop.supportTexts.some(({ DATE_CLOSED }) => DATE_CLOSED === null),
});

type Props = DrawerContentComponentProps & ReturnType<typeof pick> & WithActions;

/** The side menu. */
class SideScreen extends Component<Props> {
  private readonly pin = createRef<UserPinModal>();
  private readonly list = createRef<ScrollView>();

  /** Whoever has opened one of the last entries finds the register at the top again. */
  override componentDidUpdate({ state }: Props) {
    if (isOpen(this.props.state) && !isOpen(state)) this.list.current?.scrollTo({ y: 0, animated: false });
  }

  private get current() {
    const { routes, index } = this.props.state;
    return routes[index]!.name;
  }

  private asksForPin(id: string) {
    const gate = gates[id];
    return gate !== undefined && locationSetting(this.props.settings, gate) === "1";
  }

  private goTo(id: string) {
    this.props.navigation.navigate(id);
    this.props.navigation.closeDrawer();
  }

  private readonly open = async (id: string) => {
    if (id === this.current) return;
    if (!this.asksForPin(id)) return this.goTo(id);
    const refusal = "You do not have permission for supply chain management.";
    const isInTime = watchCart(); // or it would take the cashier out of a payment that has begun meanwhile
    await this.pin.current!.open(
      () => isInTime() && this.props.navigation.navigate(id),
      ["SUPPLY_CHAIN_FULL"],
      refusal,
    );
    this.props.navigation.closeDrawer();
  };

  private readonly openSettings = () => {
    if (!this.asksForPin("Settings")) return this.goTo("Settings");
    const refusal = "You do not have permission to access the settings page.";
    const isInTime = watchCart();
    this.pin.current!.open(() => isInTime() && this.goTo("Settings"), ["SETTINGS_PAGE_FULL"], refusal);
  };

  override render() {
    const { location, device } = this.props;
    if (!location || !device) return null;
    return (
      <View style={styles.page} {...(!isOpen(this.props.state) && unreachable)}>
        <View style={styles.header}>
          <Logo width={156} />
          <View style={styles.versions}>
            {modes[getMode()] && <MarlText style={styles.small}>{modes[getMode()]}</MarlText>}
            <MarlText style={styles.small}>{`v${VERSION}`}</MarlText>
          </View>
        </View>
        <ScrollView ref={this.list}>{menu.map(([title, entries]) => this.renderSection(title, entries))}</ScrollView>
        <View style={styles.footer}>
          <View style={styles.place}>
            <MarlText dm numberOfLines={1} style={styles.location}>
              {location.NAME}
            </MarlText>
            <MarlText dm numberOfLines={1} style={styles.small}>
              {device.NAME}
            </MarlText>
          </View>
          <Icon
            name="cogs"
            size={22}
            color={COLORS.TEXT_LIGHT_BLACK}
            aria-label="Settings"
            onTouch={this.openSettings}
          />
        </View>
        <UserPinModal ref={this.pin} check={checkEmployee} />
        {this.asksForPin(this.current) && <UntilLock end={leaveScreen} />}
      </View>
    );
  }

  private renderSection(title: string, entries: Entry[]) {
    const { settings, hasUnsentSales, hasUnsentPunches, hasUnreadTexts } = this.props;
    const marks: Record<string, boolean> = {
      Register: hasUnsentSales,
      Timesheets: hasUnsentPunches,
      Messaging: hasUnreadTexts,
    };
    const shown = entries.filter(
      ({ setting, unless }) =>
        (!setting || numberToBoolean(settings[setting])) && (!unless || !numberToBoolean(settings[unless])),
    );
    return (
      <View key={title}>
        <MarlText dm style={styles.title} role="heading">
          {title}
        </MarlText>
        {shown.map((entry) => (
          <MenuEntry
            key={entry.id}
            entry={entry}
            isCurrent={this.current === entry.id}
            isMarked={marks[entry.id]}
            onPress={this.open}
          />
        ))}
      </View>
    );
  }
}

interface MenuEntryProps {
  entry: Entry;
  isCurrent: boolean;
  isMarked?: boolean;
  onPress: (id: string) => void;
}

/** Every change of the screen in front draws the menu, and two of its entries. */
const MenuEntry = memo(({ entry: { id, glyph, label }, isCurrent, isMarked, onPress }: MenuEntryProps) => (
  <Touchable
    testID={`menu ${id}`}
    style={[styles.entry, isCurrent && styles.current]}
    aria-current={isCurrent ? "page" : undefined}
    onPress={() => onPress(id)}
  >
    <View style={styles.glyph}>
      <Icon name={glyph} size={18} color={COLORS.TEXT_LIGHT_BLACK} />
      {id === "Messaging" && isMarked && <View style={styles.dot} />}
    </View>
    <MarlText dm style={styles.label}>
      {label}
    </MarlText>
    {id !== "Messaging" && isMarked && (
      <Icon name="bell-exclamation" solid size={18} color="red" aria-label="Not sent yet" />
    )}
  </Touchable>
));

const isOpen = (state: Props["state"]) => getDrawerStatusFromState(state) === "open";

interface Entry {
  /** The screen that it opens. */
  id: keyof DrawerRoutes;
  glyph: string;
  label: string;
  /** Shown only while this location setting is on. */
  setting?: SettingKey<false>;
  /** Shown only while this one is not. */
  unless?: SettingKey<false>;
}

const menu: [string, Entry[]][] = [
  [
    "ORDERS",
    [
      { id: "Register", glyph: "cash-register", label: "Register" },
      { id: "Tickets", glyph: "receipt", label: "Tickets" },
      { id: "Delivery", glyph: "biking-mountain", label: "Delivery", setting: "DELIVERY_ENABLED" },
      { id: "Transactions", glyph: "box-usd", label: "Transactions" },
      { id: "Inventory", glyph: "abacus", label: "Inventory" },
    ],
  ],
  [
    "MANAGEMENT",
    [
      { id: "Timesheets", glyph: "stopwatch", label: "Time Clock" },
      { id: "Checklists", glyph: "list", label: "Checklists" },
      { id: "Cash", glyph: "money-bill-wave-alt", label: "Cash", unless: "ENABLE_STORE_BANKS" },
      { id: "Supply", glyph: "box-usd", label: "Supply Chain", setting: "SUPPLY_CHAIN_WHITELISTED" },
      { id: "Banks", glyph: "sack-dollar", label: "Banks", setting: "ENABLE_STORE_BANKS" },
      { id: "Labels", glyph: "user-tag", label: "Labels" },
      { id: "Reports", glyph: "chart-bar", label: "Reports" },
    ],
  ],
  [
    "CUSTOMERS",
    [
      { id: "Loyalty", glyph: "user-friends", label: "Patrons" },
      { id: "Messaging", glyph: "comment-alt-lines", label: "Messages" },
      { id: "GiftCards", glyph: "gift-card", label: "Gift Cards" },
      { id: "Billing", glyph: "file-invoice-dollar", label: "Billing Accounts" },
    ],
  ],
];

/** The screens that a setting puts behind an employee's PIN. */
const gates: Record<string, "PIN_PROTECT_SUPPLY_CHAIN" | "PIN_PROTECT_POS_SETTINGS"> = {
  Supply: "PIN_PROTECT_SUPPLY_CHAIN",
  Settings: "PIN_PROTECT_POS_SETTINGS",
};

/** Closed, it waits beside the screen, where neither the keyboard nor a screen reader may find it. */
const unreachable = { "aria-hidden": true, inert: true };

const modes: Record<string, string> = { LOCAL: "Local", STAGING: "Staging" };

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: WHITE },
  header: {
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
    paddingVertical: 8,
    paddingHorizontal: 12,
  },
  versions: { alignItems: "flex-end" },
  small: { fontSize: 11, color: COLORS.TEXT_DARK_GRAY },
  // Close enough together that a tablet shows the last heading: it tells that the list goes on.
  title: { marginTop: 8, marginBottom: 4, marginLeft: 20, fontSize: 12, color: COLORS.TEXT_DARK_GRAY },
  entry: {
    height: TOUCH,
    marginHorizontal: 8,
    paddingHorizontal: 12,
    borderRadius: 8,
    flexDirection: "row",
    alignItems: "center",
    gap: 12,
  },
  current: { backgroundColor: COLORS.CURRENT_ENTRY },
  glyph: { width: 26, alignItems: "center" },
  dot: {
    position: "absolute",
    top: -3,
    right: -1,
    width: 9,
    height: 9,
    borderRadius: 5,
    backgroundColor: COLORS.UNREAD,
  },
  label: { flex: 1, fontSize: 16, fontWeight: "500" },
  footer: {
    flexDirection: "row",
    alignItems: "center",
    paddingVertical: 12,
    paddingHorizontal: 20,
    gap: 12,
    borderTopWidth: 1,
    borderColor: LINE_WHITE,
  },
  place: { flex: 1 },
  location: { fontSize: 15, fontWeight: "700" },
});

export default setupReduxConnection(pick)(SideScreen);
