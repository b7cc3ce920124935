import { maskPhone } from "@/values/masks";
import { asyncTimeout } from "@/values/wait";
import { StepPart } from "./StepPart";

interface State {
  /** What is typed, and for what: one thing at a time. BLUR: there is no row for it. */
  fieldMode: "BLUR" | "RECEIPT_EMAIL" | "RECEIPT_PHONE" | "REWARDS_PHONE" | "MARKETING_EMAIL";
  phone: string;
  email: string;
  /** No receipt is wanted. Whatever is opened after that brings the choice back. */
  isDeclined: boolean;
  /** One of them has been typed here, and nothing was sent to it. */
  isUnsent: boolean;
  sending: boolean;
  sent: boolean;
  /** Why not. */
  error: string | null;
}

/** How long a result is waited for at least, so that nothing flickers. */
const LEAST_WAIT = 500;

const AT_REST = { sending: false, sent: false, error: null };

/** The customer's phone number and e-mail address, and the row in which they are typed. */
export class ContactEntry extends StepPart<State> {
  override state: State = {
    fieldMode: "BLUR",
    phone: this.step.props.checkout.ticket?.PHONE ?? "",
    email: this.step.props.checkout.ticket?.EMAIL ?? "",
    isDeclined: false,
    isUnsent: false,
    ...AT_REST,
  };

  get kind(): "email" | "phone" {
    return this.state.fieldMode.endsWith("EMAIL") ? "email" : "phone";
  }

  /** Something is being sent, or has just been. */
  get isBusy(): boolean {
    return this.state.sending || this.state.sent;
  }

  /** With the country's 1. */
  get fullNumber(): string {
    const { phone } = this.state;
    return phone.startsWith("1") ? phone : `1${phone}`;
  }

  /** What would get nothing if the next order began now. */
  get forgotten(): string {
    const { fieldMode, isUnsent, sending } = this.state;
    if (fieldMode === "BLUR" || !isUnsent || sending) return "";
    return this.kind === "email" ? this.state.email : maskPhone(this.state.phone);
  }

  open(fieldMode: State["fieldMode"]): void {
    if (fieldMode !== this.state.fieldMode) this.setState({ fieldMode, isDeclined: false, ...AT_REST });
  }

  /** Unless something else is typed by now. */
  close(fieldMode = this.state.fieldMode): void {
    if (fieldMode === this.state.fieldMode) this.setState({ fieldMode: "BLUR", ...AT_REST });
  }

  decline(): void {
    this.setState({ isDeclined: true, isUnsent: false });
  }

  readonly change = (text: string) => this.setState({ [this.kind]: text, isUnsent: true, sent: false, error: null });

  refuse(error: string): void {
    this.setState({ error });
  }

  /**
   * Spins until the work is done, and shows a check mark, or why not: null where that has been told. Once something else is
   * typed, that isn't touched. Says whether the work was done.
   */
  async send(work: () => Promise<unknown>, whyNot: (failure: unknown) => string | null): Promise<boolean> {
    const { fieldMode } = this.state;
    if (this.isBusy) return false;
    this.setState({ sending: true, error: null });
    const outcome = await Promise.all([work(), asyncTimeout(LEAST_WAIT)]).then(
      () => ({ sent: true }),
      (failure) => ({ sent: false, error: whyNot(failure) }),
    );
    if (outcome.sent) this.setState({ isUnsent: false });
    if (this.state.fieldMode === fieldMode) this.setState({ sending: false, ...outcome });
    return outcome.sent;
  }
}
