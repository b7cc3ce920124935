import { Component, createRef } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { getTicketTotal } from "@/pricing/totals";
import type { OfflineTicket } from "@/records/checkout";
import { cardsOf, describeTenders, handedOver } from "@/store/actions/checkout/journal/ownPayments";
import { PAID_ELSEWHERE } from "@/store/actions/checkout/queue/offlineSales";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { TabModal } from "@/ui/dialogs/TabModal";
import { FormError } from "@/ui/fields/FormError";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";

interface Props extends Connected<"menu" | "offline"> {
  /** The queue is: a sale that was removed now would be charged all the same. */
  isBeingSent: boolean;
}

/** One sale that waits to be sent. */
class OfflineTicketModal extends Component<Props, { sale: OfflineTicket | null }> {
  private readonly modal = createRef<TabModal>();
  private readonly confirm = createRef<ConfirmModal>();
  override state = { sale: null as OfflineTicket | null };

  open = (sale: OfflineTicket) => {
    this.setState({ sale });
    this.modal.current?.open();
  };

  private readonly close = () => this.modal.current?.close();

  /** The sale as it is now. One that was sent meanwhile has left the queue. */
  private readonly findSale = () =>
    this.props.offline.tickets.find(({ UNIQUE_ID }) => UNIQUE_ID === this.state.sale?.UNIQUE_ID);

  private readonly remove = async () => {
    const asked = this.findSale();
    if (asked && !(await this.confirm.current?.open(...describeRemoval(asked)))) return;
    const sale = this.findSale();
    if (sale) this.props.actions.dropQueuedSale(sale);
    this.close();
  };

  override render() {
    return (
      <>
        <TabModal ref={this.modal} height={400} tabs={[{ label: "Edit Offline Ticket", value: 0 }]}>
          {() => this.state.sale && this.renderSale(this.state.sale)}
        </TabModal>
        <ConfirmModal ref={this.confirm} />
      </>
    );
  }

  private renderSale(sale: OfflineTicket) {
    const { isBeingSent } = this.props;
    const type = this.props.menu.orderTypes.find(({ ID }) => ID === sale.TICKET_TYPE_ID);
    return (
      <>
        <ScrollView style={styles.area}>
          <View style={styles.row}>
            <TaveText numberOfLines={1} style={styles.name}>
              {sale.NAME}
            </TaveText>
            <TaveText>{toDollars(getTicketTotal(sale), true)}</TaveText>
          </View>
          {type && <TaveText style={styles.text}>{type.NAME}</TaveText>}
          <FormError error={sale.EXTRA_STATUS} />
          <TaveText style={styles.heading}>Items</TaveText>
          {sale.ITEMS.map(({ ID, NAME, QUANTITY, TOTAL }) => (
            <TaveText key={ID} style={styles.text}>
              {`${NAME} ${QUANTITY > 1 ? `(${QUANTITY})` : ""} - ${toDollars(TOTAL, true)}`}
            </TaveText>
          ))}
        </ScrollView>
        <View style={styles.buttons}>
          <TaveButton onPress={this.close} containerStyle={styles.done}>
            Done
          </TaveButton>
          <TaveButton
            remove={!isBeingSent}
            disabled={isBeingSent}
            flex
            onPress={this.remove}
            containerStyle={styles.remove}
          >
            Remove
          </TaveButton>
        </View>
      </>
    );
  }
}

/** The question's title and message. Only cash goes back by hand: a card that was charged is cancelled with the order. */
function describeRemoval({ SOURCES, EXTRA_STATUS, local }: OfflineTicket): [title: string, message: string] {
  const paid = SOURCES.filter(({ TYPE }) => TYPE !== "OFFLINE_CARD");
  const keyed = SOURCES.filter(({ TYPE }) => TYPE === "OFFLINE_CARD");
  const cash = describeTenders(handedOver(SOURCES));
  const isPaidElsewhere = EXTRA_STATUS === PAID_ELSEWHERE;
  const steps = [cash && `give back ${cash}`, !isPaidElsewhere && "charge the order again"]
    .filter(Boolean)
    .join(", or ");
  const message = [
    ...(paid.length ? [`It was paid: ${describeTenders(paid)}.`] : []),
    ...keyed.map(({ AMOUNT }, at) =>
      at === 0 && local?.isCharging
        ? `The card may have been charged ${toDollars(AMOUNT, true)}: please check that.`
        : `The card has not been charged ${toDollars(AMOUNT, true)} yet.`,
    ),
    `Once removed, it never reaches the back office${cardsOf(SOURCES).length ? ", and its card payment is cancelled" : ""}`,
  ];
  const title = paid.length ? "Remove Paid Order?" : "Remove Order?";
  return [title, `${message.join(" ")}${steps && `: ${steps}`}.`];
}

const styles = StyleSheet.create({
  area: { flex: 1, paddingHorizontal: SPACE.XL },
  row: { flexDirection: "row", gap: SPACE.L },
  name: { flex: 1 },
  heading: { fontSize: 20, marginTop: SPACE.L },
  text: { fontSize: 18, lineHeight: 26, fontWeight: "400" },
  buttons: { flexDirection: "row", gap: SPACE.L, padding: SPACE.XL },
  done: { flex: 3 },
  remove: { paddingHorizontal: SPACE.S },
});

export default setupReduxConnection(["menu", "offline"])(OfflineTicketModal);
