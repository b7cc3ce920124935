import { createRef, memo } from "react";
import { StyleSheet, View } from "react-native";
import { logConsole } from "@/backoffice/log";
import { officeTime } from "@/backoffice/officeTime";
import { deviceSetting } from "@/records/settings";
import { endsInKitchen, type TicketRecord } from "@/records/tickets";
import { isDueForAll, type KitchenTicket } from "@/store/kitchenTickets";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { ignore } from "@/values/ignore";
import { KitchenBase, type KitchenProps, OFF_COLORS, pickKitchen } from "../kitchen/KitchenBase";
import { idsOf } from "../kitchen/KitchenCard";
import { QuickList } from "./QuickList";
import { QuickTicketCard } from "./QuickTicketCard";
import { QuickTicketSettingsModal } from "./QuickTicketSettingsModal";

const pick = (state: RootState) => ({
  ...pickKitchen(state),
  devices: state.shop.devices,
  groups: state.delivery.groups,
});

/** The kitchen screen for several stations: one list of cards, whose lines each station claims and completes. */
class QuickTicketScreen extends KitchenBase<KitchenProps & ReturnType<typeof pick>> {
  private readonly settingsModal = createRef<QuickTicketSettingsModal>();
  /** The `ID`s of tickets that count as done while their request runs. They stay in the store, where events reach them. */
  private readonly leaving = new Set<number>();
  /** The devices that were asked for, because they have claimed lines and were unknown here. */
  private readonly strangers = new Set<number>();

  override componentDidMount() {
    super.componentDidMount();
    this.meetNewStations();
  }

  override componentDidUpdate() {
    this.meetNewStations();
  }

  /** No event tells of a device that was set up after this one had started, nor of its colour. */
  private meetNewStations() {
    const { tickets, devices, actions } = this.props;
    const known = this.strangers.size;
    for (const { ITEMS } of tickets) {
      for (const { PREP_DEVICE_ID: id } of ITEMS ?? []) {
        if (id && !devices.some(({ ID }) => ID === id)) this.strangers.add(id);
      }
    }
    if (this.strangers.size > known) actions.catchUp().catch(ignore);
  }

  private splitTickets() {
    return this.props.kitchen.sortQuick(this.props.tickets, officeTime());
  }

  protected override allToComplete() {
    return this.splitTickets().sentTickets.filter((ticket) => isDueForAll(ticket, officeTime()));
  }

  private readonly complete = async (ticket: KitchenTicket, request: Promise<unknown>) => {
    // What the expo screen closes too early still has to be handed out there.
    const isEarly = this.closesOnly(ticket) && ticket.FILTERED_ITEMS.some((line) => !line.DATE_COMPLETED);
    const goesAtOnce = endsInKitchen(ticket) && !isEarly;
    const held = this.props.tickets.find(({ ID }) => ID === ticket.ID);
    if (goesAtOnce) this.leaving.add(ticket.ID);
    this.forceUpdate();
    try {
      await request;
      if (goesAtOnce) this.letGo(ticket, held);
      return true;
    } catch (failure) {
      logConsole("The ticket can't be completed", failure);
      // Only the reply may be lost: then the news has taken the card away.
      if (this.splitTickets().sentTickets.some(({ ID }) => ID === ticket.ID)) {
        showAlert("Ticket Not Completed", `#${ticket.TICKET_NUMBER} ${ticket.NAME} is still open. Please try again.`);
      }
      return false;
    } finally {
      this.leaving.delete(ticket.ID);
      this.forceUpdate();
    }
  };

  /**
   * The card stays away although the news is late. Unless it has left the kitchen, its ticket stays in the store: lines
   * that are taken back are told without it.
   */
  private letGo(ticket: KitchenTicket, before: TicketRecord | undefined) {
    const { actions } = this.props;
    const { UNIQUE_ID, FILTERED_ITEMS } = ticket;
    if (this.closesOnly(ticket)) actions.completeTicket(UNIQUE_ID);
    else if (actions.fetchTicket(UNIQUE_ID) === before) {
      actions.updateTicketLineItems(UNIQUE_ID, idsOf(FILTERED_ITEMS), { DATE_COMPLETED: officeTime() });
    }
  }

  /** On the expo screen the first press closes a ticket, and completes no lines. */
  private closesOnly({ DATE_CLOSED }: KitchenTicket) {
    return this.props.kitchen.isExpo && !DATE_CLOSED;
  }

  private readonly openSettings = () => this.settingsModal.current?.open();
  private readonly settingsButton = (
    <SquareButton icon="cog" label="Ticket Screen Settings" onPress={this.openSettings} />
  );

  override render() {
    const { landscape } = this.props;
    const { sentTickets, scheduledTickets } = this.splitTickets();
    const received = sentTickets.filter(({ ID }) => !this.leaving.has(ID));
    const { quote, mobileIsOff, deliveryIsOff } = this.notices;
    const buttons = (
      <View style={styles.buttons}>
        <HeaderButton
          dot
          isLoud={this.isAnyOverdue(scheduledTickets)}
          text={`Scheduled (${scheduledTickets.length})`}
          onPress={this.openScheduled}
        />
        <HeaderButton text="Recently Completed" onPress={this.openCompleted} />
        <HeaderButton text={quote} onPress={this.openQuote} />
      </View>
    );
    return (
      <BackgroundScreen containerStyle={styles.screen}>
        <View style={styles.header}>
          {this.drawerButton}
          <TaveText style={styles.title}>{`Received (${received.length})`}</TaveText>
          {mobileIsOff && <Off icon="phone-slash" label="Mobile Off" color={OFF_COLORS.mobile} />}
          {deliveryIsOff && <Off icon="store-slash" label="Delivery Off" color={OFF_COLORS.delivery} />}
          <View style={styles.room} />
          {landscape && buttons}
          {this.settingsButton}
          {this.menu}
        </View>
        {!landscape && buttons}
        {this.renderCards(received)}
        {this.renderDialogs(scheduledTickets, { onlyAnswers: false })}
        <QuickTicketSettingsModal ref={this.settingsModal} />
      </BackgroundScreen>
    );
  }

  private renderCards(tickets: KitchenTicket[]) {
    const { settings, deviceSettings, devices, groups, landscape } = this.props;
    const count = deviceSetting(deviceSettings, "QUICK_KDS_NUM_TICKETS");
    if (count !== "4" && count !== "8") {
      return (
        <View style={styles.middle}>
          <TaveText style={styles.title}>Choose how many tickets this screen shows</TaveText>
          <TaveButton onPress={this.openSettings}>Number of Tickets</TaveButton>
        </View>
      );
    }
    if (tickets.length === 0) {
      return (
        <View style={styles.middle}>
          <TaveText style={styles.nothing}>{this.whyEmpty("New orders appear here.")}</TaveText>
        </View>
      );
    }
    const long = count === "4";
    const card = { settings, deviceSettings, devices, groups, landscape, long, completeRef: this.completeRef };
    return (
      <QuickList
        key={`${count}/${landscape}`}
        tickets={tickets}
        columns={long ? undefined : landscape ? 4 : 3}
        reload={this.reloadTicket}
        loading={this.state.loading}
        renderCard={(ticket) => (
          <QuickTicketCard {...card} ticket={ticket} onPress={this.openTicket} onComplete={this.complete} />
        )}
      />
    );
  }
}

const Off = ({ icon, label, color }: { icon: string; label: string; color: string }) => (
  <View role="img" aria-label={label} style={[styles.off, { backgroundColor: color }]}>
    <Icon name={icon} solid size={16} color={WHITE} />
  </View>
);

interface HeaderButtonProps {
  text: string;
  dot?: boolean;
  isLoud?: boolean;
  onPress: () => void;
}

const HeaderButton = memo(({ text, dot, isLoud, onPress }: HeaderButtonProps) => (
  <Touchable onPress={onPress} style={[styles.button, isLoud && styles.loud]}>
    {dot && <View style={styles.dot} />}
    <TaveText style={[styles.buttonText, isLoud && styles.loudText]}>{text}</TaveText>
  </Touchable>
));

const styles = StyleSheet.create({
  screen: { gap: SPACE.M },
  header: { flexDirection: "row", alignItems: "center", gap: SPACE.M, zIndex: 1 },
  title: { flexShrink: 0, fontSize: 26, color: WHITE },
  room: { flex: 1 },
  off: { width: 36, height: 36, alignItems: "center", justifyContent: "center", borderRadius: 18 },
  buttons: { flexShrink: 1, flexDirection: "row", gap: SPACE.M },
  button: {
    height: 64,
    flexGrow: 1,
    flexShrink: 1,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: SPACE.S,
    paddingHorizontal: SPACE.L,
    borderRadius: RADIUS,
    backgroundColor: WHITE,
  },
  loud: { backgroundColor: COLORS.RED },
  loudText: { color: WHITE },
  dot: { width: 12, height: 12, borderRadius: 6, backgroundColor: COLORS.SCHEDULE_RED },
  buttonText: { flexShrink: 1, fontSize: 17, textAlign: "center" },
  middle: { flex: 1, alignItems: "center", justifyContent: "center", gap: SPACE.XL },
  nothing: { fontWeight: "500", color: COLORS.TEXT_GRAY },
});

export default setupReduxConnection(pick)(QuickTicketScreen);
