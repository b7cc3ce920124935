import type { SaleDetails } from "@/records/checkout";
import { NEWS_MS } from "@/store/newsTime";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";

type Said = Partial<Record<keyof SaleDetails, unknown>>;

const memory = perStore(() => ({ sale: 0, unsaid: {} as SaleDetails, shown: {} as SaleDetails }));

const fetchOwn = (): Thunk<ReturnType<typeof memory>> => (_, getState) => {
  const own = memory(getState);
  const { sale } = getState().register;
  if (own.sale !== sale) Object.assign(own, { sale, unsaid: {}, shown: {} });
  return own;
};

/** What was said of this sale that its ticket at the back office may lack. */
export const fetchUnsaid = (): Thunk<SaleDetails> => (dispatch) => dispatch(fetchOwn()).unsaid;

/** The same with what has just got there: the ticket shows with it, though news that were on their way may lack it. */
export const fetchShownDetails = (): Thunk<SaleDetails> => (dispatch) => dispatch(fetchOwn()).shown;

const leaveOut = (details: SaleDetails, said: Said): SaleDetails =>
  Object.fromEntries(Object.entries(details).filter(([key, value]) => said[key as keyof SaleDetails] !== value));

/** Its ticket has these. Another sale may have begun meanwhile, or something else have been said of this one. */
export const noteSaid =
  (sale: number, said: Said): Thunk =>
  (dispatch, getState) => {
    if (getState().register.sale !== sale) return;
    const own = dispatch(fetchOwn());
    own.unsaid = leaveOut(own.unsaid, said);
    setTimeout(() => {
      if (own.sale === sale) own.shown = { ...leaveOut(own.shown, said), ...own.unsaid };
    }, NEWS_MS);
  };

export const keepUnsaid =
  (details: SaleDetails): Thunk =>
  (dispatch) => {
    const own = dispatch(fetchOwn());
    own.unsaid = { ...own.unsaid, ...details };
    own.shown = { ...own.shown, ...details };
  };
