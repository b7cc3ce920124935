import { useEffect, useReducer, useState } from "react";
import { useSelector } from "react-redux";
import { orderReprint } from "@/backoffice/orders";
import { printOnRequest } from "@/devices/printing/print";
import type { PrintJob } from "@/devices/printing/printJob";
import type { TicketRecord } from "@/records/tickets";
import type { RootState } from "@/store/reducer";
import { NOT_REACHED, Submission } from "@/ui/dialogs/Submission";
import { ignore } from "@/values/ignore";
import { ButtonRow, RowButton } from "./Section";

/** Prints a ticket's slips again: on this device's printers, and through the back office on those with templates. */
export const PrintButtons = ({ ticket }: { ticket: TicketRecord }) =>
  useSelector(canPrint) && (
    <ButtonRow key={ticket.ID}>
      <PrintButton ticket={ticket} type="RECEIPT" label="Print Receipt" />
      <PrintButton ticket={ticket} type="MAKE" label="Print Make Ticket" />
    </ButtonRow>
  );

interface Props {
  ticket: TicketRecord;
  type: "RECEIPT" | "MAKE";
  label: string;
}

const PRINTED_MS = 3000;

/** Two quick taps print one slip. It says for a moment that there is paper; a printer that fails tells so itself. */
function PrintButton({ ticket, type, label }: Props) {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const [printing] = useState(() => new Submission({ forceUpdate: redraw }));
  const [isPrinted, setPrinted] = useState(false);
  useEffect(() => {
    const timer = isPrinted && setTimeout(setPrinted, PRINTED_MS, false);
    return () => clearTimeout(timer || undefined);
  }, [isPrinted]);
  const send = async (): Promise<(PrintJob | true)[]> => {
    const order = orderReprint(ticket, type);
    order.catch(ignore); // this device's own printers tell their failures themselves
    const jobs = await printOnRequest(type, ticket);
    if (jobs.length > 0) return jobs;
    await order;
    return [true];
  };
  const done = async (jobs: (PrintJob | true)[]) => setPrinted((await Promise.all(jobs)).includes(true));
  return (
    <RowButton
      alt
      loading={printing.isBusy}
      onPress={() => printing.run({ send, done, failed: ["Not Printed", NOT_REACHED] })}
    >
      {isPrinted ? "Printed" : label}
    </RowButton>
  );
}

function canPrint({ shop, hardware, receipt }: RootState): boolean {
  const isOwn = ({ DEVICE_ID }: { DEVICE_ID: number }) => DEVICE_ID === shop.device?.ID;
  return (
    hardware.printers.some(isOwn) ||
    receipt.devices.some(({ TOGGLE: { DEVICES } }) => DEVICES.length === 0 || DEVICES.some(isOwn))
  );
}
