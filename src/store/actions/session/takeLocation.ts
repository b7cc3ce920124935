import type { BillingAccount } from "@/records/customers";
import type { DeliveryGroup, DeliveryZone, DriverRun } from "@/records/delivery";
import type { LegacyPrinter } from "@/records/printers";
import { withTextID } from "@/records/shop";
import type { Ingredient } from "@/records/stock";
import { reconcile, reconcileFields } from "@/store/reconcile";
import type { RootState, Thunk } from "@/store/reducer";
import { updateBilling } from "@/store/slices/billing";
import { setDelivery } from "@/store/slices/delivery";
import { updatePrinters } from "@/store/slices/hardware";
import { type InventoryState, updateInventory } from "@/store/slices/inventory";
import type { ManagementState } from "@/store/slices/management";
import { type MenuState, updateMenu } from "@/store/slices/menu";
import { type ReceiptState, updateReceipt } from "@/store/slices/receipt";
import { type ShopState, updateShop } from "@/store/slices/shop";
import { updateSupplyData } from "@/store/slices/supply";
import { type TicketsState, updateTickets } from "@/store/slices/tickets";
import { isEqual } from "@/values/isEqual";
import { updateManagement } from "../staff/staff";

/** Everything the back office knows of the location, in one reply. */
export type LocationCache = Omit<ShopState, "employee" | "fundraisers" | "prompts"> &
  Omit<MenuState, "edit"> &
  Pick<TicketsState, "tabs" | "dailyTabs" | "tabPayoffs"> &
  InventoryState &
  ManagementState & {
    deliveryGroups: DeliveryGroup[];
    deliveryZones: DeliveryZone[];
    deliveryRuns: DriverRun[];
    /** By `ID`. */
    ingredients: Record<string, Ingredient>;
    billings: BillingAccount[];
    printers: LegacyPrinter[];
  };

/**
 * What a reply brings, laid over the store: what has changed here since the request left, when the state was `before`,
 * is newer. What the reply leaves out stays as it was: an empty one must not empty the register.
 */
export const layOver = (before: RootState, now: RootState) => ({
  list: <Item extends { ID: unknown }>(of: (state: RootState) => Item[], loaded: Item[] | null | undefined) =>
    loaded ? reconcile(of(before), of(now), loaded) : of(now),
  map: <Fields extends object>(of: (state: RootState) => Fields, loaded: Fields | null | undefined) =>
    loaded ? reconcileFields(of(before), of(now), loaded) : of(now),
  /** For what has no ids to compare by. */
  whole: <Value>(of: (state: RootState) => Value, loaded: Value | null | undefined) =>
    loaded == null || of(before) !== of(now) || isEqual(loaded, of(now)) ? of(now) : loaded,
});

export const takeLocation =
  (before: RootState, cache: Partial<LocationCache>): Thunk =>
  (dispatch, getState) => {
    const now = getState();
    const { list, map, whole } = layOver(before, now);
    dispatch(
      updateShop({
        location: whole(({ shop }) => shop.location, cache.location),
        device: whole(({ shop }) => shop.device, cache.device),
        devices: list(({ shop }) => shop.devices, cache.devices),
        settings: map(({ shop }) => shop.settings, cache.settings),
        deviceSettings: map(({ shop }) => shop.deviceSettings, cache.deviceSettings),
        taxRates: list(({ shop }) => shop.taxRates, cache.taxRates),
        redeemRules: list(({ shop }) => shop.redeemRules, cache.redeemRules),
        autoGratuityRules: whole(({ shop }) => shop.autoGratuityRules, cache.autoGratuityRules),
        promotions: list(({ shop }) => shop.promotions, cache.promotions),
        supportTexts: list(({ shop }) => shop.supportTexts, cache.supportTexts?.map(withTextID)),
        giftCardImages: whole(({ shop }) => shop.giftCardImages, cache.giftCardImages),
        textCampaigns: whole(({ shop }) => shop.textCampaigns, cache.textCampaigns ?? []),
      }),
    );
    dispatch(
      updateMenu({
        products: list(({ menu }) => menu.products, cache.products),
        categories: list(({ menu }) => menu.categories, cache.categories),
        discounts: list(({ menu }) => menu.discounts, cache.discounts),
        ruleDiscounts: list(({ menu }) => menu.ruleDiscounts, cache.ruleDiscounts),
        orderTypes: list(({ menu }) => menu.orderTypes, cache.orderTypes),
        otherPayments: list(({ menu }) => menu.otherPayments, cache.otherPayments),
        serviceFees: list(({ menu }) => menu.serviceFees, cache.serviceFees),
        dashboard: whole(({ menu }) => menu.dashboard, cache.dashboard),
      }),
    );
    dispatch(
      updateInventory({
        // The rows of a rule share their `ID`, so the list counts as a whole.
        rules: whole(({ inventory }) => inventory.rules, cache.rules),
        buttons: list(({ inventory }) => inventory.buttons, cache.buttons),
        consumptions: list(({ inventory }) => inventory.consumptions, cache.consumptions),
        expires: list(({ inventory }) => inventory.expires, cache.expires),
      }),
    );
    dispatch(
      setDelivery({
        groups: list(({ delivery }) => delivery.groups, cache.deliveryGroups),
        zones: list(({ delivery }) => delivery.zones, cache.deliveryZones),
        runs: list(({ delivery }) => delivery.runs, cache.deliveryRuns),
      }),
    );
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
        tabs: list(({ tickets }) => tickets.tabs, cache.tabs),
        dailyTabs: list(({ tickets }) => tickets.dailyTabs, cache.dailyTabs),
        tabPayoffs: whole(({ tickets }) => tickets.tabPayoffs, cache.tabPayoffs),
      }),
    );
    dispatch(
      updateManagement({
        timesheets: list(({ management }) => management.timesheets, cache.timesheets),
        breaks: list(({ management }) => management.breaks, cache.breaks),
        tipBuckets: list(({ management }) => management.tipBuckets, cache.tipBuckets),
        employees: list(({ management }) => management.employees, cache.employees),
        breakOptions: list(({ management }) => management.breakOptions, cache.breakOptions),
        shifts: cache.shifts ?? now.management.shifts,
      }),
    );
    dispatch(updatePrinters(list(({ hardware }) => hardware.printers, cache.printers)));
  };

export const takeReceipts =
  (before: RootState, cache: Partial<ReceiptState>): Thunk =>
  (dispatch, getState) => {
    const { list } = layOver(before, getState());
    dispatch(
      updateReceipt({
        receipts: list(({ receipt }) => receipt.receipts, cache.receipts),
        printers: list(({ receipt }) => receipt.printers, cache.printers),
        devices: list(({ receipt }) => receipt.devices, cache.devices),
        drawers: list(({ receipt }) => receipt.drawers, cache.drawers),
      }),
    );
  };
