import type { SaleDetails } from "@/records/checkout";
import { perStore } from "@/store/perStore";
import type { Thunk } from "@/store/reducer";

const memory = perStore(() => ({ sale: 0, unsaid: {} as SaleDetails }));

/** What was said of this sale that its ticket at the back office may lack. */
export const fetchUnsaid = (): Thunk<SaleDetails> => (_, getState) => {
  const own = memory(getState);
  const { sale } = getState().register;
  if (own.sale !== sale) Object.assign(own, { sale, unsaid: {} });
  return own.unsaid;
};

/** Its ticket has these. Another sale may have begun meanwhile, or something else have been said of this one. */
export const noteSaid =
  (sale: number, said: Partial<Record<keyof SaleDetails, unknown>>): Thunk =>
  (dispatch, getState) => {
    if (getState().register.sale !== sale) return;
    const left = Object.entries(dispatch(fetchUnsaid())).filter(
      ([key, value]) => said[key as keyof SaleDetails] !== value,
    );
    memory(getState).unsaid = Object.fromEntries(left);
  };

export const keepUnsaid =
  (details: SaleDetails): Thunk =>
  (dispatch, getState) => {
    memory(getState).unsaid = { ...dispatch(fetchUnsaid()), ...details };
  };
