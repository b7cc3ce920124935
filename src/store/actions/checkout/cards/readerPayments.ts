import { logBreadcrumb } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { isRefusal, isSignedOut, SIGNED_OUT } from "@/backoffice/transport";
import type { ReaderError, ReaderSdk } from "@/platform/contracts";
import type { ProcessorPaymentIntent } from "@/records/checkout";
import type { WifiReader } from "@/records/readers";
import { noteSignOfLife } from "@/store/signsOfLife";
import { ignore } from "@/values/ignore";
import { succeeds } from "@/values/succeeds";
import { asyncTimeout } from "@/values/wait";

// Asking for a card on a reader, and finding out what became of it. Nothing here knows the store: whoever wants the
// money is the `Payee`.

export interface Payee {
  /** Makes a payment at the back office, and remembers it on the device. Null when that failed: it has said so. */
  create(): Promise<ProcessorPaymentIntent | null>;
  /** The payment that counts from now on. */
  made(intent: ProcessorPaymentIntent): void;
  /** The reader asks for a card from now on. */
  asks(): void;
  /** Fails as `cancelIntent` does. */
  cancel(intent: ProcessorPaymentIntent): Promise<unknown>;
  /** The reader asks for no tip of its own. A kiosk leaves that to the reader. */
  skipsTip?: boolean;
  /** A card has paid. It comes once, and nothing after it. */
  paid(intent: ProcessorPaymentIntent): void;
  /** Once for each card. The reader asks for another by itself. */
  declined(decline: Decline): void;
  /** Why it can't go on. */
  failed(message: string): void;
  /** A part of the work took more than three seconds. */
  wasSlow?(note: string): void;
}

export interface Decline {
  message: string;
  /** None where the payment itself has failed, and the message says all. */
  code?: string;
  /** The `id` of the declined charge, where it is known. */
  charge?: string;
}

/** How often the payment is read back, and how long a reader that refused gets until the next try. */
export const PERIOD = 2500;

/**
 * One wait for a card, from `start()` to `end()`. A card pays once at most: only `payment` counts, and no other one is
 * made before the back office has cancelled it.
 */
export abstract class ReaderPayment {
  protected payment: ProcessorPaymentIntent | null = null;
  /** Left, or paid. */
  protected isDone = false;
  private polling: ReturnType<typeof setInterval> | undefined;

  constructor(protected readonly payee: Payee) {}

  /** The payment is read back every so many milliseconds. */
  start(period = PERIOD): void {
    this.polling = setInterval(() => this.look(), period);
    this.ask();
  }

  /** What is still under way comes to nothing. The payment is the payee's to cancel. */
  end(): void {
    this.isDone = true;
    clearInterval(this.polling);
  }

  /** Reads the payment back. Reads may overlap: one that never ends must not hold up the next. */
  async look(): Promise<void> {
    if (!this.payment || this.isDone) return;
    const judge = this.beginLook();
    const intent = await this.read(this.payment);
    if (!intent || this.isDone || intent.id !== this.payment?.id) return;
    if (intent.status === "requires_capture") this.finish(intent);
    else await judge(intent);
  }

  /** Goes on with a payment that the customer's device has made, in the place of any other. */
  follow(intent: ProcessorPaymentIntent): void {
    if (this.payment && this.payment.id !== intent.id) this.payee.cancel(this.payment).catch(ignore);
    this.payment = intent;
  }

  protected abstract ask(): Promise<void>;

  /** Gives what makes sense of a payment that turns out unpaid. */
  protected beginLook(): (intent: ProcessorPaymentIntent) => unknown {
    return ignore;
  }

  protected async create(): Promise<ProcessorPaymentIntent | null> {
    const intent = this.isDone ? null : await this.timed("PAYMENT_INTENT_SETUP_TIME_EXCEPTION", this.payee.create());
    if (!intent) return null;
    if (this.isDone) {
      this.payee.cancel(intent).catch(ignore); // nobody waits for it any more
      return null;
    }
    this.payment = intent;
    this.payee.made(intent);
    return intent;
  }

  /** Null when the back office doesn't answer. */
  protected read({ id }: ProcessorPaymentIntent) {
    return request<ProcessorPaymentIntent>(`stripe/payment/${id}`, "GET").catch((failure): null => {
      if (isSignedOut(failure) && !this.isDone) this.payee.failed(SIGNED_OUT);
      return null;
    });
  }

  protected decline(decline: Decline): void {
    noteSignOfLife();
    this.payee.declined(decline);
  }

  protected finish(intent: ProcessorPaymentIntent): void {
    this.end();
    this.payee.paid(intent);
  }

  protected timed<Result>(note: string, work: Promise<Result>): Promise<Result> {
    const start = Date.now();
    return work.finally(() => Date.now() - start > 3000 && this.payee.wasSlow?.(note));
  }
}

// ------------------------------------------------------------------------------------- a reader that the back office drives

interface InternetReader {
  id: string;
  /** It has refused every try, and the last payment has been cancelled. */
  onGiveUp?(intent: ProcessorPaymentIntent): void;
}

export const TRIES = 11;

export class InternetPayment extends ReaderPayment {
  /** The decline that was told last, until the reader waits for the next card. */
  private told: string | null = null;
  /** How often the reader has been asked for another card. What was read before is out of date. */
  private rearmed = 0;
  private isRearming = false;
  /** The reader has been told to ask for the card. */
  private isShown = false;
  /** It has been seen to ask for none since. */
  private isIdle = false;

  constructor(
    payee: Payee,
    private readonly reader: InternetReader,
  ) {
    super(payee);
  }

  protected async ask(): Promise<void> {
    let intent: ProcessorPaymentIntent | null = null;
    for (let attempt = 0; attempt < TRIES; attempt++) {
      if (attempt > 0) await asyncTimeout(PERIOD);
      if (this.isDone) return;
      if (intent && !(await this.drop(intent))) continue;
      if (this.isDone) return;
      await this.timed("TERMINAL_READER_ACTION_TIME_EXCEPTION", this.freeReader());
      intent = await this.create();
      if (!intent || (await this.timed("TERMINAL_PROCESS_TIME_EXCEPTION", this.show(intent, attempt)))) return;
    }
    if (this.isDone || !intent) return;
    await this.drop(intent);
    if (this.isDone) return;
    this.cancelAction();
    this.reader.onGiveUp?.(intent);
  }

  /** What the reader is busy with; null when it is idle, undefined when nobody can tell. */
  private readAction = () =>
    request<WifiReader>(`terminal/reader/${this.reader.id}`).then((reader) => reader?.action, ignore);

  private cancelAction = () => succeeds(request(`terminal/reader/${this.reader.id}/cancel`, "POST", {}));

  /** Ends what the reader still does, such as an earlier payment. The cart may stay on it. False when that failed. */
  protected async freeReader(): Promise<boolean> {
    const action = await this.readAction();
    return !action || action.type === "set_reader_display" || this.isDone || this.cancelAction();
  }

  /** Has the reader ask for a card. False: it may do so all the same, when only the reply was lost. */
  protected async show({ id: PAYMENT_ID }: ProcessorPaymentIntent, ATTEMPTS: number): Promise<boolean> {
    const READER_ID = this.reader.id;
    const isShown = await succeeds(this.process(PAYMENT_ID), (ERROR) =>
      logBreadcrumb("POS_TERMINAL_PROCESS_FAILURE", { ERROR, ATTEMPTS, READER_ID, PAYMENT_ID }),
    );
    if (isShown && !this.isDone) this.payee.asks();
    this.isShown = isShown;
    return isShown;
  }

  private process(PAYMENT_ID: string): Promise<unknown> {
    const { skipsTip: SKIP_TIPPING } = this.payee;
    return request("terminal/process", "POST", { READER_ID: this.reader.id, PAYMENT_ID, SKIP_TIPPING });
  }

  /**
   * Gives up a payment that the reader may have asked a card for. Says whether it is dead; a card that has paid with it
   * already ends the wait instead.
   */
  private async drop(intent: ProcessorPaymentIntent): Promise<boolean> {
    // Once its cancellation has been asked for, that will go through some day: it must not pay any more.
    const now = this.payment && (await this.read(intent));
    if (this.isDone) return false;
    if (now?.status === "requires_capture") {
      this.finish(now);
      return false;
    }
    this.payment = null;
    return this.payee.cancel(intent).then(() => true, isRefusal);
  }

  protected override beginLook() {
    const { rearmed, isIdle } = this;
    const isCurrent = () => !this.isDone && rearmed === this.rearmed;
    return async (intent: ProcessorPaymentIntent) => {
      if (!isCurrent()) return;
      if (intent.status === "payment_failed") {
        const { charge = "", message = "" } = intent.last_payment_error ?? {};
        if (this.told !== charge) this.decline({ message });
        this.told = charge;
        return this.askAgain(intent);
      }
      // The payment may not know yet that the reader has refused a card.
      const action = await this.readAction();
      if (!isCurrent()) return;
      this.isIdle = this.isShown && action === null;
      // What had freed it at the end of the last sale has arrived only now, or somebody else has stopped it. A card that has
      // just paid leaves it idle, too: then the payment, which was read since, would have told.
      if (isIdle && this.isIdle) return this.askAgain(intent);
      const { failure_code: code, failure_message: message } = action ?? {};
      if (!code) {
        this.told = null;
        return;
      }
      if (this.told === null) this.decline({ message: message ?? "", code });
      this.told ??= code;
      return this.askAgain(intent);
    };
  }

  /** Once after each decline; when that fails, the next look tries again. */
  private async askAgain({ id: PAYMENT_ID }: ProcessorPaymentIntent): Promise<void> {
    if (this.isRearming) return;
    this.isRearming = true;
    try {
      await this.process(PAYMENT_ID);
      this.rearmed++;
      this.told = null;
      this.isIdle = false;
    } catch {
    } finally {
      this.isRearming = false;
    }
  }
}

/** A single try, for a payee with a rule of its own for the next one. It is told that this one has `failed`. */
export class InternetAttempt extends InternetPayment {
  protected override async ask(): Promise<void> {
    const intent = await this.create();
    if (!intent) return;
    const isShown = (await this.freeReader()) && !this.isDone && (await this.show(intent, 0));
    if (!isShown && !this.isDone) this.payee.failed("The card reader is not ready.");
  }
}

// ------------------------------------------------------------------------------------------ a reader that the tablet drives

export class BluetoothPayment extends ReaderPayment {
  private isCollecting = false;
  private stopListening = () => {};

  constructor(
    payee: Payee,
    private readonly sdk: ReaderSdk,
    /** Gets a key of `READER_DISPLAY_MESSAGES`: the reader has no screen of its own. */
    private readonly onMessage: (key: string) => void,
  ) {
    super(payee);
  }

  override end(): void {
    super.end();
    this.stopListening();
    // It would go on waiting for a card, and refuse the next payment.
    if (this.isCollecting) this.sdk.cancelCollectPaymentMethod().catch(ignore);
    this.isCollecting = false;
  }

  protected async ask(): Promise<void> {
    this.stopListening = this.sdk.addListener("didRequestReaderDisplayMessage", (key) => {
      noteSignOfLife();
      this.onMessage(key);
    });
    const intent = await this.create();
    while (intent && !this.isDone) {
      const error = await this.collect(intent).catch((failure): ReaderError => ({ message: failure?.message }));
      if (this.isDone) return;
      if (!error?.isDecline) {
        if (error)
          this.payee.failed([error.message, error.code && `Error Code: ${error.code}`].filter(Boolean).join(" "));
        return this.look(); // the back office has the last word, also after an error
      }
      this.decline({ message: error.message ?? "", code: error.code ?? "card_declined" });
      this.onMessage("insertOrSwipeCard");
    }
  }

  /** One card, from being asked for to the bank's answer. */
  private async collect({ client_secret = "" }: ProcessorPaymentIntent): Promise<ReaderError | undefined> {
    const retrieved = await this.sdk.retrievePaymentIntent(client_secret);
    if (!retrieved.paymentIntent || this.isDone) return retrieved.error;
    this.isCollecting = true;
    this.payee.asks();
    const skipsTip = Boolean(this.payee.skipsTip);
    const collected = await this.sdk.collectPaymentMethod(retrieved.paymentIntent, skipsTip).finally(() => {
      this.isCollecting = false;
    });
    if (!collected.paymentIntent || this.isDone) return collected.error;
    return (await this.sdk.confirmPaymentIntent(collected.paymentIntent)).error;
  }
}

// --------------------------------------------------------------------------------- a reader on the customer's own device

export class FrontPayment extends ReaderPayment {
  private told: string | undefined | null = null;

  constructor(
    payee: Payee,
    /** Gives that device the payment. Null: it makes one by itself, for `follow`. */
    private readonly handOver: ((intent: ProcessorPaymentIntent) => void) | null,
  ) {
    super(payee);
  }

  protected async ask(): Promise<void> {
    if (!this.handOver) return this.payee.asks();
    const intent = await this.create();
    if (!intent) return;
    await asyncTimeout(100);
    if (this.isDone) return;
    this.payee.asks();
    this.handOver(intent);
  }

  protected override beginLook() {
    return ({ status, last_payment_error: error }: ProcessorPaymentIntent) => {
      if (status !== "requires_payment_method" || !error || this.told === error.charge) return;
      const { message = "", code, decline_code, charge } = error;
      this.told = charge;
      this.decline({ message, code: [code, decline_code].filter(Boolean).join(" - "), charge });
    };
  }
}
