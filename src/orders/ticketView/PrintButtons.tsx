import { useSelector } from "react-redux";
import { orderReprint } from "@/backoffice/orders";
import { printNetworkReceiptOnly, printWifiMakeTicket } from "@/devices/printing/print";
import type { TicketRecord } from "@/records/tickets";
import type { RootState } from "@/store/reducer";
import { ignore } from "@/values/ignore";
import { ButtonRow, RowButton } from "./Section";

/** Prints a ticket's slips again: on this device's printers, and through the back office on those with templates. */
export function PrintButtons({ ticket }: { ticket: TicketRecord }) {
  if (!useSelector(canPrint)) return null;
  const order = (type: "RECEIPT" | "MAKE") => orderReprint(ticket, type).catch(ignore);
  const printReceipt = () => {
    order("RECEIPT");
    printNetworkReceiptOnly(ticket.ID, ticket);
  };
  const printMakeTicket = () => {
    order("MAKE");
    printWifiMakeTicket(ticket.ID, ticket, false, true);
  };
  return (
    <ButtonRow>
      <RowButton alt onPress={printReceipt}>
        Print Receipt
      </RowButton>
      <RowButton alt onPress={printMakeTicket}>
        Print Make Ticket
      </RowButton>
    </ButtonRow>
  );
}

function canPrint({ shop, hardware, receipt }: RootState): boolean {
  const isOwn = ({ DEVICE_ID }: { DEVICE_ID: number }) => DEVICE_ID === shop.device?.ID;
  return (
    hardware.printers.some(isOwn) ||
    receipt.devices.some(({ TOGGLE: { DEVICES } }) => DEVICES.length === 0 || DEVICES.some(isOwn))
  );
}
