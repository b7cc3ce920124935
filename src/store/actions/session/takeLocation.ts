import { logConsole } from "@/backoffice/log";
import type { LocationCache } from "@/records/location";
import { withTextID } from "@/records/shop";
import { reconcile, reconcileFields } from "@/store/reconcile";
import type { RootState, Thunk } from "@/store/reducer";
import { updateBilling } from "@/store/slices/billing";
import { setDelivery } from "@/store/slices/delivery";
import { updatePrinters } from "@/store/slices/hardware";
import { updateInventory } from "@/store/slices/inventory";
import { updateMenu } from "@/store/slices/menu";
import { updateShop } from "@/store/slices/shop";
import { updateSupplyData } from "@/store/slices/supply";
import { updateTickets } from "@/store/slices/tickets";
import { isEqual } from "@/values/isEqual";
import { updateManagement } from "../staff/staff";

/**
 * What a reply brings, laid over the store: what has changed here since the request left, when the state was `before`,
 * is newer. What the reply leaves out stays as it was: an empty one must not empty the register.
 */
export const layOver = (before: RootState, now: RootState) => {
  const list = <Item extends { ID: unknown }>(of: (state: RootState) => Item[], loaded: Item[] | null | undefined) =>
    loaded ? reconcile(of(before), of(now), loaded) : of(now);
  return {
    list,
    /** Several lists of a slice, which the reply names as the slice does. */
    lists<Slice extends keyof RootState, Name extends keyof RootState[Slice]>(
      slice: Slice,
      reply: { [List in Name]?: (RootState[Slice][List] & { ID: unknown }[]) | null },
      ...names: Name[]
    ) {
      const of = (name: Name) => list((state) => state[slice][name] as { ID: unknown }[], reply[name]);
      return Object.fromEntries(names.map((name) => [name, of(name)])) as Pick<RootState[Slice], Name>;
    },
    map: <Fields extends object>(of: (state: RootState) => Fields, loaded: Fields | null | undefined) =>
      loaded ? reconcileFields(of(before), of(now), loaded) : of(now),
    /** For what has no ids to compare by. */
    whole: <Value>(of: (state: RootState) => Value, loaded: Value | null | undefined) =>
      loaded == null || of(before) !== of(now) || isEqual(loaded, of(now)) ? of(now) : loaded,
  };
};

/**
 * Without what comes as a list where the store holds a record, or the other way round: drawn, it would take the whole app
 * down. Whoever makes the back office reads in the log which fields those are.
 */
function readable(reply: Partial<LocationCache>, now: RootState): Partial<LocationCache> {
  const { shop, menu, inventory, management, tickets, hardware } = now;
  const elsewhere = { billings: [], deliveryGroups: [], deliveryRuns: [], deliveryZones: [] };
  const held: object = { ...shop, ...menu, ...inventory, ...management, ...tickets, ...hardware, ...elsewhere };
  const fits = ([name, value]: [string, unknown]) =>
    value == null || !(name in held) || isLike(held[name as keyof typeof held], value);
  const odd = Object.entries(reply).filter((field) => !fits(field));
  for (const [name] of odd) logConsole(`partner/cache: "${name}" can't be read, and stays as it was`);
  return odd.length > 0 ? Object.fromEntries(Object.entries(reply).filter(fits)) : reply;
}

/** A list for a list, and a record with the lists that the held one has. */
const isLike = (held: object | null, value: object): boolean =>
  Array.isArray(held)
    ? Array.isArray(value)
    : !Array.isArray(value) &&
      Object.entries(held ?? {}).every(([name, list]) => !Array.isArray(list) || Array.isArray(value[name as never]));

export const takeLocation =
  (before: RootState, reply: Partial<LocationCache>): Thunk =>
  (dispatch, getState) => {
    const now = getState();
    const cache = readable(reply, now);
    const { list, lists, map, whole } = layOver(before, now);
    dispatch(
      updateShop({
        ...lists("shop", cache, "devices", "taxRates", "redeemRules", "promotions"),
        location: whole(({ shop }) => shop.location, cache.location),
        device: whole(({ shop }) => shop.device, cache.device),
        settings: map(({ shop }) => shop.settings, cache.settings),
        deviceSettings: map(({ shop }) => shop.deviceSettings, cache.deviceSettings),
        autoGratuityRules: whole(({ shop }) => shop.autoGratuityRules, cache.autoGratuityRules),
        supportTexts: list(({ shop }) => shop.supportTexts, cache.supportTexts?.map(withTextID)),
        giftCardImages: whole(({ shop }) => shop.giftCardImages, cache.giftCardImages),
        textCampaigns: whole(({ shop }) => shop.textCampaigns, cache.textCampaigns ?? []),
      }),
    );
    dispatch(
      updateMenu({
        ...lists("menu", cache, "products", "categories", "discounts", "ruleDiscounts"),
        ...lists("menu", cache, "orderTypes", "otherPayments", "serviceFees"),
        dashboard: whole(({ menu }) => menu.dashboard, cache.dashboard),
      }),
    );
    dispatch(
      updateInventory({
        ...lists("inventory", cache, "buttons", "consumptions", "expires"),
        // The rows of a rule share their `ID`, so the list counts as a whole.
        rules: whole(({ inventory }) => inventory.rules, cache.rules),
      }),
    );
    const { deliveryGroups: groups, deliveryZones: zones, deliveryRuns: runs } = cache;
    dispatch(setDelivery(lists("delivery", { groups, zones, runs }, "groups", "zones", "runs")));
    // In the order of their whole-number keys.
    const ingredients = cache.ingredients && Object.values(cache.ingredients);
    dispatch(updateSupplyData(list(({ supply }) => supply.data, ingredients)));
    if (cache.billings) {
      // Those without a debt aren't among them: somebody may have looked one up.
      const isListed = new Set(cache.billings.map(({ ID }) => ID));
      const others = now.billing.data.filter(({ ID }) => !isListed.has(ID));
      dispatch(updateBilling({ data: list(({ billing }) => billing.data, [...cache.billings, ...others]) }));
    }
    dispatch(
      updateTickets({
        ...lists("tickets", cache, "tabs", "dailyTabs"),
        tabPayoffs: whole(({ tickets }) => tickets.tabPayoffs, cache.tabPayoffs),
      }),
    );
    dispatch(
      updateManagement({
        ...lists("management", cache, "timesheets", "breaks", "tipBuckets", "employees", "breakOptions"),
        shifts: cache.shifts ?? now.management.shifts,
      }),
    );
    dispatch(updatePrinters(list(({ hardware }) => hardware.printers, cache.printers)));
  };
