import type { NavigationProp } from "@react-navigation/native";
import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { officeTime } from "@/backoffice/officeTime";
import { Ticket } from "@/orders/ticketView/Ticket";
import { MINUTE } from "@/records/common";
import { DELIVERY_CARD_TYPES, type DeliveryOrder, isDeliveryOrder } from "@/records/delivery";
import type { DrawerRoutes } from "@/records/routes";
import type { TicketRecord } from "@/records/tickets";
import { hasId } from "@/store/changeList";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { DrawerButton } from "@/ui/buttons/DrawerButton";
import { TextLink } from "@/ui/buttons/TextLink";
import { WHITE } from "@/ui/colors";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { Sidebar, type SidebarHandle } from "@/ui/lists/Sidebar";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import MapCard from "../map/MapCard";
import { AssignModal } from "./AssignModal";
import { DeliveryButtons } from "./DeliveryButtons";
import { DeliveryFilter } from "./DeliveryFilter";
import { DeliveryItem } from "./DeliveryItem";
import { DeliverySettingsCard } from "./DeliverySettingsCard";
import { GroupModal } from "./GroupModal";
import { DELIVERY_FILTER_TYPES, type DeliverySection } from "./sections";

const pick = ({ tickets, delivery }: RootState) => {
  const { groups, activeDrivers, filter, selectedOrders, card, order } = delivery;
  return { tickets: tickets.data, groups, activeDrivers, filter, selectedOrders, card, order };
};

interface Props extends ReturnType<typeof pick>, WithActions {
  navigation: NavigationProp<DrawerRoutes>;
}

/** The delivery orders of one view, beside their map, one ticket or the options. */
class DeliveryScreen extends Component<Props, { now: number }> {
  private readonly list = createRef<SidebarHandle>();
  private readonly map = createRef<ComponentRef<typeof MapCard>>();
  private readonly assign = createRef<AssignModal>();
  private readonly group = createRef<GroupModal>();
  private view?: { from: unknown[]; orders: DeliveryOrder[]; sections: DeliverySection[]; listed: DeliveryOrder[] };
  private timer?: ReturnType<typeof setInterval>;
  private unsubscribe?: () => void;
  /** Something has changed while another screen was in front. */
  private isBehind = false;

  override state = { now: Date.now() };

  override componentDidMount() {
    const tick = () => this.setState({ now: Date.now() }); // orders fall due also while nothing happens
    this.timer = setInterval(tick, MINUTE);
    this.unsubscribe = this.props.navigation.addListener("focus", () => this.isBehind && tick());
  }

  override shouldComponentUpdate() {
    this.isBehind = !this.props.navigation.isFocused();
    return !this.isBehind;
  }

  override componentWillUnmount() {
    clearInterval(this.timer);
    this.unsubscribe?.();
  }

  /** All delivery orders, the sections of the view, and the orders in those. A selection leaves them as they are. */
  fetchData() {
    const { tickets, groups, activeDrivers, filter } = this.props;
    const from = [tickets, groups, activeDrivers, filter, this.state.now];
    if (this.view?.from.every((value, at) => value === from[at])) return this.view;
    const orders = tickets
      .filter(isDeliveryOrder)
      .filter(({ DELIVERY }) => !DELIVERY.DRIVE) // a courier from outside fetches it
      .filter((order) => !order.DATE_VOIDED && !order.PAYMENT_INTENT?.DATE_VOIDED);
    const view = DELIVERY_FILTER_TYPES.find(({ id }) => id === filter);
    const sections = view?.sections(orders, { groups, activeDrivers, now: officeTime() }) ?? [];
    this.view = { from, orders, sections, listed: sections.flatMap(({ data }) => data) };
    return this.view;
  }

  /** Only what the view still lists: an order that another device has handed out must not be taken from its driver. */
  private readonly getSelected = (): DeliveryOrder[] => {
    const { listed } = this.fetchData();
    return this.props.selectedOrders.flatMap((id) => listed.find(({ DELIVERY }) => DELIVERY.ID === id) ?? []);
  };

  private readonly showOnMap = (order: DeliveryOrder) => this.map.current?.scrollToItem(order);
  private readonly closeSettings = () => void this.props.actions.updateDeliveryCard(null);
  private readonly showInList = (order: DeliveryOrder) => this.list.current?.scrollToItem(order);

  private readonly resetView = () => {
    this.props.actions.updateDeliveryFilter(DELIVERY_FILTER_TYPES[0]!.id);
    this.props.actions.clearSelectedOrders();
  };

  private readonly followTicket = (ticket: TicketRecord) => {
    const { order, actions } = this.props;
    if (ticket.ID === order?.ID) actions.updateDeliveryOrder(ticket.DELIVERY ? ticket : null);
  };

  override render() {
    const { filter, groups, activeDrivers, actions } = this.props;
    const dialogs = { getSelected: this.getSelected, clearSelectedOrders: actions.clearSelectedOrders };
    return (
      <BackgroundScreen sides>
        <Sidebar<DeliveryOrder>
          ref={this.list}
          sliceName="transaction"
          route="orders"
          section
          ignoreClick
          ignoreReset
          data={this.fetchData().sections}
          question={filter}
          onReset={this.resetView}
          header={header}
          renderHeader={this.renderSectionHeader}
          renderItem={this.renderItem}
          footer={
            <DeliveryButtons
              selected={this.getSelected()}
              isRouted={filter === "routed"}
              clearSelectedOrders={actions.clearSelectedOrders}
              onAssign={() => this.assign.current?.open()}
              onGroup={() => this.group.current?.open()}
            />
          }
        />
        <View style={styles.panel}>{this.renderCard()}</View>
        <AssignModal ref={this.assign} drivers={activeDrivers} {...dialogs} />
        <GroupModal ref={this.group} groups={groups} {...dialogs} />
      </BackgroundScreen>
    );
  }

  private readonly renderSectionHeader = ({ title, groupId }: DeliverySection) => (
    <View style={styles.section}>
      <TaveText numberOfLines={1} style={styles.title}>
        {title}
      </TaveText>
      {groupId !== undefined && (
        <TextLink inRow aria-label={`Assign ${title}`} onPress={() => this.assign.current?.open(groupId)}>
          Assign
        </TextLink>
      )}
    </View>
  );

  private readonly renderItem = (order: DeliveryOrder, color: string) => (
    <DeliveryItem item={order} color={color} onSelect={this.showOnMap} onOpen={this.closeSettings} />
  );

  renderCard() {
    const { card, order, tickets, actions } = this.props;
    const { orders, listed } = this.fetchData();
    if (card === DELIVERY_CARD_TYPES.SETTINGS) {
      return (
        <KeyboardScrollView contentContainerStyle={styles.card}>
          <TextLink onPress={() => actions.updateDeliveryCard(null)}>Back</TextLink>
          <DeliverySettingsCard orders={orders} />
        </KeyboardScrollView>
      );
    }
    if (order) {
      return (
        <KeyboardScrollView key={order.ID} contentContainerStyle={styles.card}>
          <TextLink onPress={() => actions.updateDeliveryOrder(null)}>Back</TextLink>
          <Ticket ticket={tickets.find(hasId(order.ID)) ?? order} onUpdate={this.followTicket} />
        </KeyboardScrollView>
      );
    }
    return <MapCard ref={this.map} data={listed} full={orders} showInList={this.showInList} />;
  }
}

const styles = StyleSheet.create({
  header: { flexDirection: "row", gap: SPACE.L, marginBottom: SPACE.L },
  section: { flexDirection: "row", alignItems: "center", gap: SPACE.M },
  title: { flex: 1, fontSize: 18 },
  panel: { flex: 1, borderRadius: RADIUS, overflow: "hidden", backgroundColor: WHITE },
  card: { padding: SPACE.XXL, gap: SPACE.L },
});

/** One element for good: no news draw it anew. */
const header = (
  <View style={styles.header}>
    <DrawerButton white />
    <DeliveryFilter />
  </View>
);

export default setupReduxConnection(pick)(DeliveryScreen);
