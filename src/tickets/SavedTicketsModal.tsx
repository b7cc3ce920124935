import { FlashList } from "@shopify/flash-list";
import { Component, type ComponentRef, createRef, type ReactNode } from "react";
import { StyleSheet, type TextStyle, View } from "react-native";
import type { TicketRecord } from "@/records/tickets";
import { isQueued } from "@/store/actions/tickets/soldTickets";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { SheetHeader } from "@/ui/dialogs/SheetHeader";
import { TaveModal } from "@/ui/dialogs/TaveModal";
import { SPACE } from "@/ui/sizes";
import { MarlText } from "@/ui/text/MarlText";
import { dayjs } from "@/values/dates";
import { ignore } from "@/values/ignore";
import { toDollars } from "@/values/money";
import SavedTicketModal from "./SavedTicketModal";

const pick = ({ tickets, cart, shop, offline }: RootState) => ({
  queue: offline.tickets,
  tickets: tickets.data,
  uniqueID: cart.ticket,
  closesItself: shop.deviceSettings.AUTOCLOSE_SAVED_TICKETS_MODAL === "1",
});

type Props = ReturnType<typeof pick> & WithActions;

/** The orders that are kept open. The cart goes on with the one that is chosen. */
class SavedTicketsModal extends Component<Props> {
  private readonly modal = createRef<TaveModal>();
  private readonly savedTicket = createRef<ComponentRef<typeof SavedTicketModal>>();

  open = () => this.modal.current?.open();

  private readonly choose = (ticket: TicketRecord) => {
    this.props.actions.openTicket(ticket);
    if (this.props.closesItself) this.modal.current?.close();
  };

  private readonly refreshTickets = () => void this.props.actions.loadTicketData().catch(ignore);

  override render() {
    return (
      <>
        <TaveModal ref={this.modal} label="Saved Tickets">
          {() => this.renderTickets()}
        </TaveModal>
        <SavedTicketModal ref={this.savedTicket} />
      </>
    );
  }

  private renderTickets() {
    const tickets = this.props.tickets.filter((ticket) => isSaved(ticket) && !isQueued(this.props.queue, ticket));
    return (
      <>
        <SheetHeader title="Saved Tickets">
          <TaveButton onPress={() => this.savedTicket.current?.open()}>+ New Order</TaveButton>
        </SheetHeader>
        {tickets.length === 0 ? (
          <View style={styles.empty}>
            <MarlText dm style={styles.nothing}>
              No saved tickets
            </MarlText>
          </View>
        ) : (
          <>
            <Columns
              name={<Heading>NAME</Heading>}
              made={<Heading>MADE/SCHEDULED</Heading>}
              type={<Heading>TYPE</Heading>}
              subtotal={<Heading>SUBTOTAL</Heading>}
            />
            <FlashList
              data={tickets}
              extraData={this.props.uniqueID}
              keyExtractor={({ UNIQUE_ID }) => UNIQUE_ID}
              renderItem={({ item }) => (
                <Row ticket={item} isOpen={item.UNIQUE_ID === this.props.uniqueID} onPress={() => this.choose(item)} />
              )}
              refreshing={false}
              onRefresh={this.refreshTickets}
            />
          </>
        )}
      </>
    );
  }
}

/** Neither paid nor in another register's checkout. Those of tables are kept with their tables. */
const isSaved = ({ TICKET_TYPE_TYPE, FROM_CHECKOUT, PAYMENT_INTENT }: TicketRecord) =>
  TICKET_TYPE_TYPE !== "TABLE" && !FROM_CHECKOUT && !PAYMENT_INTENT?.DATE_PAYED;

interface RowProps {
  ticket: TicketRecord;
  /** In the cart. */
  isOpen: boolean;
  onPress: () => void;
}

function Row({ ticket, isOpen, onPress }: RowProps) {
  const { TICKET_NUMBER, NAME, DATE_CREATED, DATE_SCHEDULED, TICKET_TYPE_NAME, PAYMENT_INTENT } = ticket;
  const color = isOpen ? "white" : COLORS.TEXT_LIGHT_BLACK;
  const text = (value?: string | null, style?: TextStyle) => (
    <MarlText dm numberOfLines={2} style={[styles.text, { color }, style]}>
      {value}
    </MarlText>
  );
  return (
    <Touchable aria-selected={isOpen} onPress={onPress} style={[styles.row, isOpen && styles.open]}>
      <Columns
        name={text(`#${TICKET_NUMBER} ${NAME}`, { fontWeight: "700" })}
        made={
          <>
            {text(dayjs(DATE_CREATED).fromNow())}
            {text(DATE_SCHEDULED ? dayjs(DATE_SCHEDULED).format("h:mma MM/DD") : "ASAP", { fontSize: 14 })}
          </>
        }
        type={text(TICKET_TYPE_NAME)}
        subtotal={text(toDollars(PAYMENT_INTENT?.TOTAL, true))}
      />
    </Touchable>
  );
}

const Heading = ({ children }: { children: string }) => (
  <MarlText dm style={styles.heading}>
    {children}
  </MarlText>
);

interface ColumnsProps {
  name: ReactNode;
  made: ReactNode;
  type: ReactNode;
  subtotal: ReactNode;
}

const Columns = ({ name, made, type, subtotal }: ColumnsProps) => (
  <View style={styles.columns}>
    <View style={{ flex: 4 }}>{name}</View>
    <View style={{ flex: 3 }}>{made}</View>
    <View style={{ flex: 2 }}>{type}</View>
    <View style={{ flex: 2 }}>{subtotal}</View>
  </View>
);

const styles = StyleSheet.create({
  empty: { flex: 1, alignItems: "center", justifyContent: "center" },
  nothing: { fontSize: 20, color: COLORS.TEXT_DARK_GRAY },
  columns: { flexDirection: "row", gap: SPACE.L, paddingHorizontal: SPACE.XL },
  heading: { marginBottom: SPACE.S, fontSize: 14, fontWeight: "700", color: COLORS.TEXT_DARK_GRAY },
  row: { minHeight: 64, justifyContent: "center", borderTopWidth: 1, borderColor: COLORS.BORDER },
  open: { backgroundColor: COLORS.ACCENT },
  text: { fontSize: 18, lineHeight: 24, color: COLORS.TEXT_LIGHT_BLACK },
});

export default setupReduxConnection(pick)(SavedTicketsModal);
