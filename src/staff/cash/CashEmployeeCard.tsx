import { Component } from "react";
import { type StyleProp, StyleSheet, type TextStyle, View } from "react-native";
import { type DriverBank, fetchDriverBank } from "@/backoffice/cash";
import { TRANSACTION_TYPES } from "@/backoffice/constants";
import type { CashDrawer, DriverBankOrder } from "@/records/staff";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { sum } from "@/values/sum";
import { Link } from "../common/Link";
import { Loading, NotLoaded } from "../common/Loading";
import { describeEvent, dollars, openedAt } from "./cashFigures";
import { cardStyles, FlexTextRow } from "./FlexTextRow";

interface Props {
  drawer: CashDrawer;
  /** Without it there is no "Back". */
  onBack?: () => void;
}

/** A driver's bank: what they started with, what they carried, and the cash that they owe. */
export class CashEmployeeCard extends Component<Props> {
  private readonly loading = new Loading(this, () => fetchDriverBank(this.props.drawer.ID));

  override componentDidMount() {
    this.loading.load();
  }

  override componentDidUpdate({ drawer }: Props) {
    if (drawer.ID === this.props.drawer.ID) return;
    this.loading.start();
    this.loading.load();
  }

  override render() {
    const { drawer, onBack } = this.props;
    const bank = this.loading.value;
    return (
      <View style={cardStyles.card}>
        {onBack && (
          <Link style={cardStyles.back} onPress={onBack}>
            Back
          </Link>
        )}
        <TaveText style={cardStyles.title}>{bank?.EMPLOYEE_NAME ?? drawer.EMPLOYEE_NAME}</TaveText>
        {bank ? this.renderFigures(bank) : <NotLoaded loading={this.loading} what="The driver's bank" />}
      </View>
    );
  }

  private renderFigures({ ORDERS, PAYINS = [] }: DriverBank) {
    const { DATE_OPEN, AMOUNT_OPEN } = this.props.drawer;
    const cash = sum(ORDERS.map(({ PAY_AT_DOOR, TOTAL }) => (Number(PAY_AT_DOOR) === 1 ? TOTAL : 0)));
    const tips = sum(ORDERS.map(({ TIP }) => TIP ?? 0));
    const earned = sum(ORDERS.map(({ DELIVERY_COMPENSATION }) => DELIVERY_COMPENSATION ?? 0));
    return (
      <>
        <View>
          <FlexTextRow borderBottom label="Started Delivering" value={openedAt(DATE_OPEN, "h:mma")} />
          <FlexTextRow borderBottom bold label="Starting Cash" value={dollars(AMOUNT_OPEN)} />
          <FlexTextRow borderBottom label="+ Cash Payments" value={dollars(cash)} />
          <FlexTextRow borderBottom label="- Tips" value={dollars(tips)} />
          <FlexTextRow borderBottom label="- Delivery Comp" value={dollars(earned)} />
          <FlexTextRow borderBottom bold label="Cash Due Back" value={dollars(cash + AMOUNT_OPEN - earned - tips)} />
        </View>
        <View>
          <TaveText style={cardStyles.heading}>Deliveries</TaveText>
          <Columns
            style={styles.header}
            texts={[`Orders (${ORDERS.length})`, "Payment Type", "Total", "Comp Earned", "Tip Earned"]}
          />
          {ORDERS.map((order) => (
            <Columns key={order.ID} texts={describeOrder(order)} />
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

const describeOrder = (order: DriverBankOrder) => [
  order.NAME,
  describePayment(order),
  `$${toDollars(order.TOTAL)}`,
  `$${toDollars(order.DELIVERY_COMPENSATION)}`,
  order.TIP > 0 ? dollars(order.TIP) : "-",
];

const PAYMENTS: Record<number, string> = {
  [TRANSACTION_TYPES.CASH]: "cash",
  [TRANSACTION_TYPES.TAB]: "tab",
  [TRANSACTION_TYPES.CARD]: "card",
  [TRANSACTION_TYPES.MOBILE]: "mobile",
  [TRANSACTION_TYPES.GIFT_CARD]: "gift card",
  [TRANSACTION_TYPES.SPLIT]: "split",
  [TRANSACTION_TYPES.REWARD]: "rewards",
};

function describePayment({ DAILY_TAB_ID, TRANSACTION_TYPE, OTHER_NAME }: DriverBankOrder): string {
  if (DAILY_TAB_ID) return "saved ticket";
  if (TRANSACTION_TYPE == null) return "account balance";
  if (TRANSACTION_TYPE === TRANSACTION_TYPES.OTHER) return OTHER_NAME || "other";
  return PAYMENTS[TRANSACTION_TYPE] ?? "unknown";
}

const COLUMNS = { name: "left", payment: "left", total: "center", earned: "center", tip: "right" } as const;

const Columns = ({ texts, style }: { texts: string[]; style?: StyleProp<TextStyle> }) => (
  <View style={styles.columns}>
    {Object.entries(COLUMNS).map(([column, textAlign], at) => (
      <TaveText key={column} style={[styles.cell, { textAlign }, style]}>
        {texts[at]}
      </TaveText>
    ))}
  </View>
);

const styles = StyleSheet.create({
  columns: {
    flexDirection: "row",
    gap: SPACE.S,
    paddingVertical: SPACE.M,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  cell: { flex: 1, fontSize: 16, fontWeight: "400" },
  header: { fontSize: 14, color: COLORS.TEXT_DARK_GRAY },
});
