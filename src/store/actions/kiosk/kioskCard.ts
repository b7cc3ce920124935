import { logConsole } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { isRefusal } from "@/backoffice/transport";
import type { ReaderSdk } from "@/platform/contracts";
import { getTicketTax } from "@/pricing/totals";
import type { ProcessorPaymentIntent } from "@/records/checkout";
import { deviceSetting } from "@/records/settings";
import { perStore } from "@/store/perStore";
import type { Dispatch, RootState, Thunk } from "@/store/reducer";
import { updateKiosk, updateKioskPayment } from "@/store/slices/kiosk";
import { asyncTimeout } from "@/values/wait";
import { cancelIntent } from "../checkout/cards/cancelCard";
import {
  BluetoothPayment,
  type Decline,
  InternetAttempt,
  type Payee,
  PERIOD,
  type ReaderPayment,
  TRIES,
} from "../checkout/cards/readerPayments";
import { rememberCard } from "../checkout/journal/journal";
import { cancelWifiReaderAction } from "../devices/readers";
import { fetchKioskCardTotal, withPayment } from "./kiosk";

/** What the customer in front of the reader is shown. */
interface CardWatcher {
  /** Drives a Bluetooth reader, and gets the keys of what that has to say. */
  sdk: ReaderSdk;
  onMessage(key: string): void;
  onDeclined(message: string): void;
  /** Whether the back office answers, whenever that changes. Without it no card is asked for, and the order waits. */
  onLine(isThere: boolean): void;
  /** One of these two comes, once, unless the visit is ended first. Paid is also an order that costs nothing. */
  onPaid(): void;
  onGiveUp(): void;
}

const visits = perStore(() => ({ current: null as KioskCardVisit | null }));

/** Has a card authorised for the kiosk's order. It goes on until its `end()`, or until the next one begins. */
export const takeKioskCard =
  (watcher: CardWatcher): Thunk<KioskCardVisit> =>
  (dispatch, getState) => {
    visits(getState).current?.end();
    const visit = new KioskCardVisit(dispatch, getState, watcher);
    visits(getState).current = visit;
    visit.start();
    return visit;
  };

const POLL_MS = 1000;
/** After so long without an answer the customer is told. */
const PATIENCE_MS = 3000;

/**
 * One visit to the card screen. An order has one payment at a time, and that outlives the visit: a card may have paid it
 * just as the customer went back. So it is always read before another is made.
 */
class KioskCardVisit implements Payee {
  private reader: ReaderPayment | null = null;
  private isOver = false;
  private hasLine = true;
  private endTry = () => {};

  constructor(
    private readonly dispatch: Dispatch,
    private readonly getState: () => RootState,
    private readonly watcher: CardWatcher,
  ) {}

  async start(): Promise<void> {
    for (let failures = 0; failures < TRIES; ) {
      if ((await this.clearTheWay()) && !this.isOver) await this.loadCard();
      if (this.isOver) return;
      if (this.hasLine) failures++;
      if (failures < TRIES) await asyncTimeout(PERIOD);
    }
    await this.clearTheWay();
    if (this.isOver) return;
    this.leave();
    this.watcher.onGiveUp();
  }

  /** What is still under way comes to nothing. */
  end(): void {
    this.isOver = true;
    this.reader?.end();
    this.endTry();
  }

  /** The same, and the reader asks for no card any more. */
  leave(): void {
    this.end();
    this.dispatch(cancelWifiReaderAction()).catch((failure) => logConsole("We can't go back", failure));
  }

  private get total() {
    return this.dispatch(fetchKioskCardTotal());
  }

  private async watchLine<Reply>(answer: Promise<Reply>): Promise<Reply> {
    const note = (isThere: boolean) => {
      if (this.hasLine !== isThere && !this.isOver) this.watcher.onLine(isThere);
      this.hasLine = isThere;
    };
    const timer = setTimeout(note, PATIENCE_MS, false);
    answer.then(
      () => note(true),
      (failure) => note(isRefusal(failure)),
    );
    return answer.finally(() => clearTimeout(timer));
  }

  /** Goes on with the order's earlier payment where a card has paid this total, or cancels it. Says whether it is gone. */
  private async clearTheWay(): Promise<boolean> {
    this.reader?.end();
    const { kiosk, offline } = this.getState();
    const earlier = kiosk.payment;
    if (!earlier || this.isOver) return !earlier;
    // Once its cancellation has been asked for, that will go through some day: it must not pay any more.
    if (!offline.paymentIntents.some(({ id }) => id === earlier.id)) {
      const intent = await this.watchLine(request<ProcessorPaymentIntent | null>(`stripe/payment/${earlier.id}`)).catch(
        () => null,
      );
      if (!intent?.status || this.isOver) return false;
      if (intent.status === "requires_capture" && earlier.amount === this.total) {
        this.paid(intent);
        return false;
      }
    }
    const isGone = await this.watchLine(this.cancel(earlier)).then(() => true, isRefusal);
    if (isGone && this.getState().kiosk.payment === earlier) this.dispatch(updateKioskPayment(null));
    return isGone;
  }

  /** One try. Resolves when it has failed, or the visit is over. */
  private async loadCard(): Promise<void> {
    if (this.total === 0) return this.goOn();
    const { sdk, onMessage } = this.watcher;
    const id = deviceSetting(this.getState().kiosk.deviceSettings, "WIFI_READER");
    await new Promise<void>((resolve) => {
      this.endTry = resolve;
      this.reader = id ? new InternetAttempt(this, { id }) : new BluetoothPayment(this, sdk, onMessage);
      this.reader.start(POLL_MS);
    });
  }

  async create(): Promise<ProcessorPaymentIntent | null> {
    const { cart: CART, unique } = this.getState().kiosk;
    const body = { CART, SPLIT: null, TAX: getTicketTax(CART), TOTAL: this.total };
    try {
      const reply = await this.watchLine(request<ProcessorPaymentIntent>("terminal/checkout/wifi/v2", "POST", body));
      if (!reply.id) throw new TypeError("The reply names no payment");
      const intent = { ...reply, amount: body.TOTAL };
      if (!this.isOver) await this.dispatch(rememberCard(intent, unique ?? intent.id));
      return intent;
    } catch (failure) {
      this.failed(failure);
      return null;
    }
  }

  made(intent: ProcessorPaymentIntent): void {
    this.dispatch(updateKioskPayment(intent));
  }

  asks(): void {
    this.watcher.onMessage("insertOrSwipeCard");
  }

  readonly cancel = (intent: ProcessorPaymentIntent) => this.dispatch(cancelIntent(intent));

  declined({ message }: Decline): void {
    this.watcher.onDeclined(message);
  }

  failed(why: unknown): void {
    logConsole("The kiosk could not ask for a card", why);
    this.endTry();
  }

  paid(intent: ProcessorPaymentIntent): void {
    this.dispatch(updateKiosk(withPayment(this.getState().kiosk, intent)));
    this.goOn();
  }

  private goOn(): void {
    this.end();
    this.watcher.onPaid();
  }
}

export type { KioskCardVisit };
