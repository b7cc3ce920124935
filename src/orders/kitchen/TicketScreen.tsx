import { useIsFocused } from "@react-navigation/native";
import { createSelector } from "@reduxjs/toolkit";
import { Component, type ComponentRef, createRef, memo } from "react";
import { StyleSheet, View, type ViewStyle } from "react-native";
import { logConsole } from "@/backoffice/log";
import { confirmAlert } from "@/platform/confirmAlert";
import { deviceSetting, locationSetting } from "@/records/settings";
import { makeKitchen } from "@/store/kitchenTickets";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { DrawerButton } from "@/ui/buttons/DrawerButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { CompleteTicketModal } from "./CompleteTicketModal";
import { KitchenMenu } from "./KitchenMenu";
import { completeAllLineItems } from "./progress";
import QuoteModal from "./QuoteModal";
import { RecentlyCompletedModal } from "./RecentlyCompletedModal";
import { ScheduledTicketsModal } from "./ScheduledTicketsModal";
import { TicketColumn } from "./TicketColumn";

const pickKitchen = createSelector(
  [({ shop }: RootState) => shop.deviceSettings, ({ menu }: RootState) => menu.products],
  makeKitchen,
);

const pick = (state: RootState) => ({
  kitchen: pickKitchen(state),
  tickets: state.tickets.data,
  settings: state.shop.settings,
  deviceSettings: state.shop.deviceSettings,
  landscape: state.layout.landscape,
});

type Props = ReturnType<typeof pick> & WithActions;

/** How often the clock may move tickets although nothing has happened. */
const REDRAW_MS = 15_000;

/** What a kitchen looks at all day: the orders that nobody has begun, beside those in the making. */
class TicketScreen extends Component<Props, { loading: boolean }> {
  override state = { loading: false };
  private redraw: ReturnType<typeof setInterval> | undefined;
  private readonly quoteModal = createRef<ComponentRef<typeof QuoteModal>>();
  private readonly completedModal = createRef<RecentlyCompletedModal>();
  private readonly scheduledModal = createRef<ScheduledTicketsModal>();
  private readonly completeModal = createRef<CompleteTicketModal>();

  override componentDidMount() {
    this.redraw = setInterval(() => this.forceUpdate(), REDRAW_MS);
  }

  override componentWillUnmount() {
    clearInterval(this.redraw);
  }

  private readonly completeAll = async (hideMenu: () => void) => {
    const { kitchen, tickets } = this.props;
    const lines = kitchen.allToComplete(tickets, Date.now()).flatMap(({ FILTERED_ITEMS }) => FILTERED_ITEMS);
    try {
      await confirmAlert("Complete all tickets", "Are you sure you want to complete all the tickets?");
    } catch {
      return;
    }
    hideMenu();
    completeAllLineItems(
      lines.map(({ ID }) => ID),
      kitchen.isExpo,
    ).catch((failure) => logConsole("The tickets can't be completed", failure));
  };

  private readonly reloadTicket = async () => {
    this.setState({ loading: true });
    try {
      await this.props.actions.loadTicketData();
    } catch (failure) {
      logConsole("The tickets can't be loaded", failure);
    }
    this.setState({ loading: false });
  };

  private readonly openScheduled = () => this.scheduledModal.current?.open();
  private readonly openCompleted = () => this.completedModal.current?.open();
  private readonly openQuote = () => this.quoteModal.current?.open();
  private readonly completeRef = () => this.completeModal.current;

  // Elements that stay the same aren't drawn again with every event.
  private readonly drawerButton = <DrawerButton />;
  private readonly menu = <KitchenMenu onCompleteAll={this.completeAll} />;

  override render() {
    const { kitchen, tickets, settings, deviceSettings, landscape } = this.props;
    const { received, inProgress, scheduled } = kitchen.sort(tickets, Date.now());
    const column = { completeRef: this.completeRef, reload: this.reloadTicket, loading: this.state.loading };
    const mobileIsOff = locationSetting(settings, "MOBILE_ORDERS_TEMP_DISABLED") === "1";
    const deliveryIsOff =
      deviceSetting(deviceSettings, "DISPLAY_DELIVERY_STATUS") === "1" &&
      locationSetting(settings, "DELIVERY_ENABLED") === "0";
    const quote = `${locationSetting(settings, "ORDER_ESTIMATE")}m, ${locationSetting(settings, "DELIVERY_ESTIMATE")}m`;
    return (
      <BackgroundScreen>
        <View style={styles.header}>
          {this.drawerButton}
          <TaveText
            style={[styles.title, !landscape && styles.small]}
          >{`Received Tickets (${received.length})`}</TaveText>
          <View style={styles.badges}>
            {mobileIsOff && <Off text="Mobile Off" color="#ef4444" />}
            {deliveryIsOff && <Off text="Delivery Off" color="#ef6832" />}
          </View>
          <TaveText
            style={[styles.title, styles.right, !landscape && styles.small]}
          >{`In-Progress tickets (${inProgress.length})`}</TaveText>
          {this.menu}
        </View>
        <View style={styles.panel}>
          <View style={styles.column}>
            <TicketColumn {...column} tickets={received} started={false} empty="New orders appear here." />
          </View>
          <View style={styles.column}>
            <TicketColumn {...column} tickets={inProgress} started empty="Orders that are being made appear here." />
          </View>
          <View style={[styles.buttons, !landscape && styles.tight]} pointerEvents="box-none">
            <FloatingButton
              dot
              text={`Scheduled ${landscape ? "Orders" : ""} (${scheduled.length})`}
              style={landscape ? styles.left : styles.narrow}
              onPress={this.openScheduled}
            />
            <FloatingButton text="Recently Completed" onPress={this.openCompleted} />
            <FloatingButton text={`Quote Time (${quote})`} onPress={this.openQuote} />
          </View>
        </View>
        <QuoteModal ref={this.quoteModal} />
        <RecentlyCompletedModal ref={this.completedModal} kitchen={kitchen} />
        <ScheduledTicketsModal ref={this.scheduledModal} tickets={scheduled} />
        <CompleteTicketModal ref={this.completeModal} />
      </BackgroundScreen>
    );
  }
}

const Off = ({ text, color }: { text: string; color: string }) => (
  <View style={[styles.off, { backgroundColor: color }]}>
    <Icon name="exclamation-triangle" solid size={14} color="white" />
    <TaveText style={styles.offText}>{text}</TaveText>
  </View>
);

interface ButtonProps {
  text: string;
  onPress: () => void;
  dot?: boolean;
  style?: ViewStyle;
}

const FloatingButton = memo(({ text, onPress, dot, style }: ButtonProps) => (
  <Touchable onPress={onPress} style={[styles.button, style]}>
    {dot && <View style={styles.dot} />}
    <TaveText numberOfLines={1} style={styles.buttonText}>
      {text}
    </TaveText>
  </Touchable>
));

const styles = StyleSheet.create({
  header: { flexDirection: "row", alignItems: "center", gap: SPACE.L, marginBottom: SPACE.M, zIndex: 1 },
  title: { fontSize: 28, color: "white" },
  small: { fontSize: 24 },
  right: { flex: 1, textAlign: "right" },
  badges: { gap: SPACE.XS },
  off: {
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.S,
    paddingVertical: SPACE.XS,
    paddingHorizontal: SPACE.M,
    borderRadius: 100,
  },
  offText: { fontSize: 16, color: "white" },
  panel: { flex: 1, flexDirection: "row", overflow: "hidden", borderRadius: RADIUS, backgroundColor: "white" },
  column: { flex: 1 },
  buttons: { position: "absolute", left: SPACE.M, right: SPACE.M, bottom: SPACE.M, flexDirection: "row", gap: SPACE.M },
  tight: { flexWrap: "wrap", justifyContent: "flex-end" },
  button: {
    height: 60,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: SPACE.M,
    paddingHorizontal: SPACE.XL,
    borderRadius: RADIUS,
    backgroundColor: COLORS.NEW_BACKGROUND,
    boxShadow: "0 2px 12px rgba(0, 0, 0, 0.3)",
  },
  left: { marginRight: "auto" },
  narrow: { width: 214, marginLeft: "50%", paddingHorizontal: SPACE.L }, // no other one fits beside it
  dot: { width: 12, height: 12, borderRadius: 6, backgroundColor: COLORS.SCHEDULE_RED },
  buttonText: { fontSize: 20, color: "white" },
});

const Screen = setupReduxConnection(pick)(TicketScreen);

/** Behind another screen it would only take time: it isn't there then. */
export default function KitchenScreen() {
  return useIsFocused() ? <Screen /> : null;
}
