import { Component, type ComponentRef, createRef } from "react";
import { appState } from "@/platform/appState";
import { getStore } from "@/running";
import { ASKS_FOR_TIP } from "@/store/actions/checkout/customerAnswers";
import { inactivityPeriod, isLockable, setPinProtect } from "@/store/pinProtect";
import { onSignOfLife } from "@/store/signsOfLife";
import type { CheckoutStepKey } from "@/store/slices/checkout";
import { updateEmployee } from "@/store/slices/shop";
import PinProtectModal from "./PinProtectModal";

/** A guest is paying: it would take the tip or the card prompt away from them. */
const AT_GUEST: CheckoutStepKey[] = [...ASKS_FOR_TIP, "SIGNATURE", "CARD", "PROCESSING"];
/** By then they have left, and whoever comes would find the register open. */
const LONGEST_PAYMENT_MS = 600_000;

/** Locks the register behind the employee PIN: at the start, on every connection, and after a while without a sign of life. */
export class PinLock extends Component {
  private readonly modal = createRef<ComponentRef<typeof PinProtectModal>>();
  private timer?: ReturnType<typeof setTimeout>;
  private lockTime = 0;
  private lastSign = 0;
  private stops: (() => void)[] = [];

  override componentDidMount() {
    mounted = this;
    this.stops = [
      setPinProtect(this.showPinModal),
      onSignOfLife(this.waitAgain),
      appState.onChange((state) => state === "active" && this.lockIfLate()),
    ];
    this.waitForInactivity();
    getStore()!.dispatch(updateEmployee(null)); // whoever comes to the register signs in anew
    this.showPinModal();
  }

  override componentWillUnmount() {
    clearTimeout(this.timer);
    for (const stop of this.stops) stop();
  }

  /** Locks when nobody is signed in. */
  showPinModal = () => {
    setTimeout(() => {
      if (isLockable() && !getStore()!.getState().shop.employee) this.open();
    }, 100);
  };

  private readonly waitForInactivity = () => {
    this.lastSign = Date.now();
    this.setTimer();
  };

  private setTimer() {
    clearTimeout(this.timer);
    const period = inactivityPeriod() + 250;
    this.lockTime = Date.now() + period;
    this.timer = setTimeout(this.lock, period);
  }

  /** The timer stands still while the tablet sleeps. */
  private lockIfLate() {
    if (Date.now() >= this.lockTime) this.lock();
  }

  private readonly waitAgain = () => {
    this.lockIfLate();
    this.waitForInactivity();
  };

  private readonly lock = () => {
    if (!isLockable()) return;
    const isAtGuest = AT_GUEST.includes(getStore()!.getState().checkout.step);
    if (isAtGuest && Date.now() < this.lastSign + LONGEST_PAYMENT_MS) return this.setTimer();
    getStore()!.dispatch(updateEmployee(null));
    this.open();
  };

  /** A lock that is open stays as it is, with the digits typed so far. */
  readonly open = () => {
    if (this.modal.current?.isOpen() === false) this.modal.current.open();
  };

  override render() {
    return <PinProtectModal ref={this.modal} isLock onClose={this.waitForInactivity} />;
  }
}

let mounted: PinLock | undefined;

/** Lets another employee take over, or the cashier lock the register. There is only this one lock. */
export const openPinLock = () => mounted?.open();
