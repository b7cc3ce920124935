// Changing the counts of products. A single count is never stored from here: it comes back as an event.
import { officeTime } from "@/backoffice/officeTime";
import { request } from "@/backoffice/request";
import type { Time } from "@/records/common";
import type { Product } from "@/records/menu";
import { type InventoryButton, type InventoryLogEntry, STOCK_LOG_TYPES } from "@/records/stock";
import { change, hasId } from "@/store/changeList";
import { NEWS_MS } from "@/store/newsTime";
import { perStore } from "@/store/perStore";
import type { RootState, Thunk } from "@/store/reducer";
import { updateProducts } from "@/store/slices/menu";
import { storeReply, whileBound } from "@/store/whileBound";
import { takeTurns } from "@/values/takeTurns";
import { hearOfProduct, renewProduct } from "../menu/products";
import { untilCaughtUp } from "../session/readLocation";

/** What was counted at this time. Sold since, it isn't there any more. */
export const saveCount =
  (id: number, count: number, counted: Time = officeTime()): Thunk<Promise<void>> =>
  (dispatch, getState) =>
    dispatch(sendCount(id, () => leftOf(getState(), id, count, counted)));

function leftOf({ menu, inventory }: RootState, id: number, count: number, counted: Time): number {
  const product = menu.products.find(hasId(id));
  const isSale = ({ INVENTORY_ID, TYPE, DATE_CREATED }: InventoryLogEntry) =>
    INVENTORY_ID === product?.INVENTORY_ID && TYPE === STOCK_LOG_TYPES.SALE && DATE_CREATED > counted;
  const sold = inventory.consumptions.filter(isSale).reduce((sum, { QUANTITY }) => sum - QUANTITY, 0);
  return Math.max(count - sold, 0);
}

/**
 * The back office adds the button's quantity to the count that it has. It is sent the total as well: none below 0, since
 * what was oversold is served first.
 */
export const fastAdd = (id: number, { ID, QUANTITY }: InventoryButton): Thunk<Promise<void>> =>
  sendCount(id, (count) => Math.max(count + QUANTITY, 0), ID);

/** Null: nothing expires. */
export const saveLifetime = (id: number, LIFETIME: number | null) =>
  storeReply(request(`inventory/product/${id}/lifetime`, "POST", { LIFETIME }), () =>
    changeProducts([id], () => ({ LIFETIME })),
  );

export interface Counted {
  ID: number | string;
  /** Null stops counting the product. */
  INVENTORY: number | null;
  /** When it was counted, if it was. */
  counted?: Time;
}

/** Sets many counts at once. They are asked for only once the store holds what other devices have changed. */
export const saveInventories =
  (countsOf: (products: Product[]) => Counted[]): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    await dispatch(untilCaughtUp());
    const PRODUCTS = countsOf(getState().menu.products)
      .sort((a, b) => Number(a.ID) - Number(b.ID))
      .map(({ ID, INVENTORY, counted }) => ({
        ID,
        INVENTORY: INVENTORY !== null && counted ? leftOf(getState(), Number(ID), INVENTORY, counted) : INVENTORY,
      }));
    const before = new Map(getState().menu.products.map((product) => [product.ID, product]));
    await whileBound(getState, request("inventory/toggle", "POST", { PRODUCTS }));
    const saved = new Map(PRODUCTS.map(({ ID, INVENTORY }) => [Number(ID), INVENTORY]));
    dispatch(
      changeProducts([...saved.keys()], (product) => {
        const INVENTORY = saved.get(product.ID);
        // A count that came meanwhile may be that of a later sale.
        const isOvertaken = INVENTORY !== null && !hasSameCount(product, before.get(product.ID));
        return isOvertaken ? {} : { INVENTORY, DATE_INVENTORY_UPDATED: officeTime() };
      }),
    );
  };

const changeProducts =
  (ids: number[], fieldsOf: (product: Product) => Partial<Product>): Thunk =>
  (dispatch, getState) => {
    const meant = new Set(ids);
    const changed = (product: Product) => ({ ...product, ...fieldsOf(product) });
    dispatch(updateProducts(change(getState().menu.products, ({ ID }) => meant.has(ID), changed)));
  };

/** Every count that arrives is stamped, also one that equals the last. */
const hasSameCount = (product: Product, other: Product | undefined) =>
  product.INVENTORY === other?.INVENTORY && product.DATE_INVENTORY_UPDATED === other?.DATE_INVENTORY_UPDATED;

/** The requests for one product's count. */
interface Line {
  inTurn: ReturnType<typeof takeTurns>;
  /** The latest that was accepted. */
  accepted?: {
    total: number;
    time: Time;
    /** The total before it, where that hadn't arrived here yet. */
    echo?: number;
    /** The product then, unless a count had arrived since the request left. */
    held?: Product;
  };
}

const lines = perStore(() => new Map<number, Line>());
/** One request at a time for a product, each from the total before it. */
const sendCount =
  (id: number, toTotal: (count: number) => number, BUTTON?: number): Thunk<Promise<void>> =>
  (dispatch, getState) => {
    const line = lines(getState).get(id) ?? { inTurn: takeTurns() };
    lines(getState).set(id, line);
    const find = () => getState().menu.products.find(hasId(id))!;
    return line.inTurn(async () => {
      // What was sold since a count is known only with all the rest.
      await dispatch(BUTTON === undefined ? untilCaughtUp() : untilCaughtUp(renewProduct(id)));
      const before = find();
      const from = knownCount(before, line);
      const total = toTotal(from);
      await whileBound(getState, request(`inventory/product/${id}`, "PATCH", { QUANTITY: total, BUTTON }));
      await dispatch(hearOfProduct(id));
      const isHeard = !hasSameCount(find(), before);
      if (BUTTON === undefined) dispatch(changeProducts([id], () => ({ DATE_INVENTORY_UPDATED: officeTime() })));
      const echo = from === before.INVENTORY || total === find().INVENTORY ? undefined : from;
      line.accepted = { echo, total, time: Date.now(), held: isHeard ? undefined : find() };
    });
  };

function knownCount(product: Product, { accepted }: Line): number {
  if (!accepted) return product.INVENTORY ?? 0;
  const isEcho = product.INVENTORY === accepted.echo && Math.abs(Date.now() - accepted.time) < NEWS_MS;
  return isEcho || hasSameCount(product, accepted.held) ? accepted.total : (product.INVENTORY ?? 0);
}
