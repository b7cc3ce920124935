import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { getTicketTotal } from "@/pricing/totals";
import type { OfflineTicket } from "@/records/checkout";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { FullModal } from "@/ui/dialogs/FullModal";
import { Spinner } from "@/ui/layout/Spinner";
import { List } from "@/ui/lists/List";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { toDollars } from "@/values/money";
import { capitalizeFirst } from "@/values/text";
import { ListNote } from "../listParts";
import { OfflineStatusModal } from "./OfflineStatusModal";
import OfflineTicketModal from "./OfflineTicketModal";

interface State {
  /** The sale being sent, and how many there are. */
  current: { sale: OfflineTicket; step: number; total: number } | null;
  isRunning: boolean;
}

/** What was sold offline, and the way to send it. */
class OfflineModal extends Component<Connected<"offline" | "hardware">, State> {
  private readonly modal = createRef<FullModal>();
  private readonly kitchenModal = createRef<ConfirmModal>();
  private readonly ticketModal = createRef<ComponentRef<typeof OfflineTicketModal>>();
  private readonly statusModal = createRef<OfflineStatusModal>();
  override state: State = { current: null, isRunning: false };

  open = () => this.modal.current?.open();
  close = () => this.modal.current?.close();

  private readonly goOnline = async () => {
    const { tickets = [] } = this.props.offline;
    const toKitchen = tickets.length > 0 && (await this.kitchenModal.current?.open()) === true;
    if (!this.props.hardware.connected) return;
    const onProgress = (sale: OfflineTicket, step: number, total: number) =>
      this.setState({ current: { sale, step, total } });
    this.setState({ isRunning: true });
    try {
      this.statusModal.current?.open(await this.props.actions.sendOfflineSales({ toKitchen, onProgress }));
    } finally {
      this.setState({ current: null, isRunning: false });
    }
  };

  override render() {
    const { connected } = this.props.hardware;
    return (
      <>
        <FullModal
          ref={this.modal}
          title="Offline Mode"
          buttonText={connected ? "Process Orders" : "POS Offline"}
          buttonDisabled={!connected}
          onPress={this.goOnline}
        >
          {() => this.renderBody()}
        </FullModal>
        <ConfirmModal
          ref={this.kitchenModal}
          backdropPressToClose={false}
          title="Send Tickets to Tickets Screen?"
          message="Would you like to send the processed tickets to the tickets screen? Pressing no will auto-complete these tickets."
        />
        <OfflineTicketModal ref={this.ticketModal} isBeingSent={this.state.isRunning} />
        <OfflineStatusModal ref={this.statusModal} />
      </>
    );
  }

  private renderBody() {
    const { tickets = [] } = this.props.offline;
    const { current } = this.state;
    return (
      <View style={styles.body}>
        <TaveText style={styles.text}>{explanation}</TaveText>
        <View style={styles.row}>
          <TaveText style={[styles.heading, styles.name]}>{`ORDERS (${tickets.length})`}</TaveText>
          <TaveText style={[styles.heading, styles.time]}>TIME</TaveText>
          <TaveText style={[styles.heading, styles.status]}>STATUS</TaveText>
          <TaveText style={[styles.heading, styles.amount]}>AMOUNT</TaveText>
          {current && <View style={styles.spinner} />}
        </View>
        <View style={styles.list}>
          <List
            data={tickets}
            extraData={current}
            keyExtractor={({ UNIQUE_ID }) => UNIQUE_ID}
            renderItem={this.renderSale}
            ListEmptyComponent={<ListNote>No orders are waiting to be sent.</ListNote>}
          />
        </View>
        {current && this.renderProcessStatus(current)}
      </View>
    );
  }

  /** Always the same function: else each change of the queue draws all rows anew. */
  private readonly renderSale = ({ item: sale }: { item: OfflineTicket }) => {
    const { current } = this.state;
    return (
      <Touchable onPress={() => this.ticketModal.current?.open(sale)} style={[styles.row, styles.sale]}>
        <TaveText numberOfLines={1} style={[styles.cell, styles.name]}>
          {sale.NAME}
        </TaveText>
        <TaveText style={[styles.cell, styles.time]}>{dayjs(sale.DATE_SENT).format("h:mma MMM Do")}</TaveText>
        <TaveText style={[styles.cell, styles.status]}>{capitalizeFirst(sale.STATUS ?? "Pending")}</TaveText>
        <TaveText style={[styles.cell, styles.amount]}>{toDollars(getTicketTotal(sale), true)}</TaveText>
        {current && (
          <View style={styles.spinner}>
            {current.sale.UNIQUE_ID === sale.UNIQUE_ID && <Spinner color={COLORS.ACCENT} />}
          </View>
        )}
      </Touchable>
    );
  };

  private renderProcessStatus({ sale, step, total }: NonNullable<State["current"]>) {
    const amount = toDollars(getTicketTotal(sale), true);
    return (
      <View style={styles.progress} role="status">
        <TaveText style={styles.cell}>{`Processing Order (${step}/${total}): ${sale.NAME} (${amount})`}</TaveText>
        <View style={styles.track}>
          <View style={[styles.bar, { width: `${((step - 1) / total) * 100}%` }]} />
        </View>
      </View>
    );
  }
}

const explanation =
  "Your POS has entered offline mode. Please check your network connection or contact Tavero Support for further assistance. At this time, manual card and cash payments can be collected and will be stored here. Once connection resumes, tap ‘Process Orders’ to complete the transactions. Do not delete the Tavero POS app, or all offline orders will be lost.";

const styles = StyleSheet.create({
  body: { flex: 1, paddingHorizontal: 48, paddingBottom: SPACE.XXL },
  text: { fontSize: 18, lineHeight: 26, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY, marginBottom: SPACE.XXL },
  row: { flexDirection: "row", alignItems: "center", gap: SPACE.L },
  heading: { fontSize: 16, color: COLORS.TEXT_DARK_GRAY },
  list: { flex: 1, marginTop: SPACE.M, borderTopWidth: 1, borderColor: COLORS.BORDER },
  sale: { minHeight: 60, borderBottomWidth: 1, borderColor: COLORS.BORDER },
  cell: { fontSize: 20, fontWeight: "500" },
  name: { flex: 3 },
  time: { flex: 2 },
  status: { flex: 1 },
  amount: { flex: 1, textAlign: "right" },
  spinner: { width: 32, alignItems: "center" },
  progress: { paddingTop: SPACE.L, gap: SPACE.M },
  track: { height: 8, borderRadius: 4, overflow: "hidden", backgroundColor: COLORS.NON_ACTIVE },
  bar: { height: 8, backgroundColor: COLORS.ACCENT },
});

export default setupReduxConnection(["offline", "hardware"])(OfflineModal);
