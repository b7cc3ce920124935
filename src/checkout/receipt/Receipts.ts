import { logBreadcrumb } from "@/backoffice/log";
import { sendReceiptTo } from "@/backoffice/orders";
import { request } from "@/backoffice/request";
import { isRefusal } from "@/backoffice/transport";
import { printOnRequest } from "@/devices/printing/print";
import { systemAlert } from "@/platform/alert";
import type { TicketRecord } from "@/records/tickets";
import { NOT_REACHED } from "@/ui/dialogs/Submission";
import { isValidPhone } from "@/values/phone";
import { succeeds } from "@/values/succeeds";
import { capitalizeFirst } from "@/values/text";
import type { ContactEntry } from "./ContactEntry";
import { StepPart } from "./StepPart";

/** What the customer has got. */
interface State {
  isPrinted: boolean;
  sentPhone: boolean;
  sentEmail: boolean;
}

/** The receipts of a paid sale: on paper, by text and by e-mail. */
export class Receipts extends StepPart<State> {
  override state: State = { isPrinted: false, sentPhone: false, sentEmail: false };

  readonly print = async () => {
    const { ticket } = this.step.props.checkout;
    if (!ticket) return;
    this.setState({ isPrinted: true });
    this.setState({ isPrinted: await this.printFor(ticket) });
  };

  /** Says whether there is paper. This device's own printers tell themselves when they fail. */
  private async printFor(ticket: TicketRecord): Promise<boolean> {
    // The back office has it printed where a template printer does that.
    const ordered = succeeds(request(`receipts/order/${ticket.ID}`, "POST", { type: "RECEIPT" }));
    const printed = await Promise.all(await printOnRequest("RECEIPT", ticket));
    if (printed.length > 0) return printed.includes(true);
    const isOrdered = await ordered;
    if (!isOrdered && !this.step.isLeft) systemAlert("Not Printed", NOT_REACHED);
    return isOrdered;
  }

  /** To what was typed. Says whether it was sent. */
  async send(kind: "PHONE" | "EMAIL", entry: ContactEntry): Promise<boolean> {
    const { phone, email } = entry.state;
    const { ticket } = this.step.props.checkout;
    logBreadcrumb("SEND_RECEIPT", kind);
    if (entry.isBusy || !ticket) return false;
    if (!phone && !email) {
      systemAlert("Invalid Email/Phone", "Please enter an email or phone to send receipt to");
      return false;
    }
    if (kind === "PHONE" && !isValidPhone(entry.fullNumber)) {
      systemAlert("Phone is Invalid", "Please check the phone and try again");
      return false;
    }
    const to = kind === "PHONE" ? { PHONE: entry.fullNumber } : { EMAIL: email };
    const isSent = await entry.send(
      () => sendReceiptTo(ticket, to),
      (failure) => this.tellWhyNot(kind, failure),
    );
    if (isSent) this.setState(kind === "PHONE" ? { sentPhone: true } : { sentEmail: true });
    return isSent;
  }

  private tellWhyNot(kind: "PHONE" | "EMAIL", failure: unknown): null {
    const text = `The ${kind.toLowerCase()} was invalid. Please check and try again.`;
    if (this.step.isLeft) return null;
    if (isRefusal(failure)) systemAlert(`${capitalizeFirst(kind)} invalid`, text);
    else systemAlert("No Answer", "The back office doesn't answer, so the receipt may not have been sent.");
    return null;
  }
}
