import { LOG_SEVERITY, logBreadcrumb, logException } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { isRefusal, isSignedOut, SIGNED_OUT } from "@/backoffice/transport";
import { systemAlert } from "@/platform/alert";
import type { ProcessorPaymentIntent } from "@/records/checkout";
import { deviceSetting, locationSetting } from "@/records/settings";
import { SOUND_TYPE } from "@/records/sounds";
import type { Dispatch, RootState, Thunk } from "@/store/reducer";
import {
  startPreTippingFlow,
  updateCheckoutSigned,
  updateCheckoutSource,
  updateCheckoutStep,
  updateCheckoutStepParams,
  updateCheckoutStripePaymentIntent,
  updateSourceOverrideExtend,
} from "@/store/slices/checkout";
import { ignore } from "@/values/ignore";
import { sanitizeCardName } from "@/values/text";
import { addCheckoutProcessingFee, removeCheckoutProcessingFee } from "../cart/fees";
import { fetchSourceAmount } from "../cart/totals";
import { sendDisplay } from "../devices/display";
import { playSound } from "../devices/playSound";
import { cancelWifiReaderAction, getWifiReaderAction } from "../devices/readers";
import { cancelIntent, undoTender } from "./cancelCard";
import { rememberCard } from "./heldCards";
import { processSource, processTip } from "./payment";
import { fetchTicketType, patchTicket } from "./prepareTicket";

/** What has to be said and asked at the counter meanwhile. */
export interface CardQuestions {
  /** Resolves when the message is gone. */
  tell(title: string, message: string): Promise<unknown>;
  /** The ticket's name, made from the one on the card; null for none. */
  askName(name: string): Promise<string | null>;
}

/** Charges the tender being taken to a card that is held to the internet reader. It goes on until its `end()`. */
export const takeCard =
  (questions: CardQuestions): Thunk<CardVisit> =>
  (dispatch, getState) => {
    const visit = new CardVisit(dispatch, getState, questions);
    visit.start();
    return visit;
  };

/** How often the payment is read back, and how long a reader that refused gets until the next try. */
const PERIOD = 2500;
const TRIES = 11;

/**
 * One visit to the card step. A card pays once at most: only `payment` can complete the sale, and no other one is made
 * before the back office has cancelled it.
 */
class CardVisit {
  /** The `id` of the payment that counts. */
  private payment: string | null = null;
  private isOver = false;
  private isAuthorised = false;
  private polling: ReturnType<typeof setInterval> | undefined;
  private retry: ReturnType<typeof setTimeout> | undefined;

  /** The decline that was told last, until the reader waits for the next card. */
  private told: string | null = null;
  private hasRung = false;
  /** How often the reader has been asked for another card. What was read before is out of date. */
  private rearmed = 0;
  private isRearming = false;

  constructor(
    private readonly dispatch: Dispatch,
    private readonly getState: () => RootState,
    private readonly questions: CardQuestions,
  ) {}

  start(): void {
    const { dispatch } = this;
    const { checkout, shop } = this.getState();
    if (locationSetting(shop.settings, "TIP_MODE") === "BEFORE" && !checkout.isTipped) {
      dispatch(startPreTippingFlow("CARD"));
      return;
    }
    if (checkout.source.FEE_ID !== null) dispatch(removeCheckoutProcessingFee()); // the step was shown twice
    if (shop.settings.PASS_PROCESSING_FEES_POS === "1") dispatch(addCheckoutProcessingFee());
    dispatch(updateCheckoutStepParams({}));
    dispatch(updateCheckoutSigned(false));
    if (this.reader) {
      this.polling = setInterval(this.look, PERIOD);
      this.ask();
    }
    dispatch(sendDisplay("card"));
  }

  /** The step is left. What is still under way comes to nothing. */
  end(): void {
    this.isOver = true;
    clearInterval(this.polling);
    clearTimeout(this.retry);
  }

  private get reader(): string {
    return deviceSetting(this.getState().shop.deviceSettings, "WIFI_READER");
  }

  private get isDone(): boolean {
    return this.isOver || this.isAuthorised;
  }

  // --------------------------------------------------------------------------------------- asking for a card on the reader

  private async ask(): Promise<void> {
    let intent: ProcessorPaymentIntent | null = null;
    for (let attempt = 0; attempt < TRIES; attempt++) {
      if (attempt > 0) await this.pause();
      if (this.isDone) return;
      if (intent && !(await this.drop(intent))) continue;
      if (this.isDone) return;
      await this.freeReader();
      intent = await this.createIntent();
      if (!intent || (await this.show(intent, attempt))) return;
    }
    if (this.isDone || !intent) return;
    await this.drop(intent);
    if (this.isDone) return;

    const { dispatch } = this;
    const { checkout: CHECKOUT, cart: CART } = this.getState();
    dispatch(cancelWifiReaderAction()).catch(ignore);
    dispatch(undoTender());
    dispatch(updateCheckoutStep("PAYMENT"));
    systemAlert("Payment Error", "Please retry the payment");
    const failure = new Error("The reader refused the payment");
    logException("POS_PAYMENT_ERROR", failure, LOG_SEVERITY.error, { PAYMENT_INTENT: intent, CHECKOUT, CART });
  }

  /** Never ends once the step is left. */
  private pause = () =>
    new Promise<void>((resolve) => {
      this.retry = setTimeout(resolve, PERIOD);
    });

  /** Ends what the reader still does, such as an earlier payment. The cart may stay on it. */
  private async freeReader(): Promise<void> {
    const noteTime = this.startClock("TERMINAL_READER_ACTION_TIME_EXCEPTION");
    const action = await this.dispatch(getWifiReaderAction());
    if (action && action.type !== "set_reader_display" && !this.isDone) {
      await this.dispatch(cancelWifiReaderAction()).catch(ignore);
    }
    noteTime();
  }

  private async createIntent(): Promise<ProcessorPaymentIntent | null> {
    if (this.isDone) return null;
    const { dispatch } = this;
    const { ticket, cart, checkout } = this.getState();
    const type = dispatch(fetchTicketType())?.TYPE;
    const body = {
      TAX: ticket.taxEnabled,
      CART: cart.items,
      SPLIT: null,
      TOTAL: dispatch(fetchSourceAmount()),
      ...((type === "TABLE" || type === "EXTENDED") && { EXTENDED: true }),
    };
    const noteTime = this.startClock("PAYMENT_INTENT_SETUP_TIME_EXCEPTION");
    let intent: ProcessorPaymentIntent;
    try {
      intent = await request<ProcessorPaymentIntent>("terminal/checkout/wifi/v2", "POST", body);
    } catch (failure) {
      const extra = { CHECKOUT: checkout, CART: cart, TICKET: ticket };
      logException("POS_TERMINAL_WIFI_CHECKOUT_FAILURE", failure, LOG_SEVERITY.fatal, extra);
      if (!this.isOver) this.tellError(explain(failure));
      return null;
    }
    if (!this.isOver) await dispatch(rememberCard(intent));
    if (this.isOver) {
      dispatch(cancelIntent(intent)).catch(ignore); // nobody waits for it any more
      return null;
    }
    this.payment = intent.id;
    dispatch(updateCheckoutSource({ ...this.getState().checkout.source, INTENT: intent, CONTENT: intent.id }));
    dispatch(updateCheckoutStripePaymentIntent(intent));
    noteTime();
    return intent;
  }

  /** Has the reader ask for a card. False: it may do so all the same, when only the reply was lost. */
  private async show({ id: PAYMENT_ID }: ProcessorPaymentIntent, attempt: number): Promise<boolean> {
    const { reader: READER_ID } = this;
    const isTipped = this.getState().ticket.items.some(
      ({ TYPE, NAME }) => TYPE === "TIP" && NAME === "Pre-Authorized Tip",
    );
    const SKIP_TIPPING = isTipped || this.dispatch(fetchTicketType())?.TYPE === "EXTENDED";
    const noteTime = this.startClock("TERMINAL_PROCESS_TIME_EXCEPTION");
    try {
      await request("terminal/process", "POST", { READER_ID, PAYMENT_ID, SKIP_TIPPING });
      return true;
    } catch (ERROR) {
      logBreadcrumb("POS_TERMINAL_PROCESS_FAILURE", { ERROR, ATTEMPTS: attempt, READER_ID, PAYMENT_ID });
      return false;
    } finally {
      noteTime();
    }
  }

  /**
   * Gives up a payment that the reader may have asked a card for. Says whether it is dead; a card that has paid with it
   * already completes the tender instead.
   */
  private async drop(intent: ProcessorPaymentIntent): Promise<boolean> {
    const now = await this.read(intent.id);
    if (this.isDone) return false;
    if (now?.status === "requires_capture") {
      await this.judge(now);
      return false;
    }
    this.payment = null;
    return this.dispatch(cancelIntent(intent)).then(() => true, isRefusal);
  }

  /** Leaves a note when the work until the returned call was slow. */
  private startClock(note: string): () => void {
    const start = Date.now();
    return () => {
      if (Date.now() - start <= 3000) return;
      const { ticket, shop, checkout } = this.getState();
      logBreadcrumb(note, { TICKET: ticket, SHOP: shop, PAYMENT_INTENT: checkout.stripePaymentIntent });
    };
  }

  // ------------------------------------------------------------------------------------------------- what became of it

  /** Reads the payment back. Reads may overlap: one that never ends must not hold up the next. */
  readonly look = async (): Promise<void> => {
    const { stripePaymentIntent } = this.getState().checkout;
    if (!stripePaymentIntent || this.isDone) return;
    const { rearmed } = this;
    const intent = await this.read(stripePaymentIntent.id);
    if (!intent || this.isDone || intent.id !== this.payment) return;
    if (intent.status === "requires_capture" || rearmed === this.rearmed) await this.judge(intent);
  };

  /** Null when the back office doesn't answer. */
  private read = (id: string) =>
    request<ProcessorPaymentIntent>(`stripe/payment/${id}`, "GET").catch((failure): null => {
      if (isSignedOut(failure) && !this.isDone) this.tellError(SIGNED_OUT);
      return null;
    });

  private tellError(errorMessage: string) {
    this.dispatch(updateCheckoutStepParams({ errorTitle: "Error", errorMessage }));
  }

  private async judge(intent: ProcessorPaymentIntent): Promise<void> {
    try {
      if (intent.status === "requires_capture") await this.complete(intent);
      else if (intent.status === "payment_failed") await this.tellDecline(intent);
      else await this.checkReader(intent);
    } catch (failure) {
      const { ticket: TICKET, checkout: CHECKOUT } = this.getState();
      logException("POS_VALIDATE_PAYMENT_FAILURE", failure, LOG_SEVERITY.fatal, { TICKET, CHECKOUT });
      this.tellError(
        "There was an error validating the payment. We have been notified of the issue and are investigating.",
      );
    }
  }

  private async tellDecline(intent: ProcessorPaymentIntent): Promise<void> {
    const { charge = "", message = "" } = intent.last_payment_error ?? {};
    if (this.told !== charge) this.questions.tell("Payment Declined", message);
    this.told = charge;
    await this.askAgain(intent);
  }

  /** The payment may not know yet that the reader has refused a card. */
  private async checkReader(intent: ProcessorPaymentIntent): Promise<void> {
    const { dispatch, rearmed } = this;
    const action = await dispatch(getWifiReaderAction());
    if (this.isDone || rearmed !== this.rearmed) return;
    if (!action?.failure_code) {
      this.told = null;
      return;
    }
    const { failure_code, failure_message } = action;
    if (this.told === null) {
      this.told = failure_code;
      if (!this.hasRung) dispatch(playSound(SOUND_TYPE.ORDER_PENDING));
      this.hasRung = true;
      const errorMessage = `Please try a new card. ${failure_message ?? ""} Error Code: ${failure_code}`;
      dispatch(updateCheckoutStepParams({ errorTitle: "Card Declined", errorMessage }));
      dispatch(sendDisplay("card"));
    }
    await this.askAgain(intent);
  }

  /** Once after each decline; when that fails, the next look tries again. */
  private async askAgain({ id: PAYMENT_ID }: ProcessorPaymentIntent): Promise<void> {
    if (this.isRearming) return;
    this.isRearming = true;
    try {
      await request("terminal/process", "POST", { READER_ID: this.reader, PAYMENT_ID });
      this.rearmed++;
      this.told = null;
    } catch {
    } finally {
      this.isRearming = false;
    }
  }

  /** A card has paid. */
  private async complete(intent: ProcessorPaymentIntent): Promise<void> {
    if (this.isAuthorised) return;
    this.isAuthorised = true;
    clearInterval(this.polling);
    const { dispatch, getState } = this;
    if (getState().checkout.step !== "CARD") return;
    const readerTip = intent.amount_details?.tip?.amount ?? null;
    if (intent.amount !== undefined && intent.amount - (readerTip ?? 0) !== dispatch(fetchSourceAmount())) {
      return this.refuseAmount();
    }
    if (readerTip) {
      dispatch(updateSourceOverrideExtend(true));
      await dispatch(processTip(readerTip));
    }
    dispatch(updateCheckoutStripePaymentIntent(intent));
    await this.nameTicket(intent);
    if (this.isOver) return;

    const { shop, checkout } = getState();
    const card = intent.latest_charge?.payment_method_details?.card_present;
    const isIncremental =
      shop.deviceSettings.BETA_INCREMENTAL_CHARGES === "1" && card?.incremental_authorization_supported;
    if (readerTip !== null) {
      if (shop.settings.TABLE_SERVICE_EXTENDED_CAPTURE === "0") dispatch(updateSourceOverrideExtend(true));
    } else if (isIncremental || card?.overcapture_supported) {
      dispatch(updateCheckoutStep("TIP"));
      return;
    } else if (locationSetting(shop.settings, "TIP_MODE") !== "BEFORE" || !checkout.isTipped) {
      await this.questions.tell("Card Tipping Unsupported", "This card does not support tipping.");
      if (this.isOver) return;
    }
    dispatch(processSource());
  }

  /** The sale has changed while the reader waited: the customer has agreed to another amount. */
  private refuseAmount(): void {
    this.dispatch(undoTender());
    this.dispatch(updateCheckoutStep("PAYMENT"));
    const text = "The total changed while the reader was waiting, so that card payment was cancelled.";
    systemAlert("Total Has Changed", `${text} Please take the payment again.`);
  }

  /** A ticket without a name can have the one on the card. */
  private async nameTicket(intent: ProcessorPaymentIntent): Promise<void> {
    const { shop, ticket } = this.getState();
    const holder = intent.charges?.data[0]?.payment_method_details?.card_present?.cardholder_name;
    if (shop.deviceSettings.PULL_CARD_HOLDER !== "1" || !holder || ticket.name) return;
    const NAME = await this.questions.askName(sanitizeCardName(holder));
    if (NAME !== null && !this.isOver) this.dispatch(patchTicket({ NAME }));
  }
}

export type { CardVisit };

/** Why no payment could be made. */
function explain(failure: unknown): string {
  if (isSignedOut(failure)) return SIGNED_OUT;
  const { error } = (failure ?? {}) as { error?: { code?: string; raw?: { message?: string } } };
  if (!error?.code) return "Invalid payment method. Error Code: terminal_checkout_wifi";
  return `${error.raw?.message ?? ""} Error Code: ${error.code}`;
}
