/*
 * Loads a driver's bank by the drawer's `ID` and shows its sums, its deliveries and its events.
 * The start time and the starting cash are taken from the `drawer` prop, the orders and events
 * from the loaded bank, and `driverSums` works on both. The card loads when it is mounted and
 * again when it is given a drawer with another `ID`. A parent that passes `onLoad` receives the
 * same orders that the sums are made of.
 */
import { Component } from "react";
import { View } from "react-native";
import { fetchDriverBank } from "@/backoffice/cash";
import { TRANSACTION_TYPES } from "@/backoffice/constants";
import type { DriverBank } from "@/records/delivery";
import type { CashDrawer, DriverBankOrder } from "@/records/staff";
import { TextLink } from "@/ui/buttons/TextLink";
import { Loading, NotLoaded } from "@/ui/lists/Loading";
import { ColumnHeads, ColumnRow } from "@/ui/table/Columns";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { describeEvent, dollars, driverSums, openedAt } from "./cashFigures";
import { cardStyles, FlexTextRow } from "./FlexTextRow";

interface Props {
  drawer: CashDrawer;
  /** Without it there is no "Back". */
  onBack?: () => void;
  /** Gets the orders that its figures are of. */
  onLoad?: (orders: DriverBankOrder[]) => void;
}

/** A driver's bank: what they started with, what they carried, and the cash that they owe. */
export class CashEmployeeCard extends Component<Props> {
  private readonly loading = new Loading(this, () => this.fetchDrawer());

  override componentDidMount() {
    this.loading.load();
  }

  override componentDidUpdate({ drawer }: Props) {
    // Compares the `ID` and not the object, so a fresh copy of the same drawer doesn't load the
    // bank again.
    if (drawer.ID === this.props.drawer.ID) return;
    this.loading.start();
    this.loading.load();
  }

  private async fetchDrawer() {
    const bank = await fetchDriverBank(this.props.drawer.ID);
    // The props are read again after the wait, since the card may have been given another drawer
    // meanwhile. If bank 7 was asked for and drawer 9 is shown when the answer arrives, the orders
    // of 7 are not reported to the parent.
    if (bank.ID === this.props.drawer.ID) this.props.onLoad?.(bank.ORDERS);
    return bank;
  }

  override render() {
    const { drawer, onBack } = this.props;
    // Until it arrives, the title makes do with the name on the drawer. An empty name is passed
    // over as well, down to "Driver".
    const bank = this.loading.value;
    return (
      <View style={cardStyles.card}>
        {onBack && <TextLink onPress={onBack}>Back</TextLink>}
        <TaveText style={cardStyles.title}>{bank?.EMPLOYEE_NAME || drawer.EMPLOYEE_NAME || "Driver"}</TaveText>
        {bank ? this.renderFigures(bank) : <NotLoaded loading={this.loading} what="The driver's bank" />}
      </View>
    );
  }

  /**
   * A bank that comes without `PAYINS` is treated as one with no events.
   */
  private renderFigures({ ORDERS, PAYINS = [] }: DriverBank) {
    const { DATE_OPEN, AMOUNT_OPEN } = this.props.drawer;
    // The starting cash has to go in along with the orders. "Cash Due Back" is then `atDoors` plus
    // `payBack`; the tips and the delivery pay are shown as rows of their own and don't enter that
    // last addition separately.
    const { atDoors, tips, pay, payBack } = driverSums({ AMOUNT_OPEN, ORDERS });
    return (
      <>
        <View>
          <FlexTextRow borderBottom label="Started Delivering" value={openedAt(DATE_OPEN, "h:mma")} />
          <FlexTextRow borderBottom bold label="Starting Cash" value={dollars(AMOUNT_OPEN)} />
          <FlexTextRow borderBottom label="+ Cash Payments" value={dollars(atDoors)} />
          <FlexTextRow borderBottom label="- Tips" value={dollars(tips)} />
          <FlexTextRow borderBottom label="- Delivery Comp" value={dollars(pay)} />
          <FlexTextRow borderBottom bold label="Cash Due Back" value={dollars(atDoors + payBack)} />
        </View>
        <View>
          <TaveText style={cardStyles.heading}>Deliveries</TaveText>
          <ColumnHeads cells={[`Orders (${ORDERS.length})`, "Payment Type", "Total", "Comp Earned", "Tip Earned"]} />
          {ORDERS.map((order) => (
            <ColumnRow key={order.ID} cells={describeOrder(order)} />
          ))}
        </View>
        <View>
          {PAYINS.length === 0 && <TaveText style={[cardStyles.quiet, cardStyles.centered]}>no events</TaveText>}
          {PAYINS.map((event) => (
            <FlexTextRow key={event.ID} borderBottom label={describeEvent(event)} value={dollars(event.AMOUNT)} />
          ))}
        </View>
      </>
    );
  }
}

/**
 * The five cells of a delivery, in the order of the headings in `renderFigures`. A new column has
 * to be added in both. A tip that isn't above 0 is shown as a dash.
 */
const describeOrder = (order: DriverBankOrder) => [
  order.NAME,
  describePayment(order),
  `$${toDollars(order.TOTAL)}`,
  `$${toDollars(order.DELIVERY_COMPENSATION)}`,
  order.TIP > 0 ? dollars(order.TIP) : "-",
];

/**
 * `OTHER` is left out because `describePayment` deals with it before looking here. A type without
 * an entry comes out as "unknown".
 */
const PAYMENTS: Record<number, string> = {
  [TRANSACTION_TYPES.CASH]: "cash",
  [TRANSACTION_TYPES.TAB]: "tab",
  [TRANSACTION_TYPES.CARD]: "card",
  [TRANSACTION_TYPES.MOBILE]: "mobile",
  [TRANSACTION_TYPES.GIFT_CARD]: "gift card",
  [TRANSACTION_TYPES.SPLIT]: "split",
  [TRANSACTION_TYPES.REWARD]: "rewards",
};

/**
 * The order of the checks matters. An order with a `DAILY_TAB_ID` is a saved ticket whatever its
 * type says, so one that also has the type `CASH` doesn't read "cash". A missing type has to be
 * caught before the lookup, or it would end as "unknown" and not as "account balance".
 */
function describePayment({ DAILY_TAB_ID, TRANSACTION_TYPE, OTHER_NAME }: DriverBankOrder): string {
  if (DAILY_TAB_ID) return "saved ticket";
  if (TRANSACTION_TYPE == null) return "account balance";
  // The name entered for the payment is preferred; a missing or empty one falls back to "other".
  if (TRANSACTION_TYPE === TRANSACTION_TYPES.OTHER) return OTHER_NAME || "other";
  return PAYMENTS[TRANSACTION_TYPE] ?? "unknown";
}
