/*
 * Lays out the day of one store bank as a column of report rows. The drawers' figures go through
 * `perDrawer`, which makes one entry per drawer; the row shows the sum of its entries and can open
 * to list them. The closing rows appear once the bank has a closing date, and the two rows on the
 * actual deposit also need a recorded amount. The component keeps no state of its own: edits leave
 * through the callbacks in its props.
 */
import { View } from "react-native";
import type { Cents } from "@/records/common";
import type { CashDrawer, CashDrawerEvent, StoreBank } from "@/records/staff";
import { by, cashSalesOf, depositOf, dollars, kindOf, less, openedAt, totalOf } from "../cash/cashFigures";
import { calculateDepositDifferential, nameOf } from "./bankFigures";
import { type ReportEntry, ReportRow, CashReportExpandableRow as Row, reportStyles } from "./reportRows";

interface Props {
  bank: StoreBank;
  onEditOpening: (drawer: CashDrawer) => void;
  onEditClosing: (drawer: CashDrawer) => void;
  onEditEvent: (event: CashDrawerEvent) => void;
  onEditDeposit: () => void;
}

/** A bank's day, from its starting cash to its deposit. */
export function CashFlow({ bank, onEditOpening, onEditClosing, onEditEvent, onEditDeposit }: Props) {
  // `amount` picks the figure, and null or undefined counts as 0 so that the row still has a sum.
  // Without `onEdit` the entry's own `onEdit` stays undefined too, so its line gets no press
  // handler.
  const perDrawer = (
    amount: (drawer: CashDrawer) => Cents | null | undefined,
    onEdit?: (drawer: CashDrawer) => void,
    who: (drawer: CashDrawer) => string = () => "",
  ): ReportEntry[] =>
    bank.cashDrawers.map((drawer) => ({
      key: drawer.ID,
      label: nameOf(drawer) + who(drawer),
      value: amount(drawer) ?? 0,
      onEdit: onEdit && (() => onEdit(drawer)),
    }));
  // These are the events of the bank itself. Those of its drawers are summed in "Pay In/Out"
  // above, through `PAYIN_TOTAL`.
  const events = (bank.payins ?? []).map((event) => ({
    key: event.ID,
    label: kindOf(event) + by(event.FULL_NAME) + by(event.NOTES, "with note:"),
    value: event.AMOUNT,
    onEdit: () => onEditEvent(event),
  }));
  const isOpen = bank.DATE_CLOSE == null;
  // Built from the same parts as `calculateExpectedDeposit`, so that the differential fits the sum
  // on show. Drawers with 30000 and 20000 cents and bank events of -5000 make 45000; a deposit of
  // 44000 then gives a differential of -1000. A change to the parts belongs in both places.
  const deposit = [
    ...perDrawer((drawer) => depositOf(drawer, bank)),
    { key: "bank", label: "Bank", value: totalOf(bank.payins) },
  ];
  const openedBy = (drawer: CashDrawer) => by(drawer.OPEN_EMPLOYEE_NAME, "opened by");
  const closedBy = (drawer: CashDrawer) => by(drawer.CLOSE_EMPLOYEE_NAME, "closed by");
  return (
    <View style={reportStyles.box}>
      <ReportRow label="Started" value={openedAt(bank.DATE_OPEN, "h:mma")} />
      <Row bold label="Starting Cash" events={perDrawer((drawer) => drawer.AMOUNT_OPEN, onEditOpening, openedBy)} />
      <Row label="Pay In/Out" events={perDrawer((drawer) => drawer.PAYIN_TOTAL)} />
      <Row label="Cash Sales" events={perDrawer(cashSalesOf)} />
      <Row bold borderBottom label="Expected in Drawer" events={perDrawer((drawer) => drawer.AMOUNT_EXPECTED)} />
      {!isOpen && (
        <>
          <Row
            bold
            label="Closing Amount"
            events={perDrawer((drawer) => drawer.AMOUNT_CLOSE, onEditClosing, closedBy)}
          />
          <Row bold label="Cash Retained" events={perDrawer((drawer) => drawer.CASH_REMAINING, onEditClosing)} />
          <Row
            bold
            borderBottom
            label="Excess Cash on Hand"
            events={perDrawer((drawer) => less(drawer.AMOUNT_CLOSE, drawer.CASH_REMAINING))}
          />
        </>
      )}
      <Row label="Bank Pay In / Out" events={events} />
      <Row bold={isOpen} label="Expected Deposit Amount" events={deposit} />
      {!isOpen && bank.AMOUNT_DEPOSIT != null && (
        <>
          <ReportRow
            bold
            label={`Actual Deposit Submitted${by(bank.DEPOSIT_EMPLOYEE_NAME)}`}
            value={dollars(bank.AMOUNT_DEPOSIT)}
            onButtonPress={onEditDeposit}
          />
          <ReportRow bold label="Deposit Differential" value={dollars(calculateDepositDifferential(bank))} />
        </>
      )}
    </View>
  );
}
