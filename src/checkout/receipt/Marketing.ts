import { LOG_SEVERITY, logException } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import type { Patron } from "@/records/customers";
import { NOT_REACHED } from "@/ui/dialogs/Submission";
import { ignore } from "@/values/ignore";
import { isValidEmail } from "@/values/phone";
import type { ContactEntry } from "./ContactEntry";
import { StepPart } from "./StepPart";

interface State {
  byText: boolean;
  byEmail: boolean;
}

/** The location's marketing messages that the customer wants. They join when the next order begins. */
export class Marketing extends StepPart<State> {
  override state: State = { byText: false, byEmail: false };

  readonly toggleText = () => this.setState({ byText: !this.state.byText });

  /** An address that nobody knows yet is asked for. */
  toggleEmail(entry: ContactEntry): void {
    const byEmail = !this.state.byEmail;
    this.setState({ byEmail });
    if (byEmail && !hasEmail(this.step.props.checkout.patron?.EMAIL)) entry.open("MARKETING_EMAIL");
  }

  async addEmail(entry: ContactEntry): Promise<void> {
    const isAdded = await entry.send(
      () => this.joinByEmail(entry),
      () => (hasEmail(entry.state.email) ? NOT_REACHED : "Email is invalid"),
    );
    if (isAdded) entry.close("MARKETING_EMAIL");
  }

  leaveEmail(entry: ContactEntry): void {
    this.setState({ byEmail: false });
    entry.close("MARKETING_EMAIL");
  }

  join(entry: ContactEntry): void {
    const { byText, byEmail } = this.state;
    if (byText) subscribePatron(this.step.props.checkout.patron);
    if (byEmail) this.joinByEmail(entry).catch(ignore);
  }

  private joinByEmail({ state }: ContactEntry): Promise<unknown> {
    const { checkout, shop } = this.step.props;
    return subscribePatronEmail(checkout.patron, shop.location?.ID, state.email);
  }
}

/** Whether the customer gets no such messages yet. */
export const showTextMarketingOptIn = (patron: Patron | null) => isOffered(patron, false);
export const showEmailMarketingOptIn = (patron: Patron | null) => isOffered(patron, true);

const isOffered = (patron: Patron | null, byEmail: boolean): boolean =>
  patron !== null &&
  !(patron.SUBSCRIPTIONS ?? []).some(
    ({ EMAIL_ONLY, UNSUBSCRIBED, IS_DEFAULT }) => !UNSUBSCRIBED && IS_DEFAULT && !!EMAIL_ONLY === byEmail,
  );

/** Nobody waits for it. */
function subscribePatron(patron: Patron | null): void {
  if (!patron) return;
  const body = { PATRON_ID: patron.ID, PHONE: patron.PHONE, SEND_WELCOME: true };
  request("text/marketing/subscribe/device", "POST", body).catch((failure) =>
    logException("POS_SUBSCRIBE_PATRON_ERR", failure, LOG_SEVERITY.error, body),
  );
}

/** With the address typed here, or the one that is known. Fails where there is none, too. */
async function subscribePatronEmail(patron: Patron | null, LOCATION_ID: number | undefined, typed: string) {
  if (!patron || !(hasEmail(patron.EMAIL) || hasEmail(typed))) throw new Error("No address");
  const body = { PATRON_ID: patron.ID, LOCATION_ID, EMAIL: hasEmail(typed) ? typed : null };
  await request("marketing/subscribe/email", "POST", body);
}

const hasEmail = (email: string | null | undefined) => !!email && isValidEmail(email);
