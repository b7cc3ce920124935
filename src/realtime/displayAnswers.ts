import { logBreadcrumb, logConsole } from "@/backoffice/log";
import type { ProcessorPaymentIntent } from "@/records/checkout";
import { locationSetting } from "@/records/settings";
import { type Claim, isClaim, takeClaim, takePhone, takeTip } from "@/store/actions/checkout/customerAnswers";
import { takeFreeItem, takeReward } from "@/store/actions/checkout/rewards";
import { closeTipQuestion, isAtCheckout, repeatDisplay } from "@/store/actions/devices/display";
import type { Thunk } from "@/store/reducer";
import { updateCheckout, updateCheckoutCard, updateCheckoutPaymentCheck } from "@/store/slices/checkout";
import { updateDisplayShowRewardsModal } from "@/store/slices/display";
import { updateGiftCardBarcode } from "@/store/slices/hardware";
import { randomString } from "@/values/ids";
import { toCents } from "./toCents";

/**
 * Applies what the customer has chosen on this register's display. An answer may come late, twice or garbled: each
 * counts only where the sale has a place for it.
 */
export const takeAnswer =
  ({ KEY, VALUE }: { KEY: string; VALUE?: unknown }): Thunk<Promise<void>> =>
  async (dispatch) => {
    if (!Object.hasOwn(answers, KEY)) return;
    try {
      await dispatch(answers[KEY]!(VALUE as never));
    } catch (failure) {
      logConsole(`The display's "${KEY}" failed`, failure);
    }
  };

const answers: Record<string, (value: never) => Thunk<unknown>> = {
  ping: repeatDisplay,

  tip: (amount: unknown) => (dispatch) => {
    logBreadcrumb("FFD_TIP", { amount });
    return dispatch(dispatch(closeTipQuestion()) ? takeTip(toCents(amount)) : repeatDisplay());
  },

  signed: () => (dispatch, getState) => {
    if (getState().checkout.step === "SIGNATURE") dispatch(updateCheckout({ signed: true, step: "TIP" }));
  },

  patron: (phone: unknown) => (dispatch) =>
    (phone === null || (typeof phone === "string" && phone !== "")) && dispatch(takePhone(phone)),

  claimed_points: (claim: Claim) => (dispatch) => isClaim(claim) && dispatch(takeClaim(claim)),

  // Of a reward, only which one it is comes from the display: what it costs and gives is the register's to say.
  advanced_loyalty:
    ({ id, rule }: { id?: number; rule?: string }) =>
    (dispatch, getState) => {
      const { redeemRules, settings } = getState().shop;
      const wanted = rule ? JSON.parse(rule).ID : id;
      const chosen = redeemRules.find(({ ID }) => ID === wanted);
      const hasRules = locationSetting(settings, "ADVANCED_LOYALTY_ENABLED") === "1";
      return chosen && hasRules && isAtCheckout() && dispatch(takeReward(chosen));
    },

  simple_loyalty:
    ({ product }: { product?: unknown }) =>
    (dispatch) =>
      product && isAtCheckout() && dispatch(takeFreeItem()),

  /** The card step then asks the back office what has become of it. */
  payment: (intent: ProcessorPaymentIntent) => (dispatch, getState) => {
    if (getState().checkout.step !== "CARD" || typeof intent.id !== "string") return;
    dispatch(updateCheckoutCard(intent));
    dispatch(updateCheckoutPaymentCheck(randomString(24)));
  },

  scan:
    ({ code }: { code: unknown }) =>
    (dispatch) => {
      if (typeof code === "string" || typeof code === "number") dispatch(updateGiftCardBarcode(String(code)));
    },

  rewardsModal:
    ({ showRewardsModal }: { showRewardsModal: unknown }) =>
    (dispatch) =>
      dispatch(updateDisplayShowRewardsModal(Boolean(showRewardsModal))),
};
