import { createSelector } from "@reduxjs/toolkit";
import { Component, type ComponentRef, createRef } from "react";
import { completeAllLineItems } from "@/backoffice/kitchen";
import { logConsole } from "@/backoffice/log";
import { officeTime } from "@/backoffice/officeTime";
import { deviceSetting, locationSetting } from "@/records/settings";
import type { TicketRecord } from "@/records/tickets";
import { hasId } from "@/store/changeList";
import { confirmAlert } from "@/store/confirmAlert";
import { type KitchenTicket, makeKitchen } from "@/store/kitchenTickets";
import type { RootState } from "@/store/reducer";
import type { WithActions } from "@/store/setupReduxConnection";
import { DrawerButton } from "@/ui/buttons/DrawerButton";
import { showAlert } from "@/ui/dialogs/alerts";
import { NOT_REACHED } from "@/ui/dialogs/Submission";
import { TicketModal } from "../ticketView/TicketModal";
import { CompleteTicketModal } from "./CompleteTicketModal";
import { idsOf } from "./KitchenCard";
import { KitchenMenu } from "./KitchenMenu";
import QuoteModal from "./QuoteModal";
import { RecentlyCompletedModal } from "./RecentlyCompletedModal";
import { ScheduledTicketsModal } from "./ScheduledTicketsModal";

const selectKitchen = createSelector(
  [
    ({ shop }: RootState) => shop.deviceSettings,
    ({ shop }: RootState) => shop.devices,
    ({ menu }: RootState) => menu.products,
    ({ menu }: RootState) => menu.categories,
    ({ menu }: RootState) => menu.orderTypes,
  ],
  (settings, devices, products, categories, orderTypes) =>
    makeKitchen(settings, { devices, products, categories, orderTypes }),
);

export const pickKitchen = (state: RootState) => ({
  kitchen: selectKitchen(state),
  tickets: state.tickets.data,
  settings: state.shop.settings,
  deviceSettings: state.shop.deviceSettings,
  landscape: state.layout.landscape,
  connected: state.hardware.connected,
});

export type KitchenProps = ReturnType<typeof pickKitchen> & WithActions;

/** Of the signs that say which way of ordering is switched off. */
export const OFF_COLORS = { mobile: "#ef4444", delivery: "#ef6832" };

/** How often the clock may move tickets although nothing has happened. */
const REDRAW_MS = 15_000;

/** What both kitchen screens have: their clock, their dialogs, and what they do to all tickets at once. */
export abstract class KitchenBase<Props extends KitchenProps> extends Component<Props, { loading: boolean }> {
  override state = { loading: false };
  private redraw: ReturnType<typeof setInterval> | undefined;
  private readonly quoteModal = createRef<ComponentRef<typeof QuoteModal>>();
  private readonly completedModal = createRef<RecentlyCompletedModal>();
  private readonly scheduledModal = createRef<ScheduledTicketsModal>();
  private readonly completeModal = createRef<CompleteTicketModal>();
  private readonly ticketModal = createRef<TicketModal>();

  override componentDidMount() {
    this.redraw = setInterval(() => this.forceUpdate(), REDRAW_MS);
  }

  override componentWillUnmount() {
    clearInterval(this.redraw);
  }

  /** The cards that "Complete All" is about. */
  protected abstract allToComplete(): KitchenTicket[];

  private readonly completeAll = async (hideMenu: () => void) => {
    const cards = this.allToComplete();
    try {
      await confirmAlert("Complete all tickets", "Are you sure you want to complete all the tickets?");
    } catch {
      return;
    }
    hideMenu();
    const { isExpo } = this.props.kitchen;
    // The expo screen closes whole tickets: one that has got more while the question stood there stays.
    const asked = new Set(cards.flatMap(({ FILTERED_ITEMS }) => idsOf(FILTERED_ITEMS)));
    const grown = this.allToComplete().filter(({ FILTERED_ITEMS }) => FILTERED_ITEMS.some(({ ID }) => !asked.has(ID)));
    const meant = isExpo ? cards.filter(({ ID }) => !grown.some(hasId(ID))) : cards;
    completeAllLineItems(
      meant.flatMap(({ FILTERED_ITEMS }) => idsOf(FILTERED_ITEMS)),
      isExpo,
    ).catch(() => showAlert("Tickets Not Completed", NOT_REACHED));
  };

  protected readonly reloadTicket = async () => {
    this.setState({ loading: true });
    try {
      await this.props.actions.loadTicketData();
    } catch (failure) {
      logConsole("The tickets can't be loaded", failure);
    }
    this.setState({ loading: false });
  };

  protected readonly openScheduled = () => this.scheduledModal.current?.open();
  protected readonly openCompleted = () => this.completedModal.current?.open();
  protected readonly openQuote = () => this.quoteModal.current?.open();
  protected readonly openTicket = (ticket: TicketRecord) => this.ticketModal.current?.open(ticket);
  protected readonly completeRef = () => this.completeModal.current;

  // Elements that stay the same aren't drawn again with every event.
  protected readonly drawerButton = <DrawerButton />;
  protected readonly menu = <KitchenMenu onCompleteAll={this.completeAll} />;

  /** Said in the place of the cards. A screen that starts without a connection knows nothing of the open orders. */
  protected whyEmpty(usual: string) {
    return this.props.connected ? usual : "Not connected. Orders appear here once there is a connection.";
  }

  /** Then the button that leads to the scheduled orders stands out. */
  protected isAnyOverdue(scheduled: TicketRecord[]) {
    return scheduled.some(this.isOverdue);
  }

  private readonly isOverdue = (ticket: TicketRecord) => this.props.kitchen.isOverdue(ticket, officeTime());

  /** What the location tells its customers at the moment. */
  protected get notices() {
    const { settings, deviceSettings } = this.props;
    const [pickup, delivery] = [
      locationSetting(settings, "ORDER_ESTIMATE"),
      locationSetting(settings, "DELIVERY_ESTIMATE"),
    ];
    return {
      // A narrow button breaks it before the times.
      quote: pickup && delivery ? `Quote Time (${pickup}m,\u00a0${delivery}m)` : "Quote Time",
      mobileIsOff: locationSetting(settings, "MOBILE_ORDERS_TEMP_DISABLED") === "1",
      deliveryIsOff:
        deviceSetting(deviceSettings, "DISPLAY_DELIVERY_STATUS") === "1" &&
        locationSetting(settings, "DELIVERY_ENABLED") === "0",
    };
  }

  /** With `onlyAnswers` a question that is closed beside its buttons stays undecided; else that is a "No". */
  protected renderDialogs(scheduled: TicketRecord[], { onlyAnswers }: { onlyAnswers: boolean }) {
    const tightLayout = !this.props.landscape;
    return (
      <>
        <QuoteModal ref={this.quoteModal} />
        <RecentlyCompletedModal ref={this.completedModal} kitchen={this.props.kitchen} tightLayout={tightLayout} />
        <ScheduledTicketsModal
          ref={this.scheduledModal}
          tickets={scheduled}
          isOverdue={this.isOverdue}
          tightLayout={tightLayout}
        />
        <CompleteTicketModal ref={this.completeModal} onlyAnswers={onlyAnswers} />
        <TicketModal ref={this.ticketModal} tightLayout={tightLayout} />
      </>
    );
  }
}
