import { request } from "@/backoffice/request";
import type { CardReader } from "@/records/readers";
import type { DiningTable } from "@/records/tables";
import { reconcile, reconcileFields } from "../../reconcile";
import type { RootState, Thunk } from "../../reducer";
import { setDelivery } from "../../slices/delivery";
import { updateCardReaders, updatePrinters } from "../../slices/hardware";
import { updateInventory } from "../../slices/inventory";
import { updateMenu } from "../../slices/menu";
import { updateReceipt } from "../../slices/receipt";
import { updateShop } from "../../slices/shop";
import { updateSupplyData } from "../../slices/supply";
import { updateTableData } from "../../slices/table";
import { whileBound } from "../../whileBound";
import { reloadChecklists } from "../staff/checklists";
import { updateManagement } from "../staff/staff";
import { fetchLocationCache, fetchReceiptCache } from "./loadLocation";

/**
 * Reads what came by no event while the line was down: settings, texts, the menu with its fees, stock, staff,
 * deliveries, tables, printers and card readers.
 * What has changed on this device since the request left is newer than the reply, and stays.
 */
export const catchUp = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const before = getState();
  const optional = <Item>(path: string) => request<Item[] | undefined>(path).catch(() => undefined);
  const replies = Promise.all([
    dispatch(fetchLocationCache()),
    dispatch(fetchReceiptCache()),
    optional<CardReader>("readers"),
    optional<DiningTable>("tables"),
  ]);
  const [cache, receipts, readers, tables] = await whileBound(getState, replies);
  const now = getState();
  const list = <Item extends { ID: unknown }>(of: (state: RootState) => Item[], loaded: Item[] | undefined) =>
    loaded ? reconcile(of(before), of(now), loaded) : of(now);
  const map = <Fields extends object>(of: (state: RootState) => Fields, loaded: Fields | undefined) =>
    loaded ? reconcileFields(of(before), of(now), loaded) : of(now);

  dispatch(
    updateShop({
      // A save sends the whole map: one that missed a change would undo it for the whole location.
      settings: map(({ shop }) => shop.settings, cache.settings),
      deviceSettings: map(({ shop }) => shop.deviceSettings, cache.deviceSettings),
      devices: list(({ shop }) => shop.devices, cache.devices),
      supportTexts: list(({ shop }) => shop.supportTexts, cache.supportTexts),
    }),
  );
  dispatch(updatePrinters(list(({ hardware }) => hardware.printers, cache.printers)));
  dispatch(
    updateReceipt({
      receipts: list(({ receipt }) => receipt.receipts, receipts.receipts),
      printers: list(({ receipt }) => receipt.printers, receipts.printers),
      devices: list(({ receipt }) => receipt.devices, receipts.devices),
      drawers: list(({ receipt }) => receipt.drawers, receipts.drawers),
    }),
  );
  dispatch(updateCardReaders(list(({ hardware }) => hardware.readers, readers)));
  dispatch(updateTableData(list(({ table }) => table.data, tables)));
  dispatch(
    updateMenu({
      products: list(({ menu }) => menu.products, cache.products),
      categories: list(({ menu }) => menu.categories, cache.categories),
      orderTypes: list(({ menu }) => menu.orderTypes, cache.orderTypes),
      serviceFees: list(({ menu }) => menu.serviceFees, cache.serviceFees),
      dashboard: (before.menu.dashboard === now.menu.dashboard && cache.dashboard) || now.menu.dashboard,
    }),
  );
  dispatch(
    updateInventory({
      // The rows of a rule share their `ID`, so the list counts as a whole.
      rules: (before.inventory.rules === now.inventory.rules && cache.rules) || now.inventory.rules,
      buttons: list(({ inventory }) => inventory.buttons, cache.buttons),
      consumptions: list(({ inventory }) => inventory.consumptions, cache.consumptions),
      expires: list(({ inventory }) => inventory.expires, cache.expires),
    }),
  );
  dispatch(updateSupplyData(list(({ supply }) => supply.data, cache.ingredients && Object.values(cache.ingredients))));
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
  dispatch(
    setDelivery({
      groups: list(({ delivery }) => delivery.groups, cache.deliveryGroups),
      zones: list(({ delivery }) => delivery.zones, cache.deliveryZones),
      runs: list(({ delivery }) => delivery.runs, cache.deliveryRuns),
    }),
  );
  await dispatch(reloadChecklists());
};
