import type { Thunk } from "./reducer";
import type { CheckoutStepKey } from "./slices/checkout";

// The register counts its sales (`register.sale`). On a slow line an answer may come when the next customer stands there:
// whoever asks for something on behalf of a sale finds out here whether it is still the same one.

/** What work ends with whose sale is over here: left, given up, or handed to the queue. Nobody has to be told. */
export class SaleLeft extends Error {
  constructor() {
    super("The register has turned to another sale meanwhile");
  }
}

/** Call it before asking. What it gives says whether the register is still at this sale. */
export const watchSale = (): Thunk<() => boolean> => (_, getState) => {
  const { sale } = getState().register;
  return () => getState().register.sale === sale;
};

/** The same for what only checkout's own copy of the ticket can take: on the way back to the cart, that ends, too. */
export const watchCheckout = (): Thunk<() => boolean> => (_, getState) => {
  const { uniqueID } = getState().ticket;
  return () => getState().ticket.uniqueID === uniqueID;
};

/** The answer, good or bad, unless the register has left the sale: then it fails with `SaleLeft`. */
export const whileAtSale =
  <Answer>(asked: Promise<Answer>): Thunk<Promise<Answer>> =>
  (dispatch) => {
    const isHere = dispatch(watchSale());
    return asked.finally(() => {
      if (!isHere()) throw new SaleLeft();
    });
  };

/** Whether the payment is with the back office, or may be: until that is known, nothing of the sale may change. */
export const isSettling = (step: CheckoutStepKey): boolean =>
  ["PROCESSING", "ERROR", "RECEIPT", "OFFLINE_CONFIRM"].includes(step);
