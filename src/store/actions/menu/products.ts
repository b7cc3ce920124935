import { logConsole } from "@/backoffice/log";
import {
  getProduct,
  linkPreset,
  linkTaxRate,
  patchCustomization,
  patchProduct,
  postProduct,
} from "@/backoffice/products";
import { isRefusal } from "@/backoffice/transport";
import { CUSTOMIZATION_TYPES, type Customization, type NewProduct, type Product } from "@/records/menu";
import { hasId } from "@/store/changeList";
import type { RootState, Thunk } from "@/store/reducer";
import { editProduct } from "@/store/slices/menu";
import { storeReply } from "@/store/whileBound";
import { ignore } from "@/values/ignore";
import { isEqual } from "@/values/isEqual";
import { catchUp } from "../session/catchUp";

/** A product has changed elsewhere. A part of one that isn't held can't be sold: that one is read whole. */
export const takeProduct =
  (product: Partial<Product> & Pick<Product, "ID">): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const isEnough = product.CUSTOMIZATIONS || getState().menu.products.some(hasId(product.ID));
    if (isEnough) return dispatch(editProduct(product));
    await dispatch(renewProduct(product.ID)).catch((failure) => logConsole("Couldn't read the product", failure));
  };

export const renewProduct =
  (id: number): Thunk<Promise<void>> =>
  (dispatch) =>
    dispatch(storeReply(getProduct(id), editProduct));

/** What is changed here comes back as an event. After an outage, the line is there before those are. */
export const hearOfProduct =
  (id: number): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!getState().hardware.connected) await dispatch(renewProduct(id)).catch(ignore);
  };

export interface ProductPlan {
  product: NewProduct;
  /** The `ID` of its sizes. */
  preset: number | null;
  taxRates: number[];
}

/** How far the tries to make one product have come. `createProduct` writes into it; the next try gets the same one. */
export interface ProductProgress {
  /** It exists, maybe without its sizes or taxes. */
  id?: number;
  /** It was sent and may exist; these products were there before. */
  unanswered?: { sent: NewProduct; known: Set<number> };
  /** Its sizes or taxes were refused. */
  isRefused?: boolean;
  /** It was entered anew after a lost answer, and the back office changes no such field of a product that exists. */
  isOutdated?: boolean;
}

/** What the back office changes of a product that exists: all of it together. */
const EDITABLE = [
  ...(["NAME", "PRICE", "CATEGORY_ID", "DESCRIPTION", "LOGO", "LOGO_LOW"] as const),
  ...(["ONE_CLICK", "ENABLED", "KIOSK_ENABLED", "THIRD_PARTY_ENABLED"] as const),
];

const editableOf = (product: Partial<Product> | NewProduct) =>
  Object.fromEntries(EDITABLE.map((name) => [name, product[name] ?? null])) as Partial<Product>;

/**
 * Makes a product, request by request, and puts it on the menu. After a failure it goes on where that happened. When sizes
 * or taxes are refused once more, it does without them, and resolves with false: so it does where the product isn't as
 * entered.
 */
export const createProduct =
  ({ product, preset, taxRates }: ProductPlan, progress: ProductProgress): Thunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    progress.id ??= await dispatch(findUnanswered(product, progress));
    // A link whose answer was lost has been made all the same.
    const soFar = progress.id === undefined ? null : await dispatch(readUnfinished(progress.id));
    if (!soFar) progress.id = undefined;
    progress.id ??= await post(getState(), product, progress);
    const { id } = progress;
    const hasSizes = soFar?.CUSTOMIZATIONS?.some(({ TYPE }) => TYPE === CUSTOMIZATION_TYPES.VARIANT);
    let isWhole = !progress.isOutdated;
    const goWithout = (failure: unknown) => {
      if (!isRefusal(failure)) throw failure;
      if (!progress.isRefused) {
        progress.isRefused = true;
        throw failure;
      }
      isWhole = false;
    };
    if (preset !== null && !hasSizes) await linkPreset(id, preset).catch(goWithout);
    for (const rate of taxRates) {
      if (!soFar?.TAX_RATES?.some(hasId(rate))) await linkTaxRate(id, rate).catch(goWithout);
    }
    await dispatch(renewProduct(id));
    return isWhole;
  };

/** Null: somebody has deleted it meanwhile. */
const readUnfinished =
  (id: number): Thunk<Promise<Product | null>> =>
  async (dispatch, getState) => {
    try {
      return await getProduct(id);
    } catch (failure) {
      if (!isRefusal(failure)) throw failure;
      await dispatch(catchUp());
      if (getState().menu.products.some(hasId(id))) throw failure;
      return null;
    }
  };

async function post({ menu }: RootState, product: NewProduct, progress: ProductProgress): Promise<number> {
  const known = new Set(menu.products.map(({ ID }) => ID));
  try {
    return await postProduct(product);
  } catch (failure) {
    if (!isRefusal(failure)) progress.unanswered = { sent: product, known };
    throw failure;
  }
}

/** The product that an earlier try has made without saying so. Under another name, another product is meant. */
const findUnanswered =
  (product: NewProduct, progress: ProductProgress): Thunk<Promise<number | undefined>> =>
  async (dispatch, getState) => {
    const { unanswered } = progress;
    if (unanswered?.sent.NAME !== product.NAME) return undefined;
    await dispatch(catchUp());
    const made = getState().menu.products.find(({ ID, NAME }) => NAME === product.NAME && !unanswered.known.has(ID));
    if (made && !isEqual(unanswered.sent, product)) {
      const [before, after] = [unanswered.sent, product].map(editableOf);
      if (!isEqual(before, after)) await patchProduct(made.ID, after!);
      progress.isOutdated = !isEqual({ ...unanswered.sent, ...after }, { ...product, ...after });
    }
    return made?.ID;
  };

/**
 * Sends what was changed of a product, laid over what it is by now, and the menu follows by the events. A modifier group
 * goes as a whole, too: `changeGroups` gets those of now, and marks what it changes as `MODIFIED`.
 */
export const saveProduct =
  (
    id: number,
    fields: Partial<Product>,
    changeGroups?: (groups: Customization[]) => Customization[],
  ): Thunk<Promise<void>> =>
  async (dispatch) => {
    if (Object.keys(fields).length > 0) await patchProduct(id, { ...editableOf(await getProduct(id)), ...fields });
    if (changeGroups) await saveGroups(id, changeGroups);
    await dispatch(hearOfProduct(id));
  };

async function saveGroups(id: number, changeGroups: (groups: Customization[]) => Customization[]): Promise<void> {
  const read = () => getProduct(id).then(({ CUSTOMIZATIONS }) => CUSTOMIZATIONS ?? []);
  let groups = await read();
  // Whoever saves the same group at the same moment undoes this: it is looked at again, until it stands.
  for (let tries = 3; tries > 0; tries--) {
    const held = groups;
    const isMissing = (group: Customization, at: number) =>
      group.MODIFIED && !isEqual(group, { ...held[at], MODIFIED: group.MODIFIED });
    const missing = changeGroups(held).filter(isMissing);
    if (missing.length === 0) return;
    for (const group of missing) await patchCustomization(group);
    groups = await read().catch(() => []);
  }
}
