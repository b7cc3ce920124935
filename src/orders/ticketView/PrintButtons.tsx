import { useSelector } from "react-redux";
import { orderReprint } from "@/backoffice/orders";
import { printNetworkReceiptOnly, printWifiMakeTicket } from "@/devices/printing/print";
import type { TicketRecord } from "@/records/tickets";
import type { RootState } from "@/store/reducer";
import { showAlert } from "@/ui/dialogs/alerts";
import { NOT_REACHED } from "@/ui/dialogs/Submission";
import { ignore } from "@/values/ignore";
import { ButtonRow, RowButton } from "./Section";

/** Prints a ticket's slips again: on this device's printers, and through the back office on those with templates. */
export function PrintButtons({ ticket }: { ticket: TicketRecord }) {
  const DEVICE_ID = useSelector(({ shop }: RootState) => shop.device?.ID ?? null);
  if (!useSelector(canPrint)) return null;
  const reprint = async (type: keyof typeof slips) => {
    const order = orderReprint(ticket, type);
    order.catch(ignore); // this device's own printers tell their failures themselves
    if ((await slips[type](ticket)).length > 0) return;
    // Printers may be set to this register's own sales: whoever asks here for another one's wants paper all the same.
    if ((await slips[type]({ ...ticket, DEVICE_ID })).length > 0) return;
    await order.catch(() => showAlert("Not Printed", NOT_REACHED));
  };
  return (
    <ButtonRow>
      <RowButton alt onPress={() => reprint("RECEIPT")}>
        Print Receipt
      </RowButton>
      <RowButton alt onPress={() => reprint("MAKE")}>
        Print Make Ticket
      </RowButton>
    </ButtonRow>
  );
}

const slips = {
  RECEIPT: (ticket: TicketRecord) => printNetworkReceiptOnly(ticket.ID, ticket),
  MAKE: (ticket: TicketRecord) => printWifiMakeTicket(ticket.ID, ticket, false, true),
};

function canPrint({ shop, hardware, receipt }: RootState): boolean {
  const isOwn = ({ DEVICE_ID }: { DEVICE_ID: number }) => DEVICE_ID === shop.device?.ID;
  return (
    hardware.printers.some(isOwn) ||
    receipt.devices.some(({ TOGGLE: { DEVICES } }) => DEVICES.length === 0 || DEVICES.some(isOwn))
  );
}
