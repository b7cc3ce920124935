import { getMode } from "@/backoffice/config";
import { logConsole } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { errorReports } from "@/platform/errorReports";
import type { BillingAccount } from "@/records/customers";
import type { DeliveryGroup, DeliveryZone, DriverRun } from "@/records/delivery";
import type { Fundraiser, Prompt } from "@/records/menu";
import type { LegacyPrinter } from "@/records/printers";
import { withTextID } from "@/records/shop";
import type { Ingredient } from "@/records/stock";
import type { Check, DiningTable } from "@/records/tables";
import type { Thunk } from "@/store/reducer";
import { updateBilling } from "@/store/slices/billing";
import { setDelivery } from "@/store/slices/delivery";
import { updatePrinters } from "@/store/slices/hardware";
import { type IngredientState, updateIngredients } from "@/store/slices/ingredient";
import { type InventoryState, updateInventory } from "@/store/slices/inventory";
import { type LabelState, updateLabel } from "@/store/slices/label";
import type { ManagementState } from "@/store/slices/management";
import { type MenuState, updateMenu } from "@/store/slices/menu";
import { type ReceiptState, updateReceipt } from "@/store/slices/receipt";
import { updateReporting } from "@/store/slices/reporting";
import { type ShopState, updateFundraisers, updatePrompts, updateShop } from "@/store/slices/shop";
import { updateSupplyData } from "@/store/slices/supply";
import { updateChecks, updateTableData } from "@/store/slices/table";
import { type TicketsState, updateTickets } from "@/store/slices/tickets";
import { whileBound } from "@/store/whileBound";
import { ignore } from "@/values/ignore";
import { updateManagement } from "../staff/staff";

/** Everything the back office knows of the location, in one reply. */
type LocationCache = Omit<ShopState, "employee" | "fundraisers" | "prompts"> &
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
 * Fills the store with the location's records. It resolves once the register can work with them; the rest lands as it
 * comes. What the reply leaves out stays as it was: an empty one must not empty the register.
 */
export const loadLegacyData = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const cache = await dispatch(fetchLocationCache());
  const take = <Key extends keyof LocationCache>(...keys: Key[]) => pick(cache, keys);
  const { location, device, settings } = cache;
  errorReports.setTags({
    "location-id": String(location?.ID),
    "location-name": String(location?.NAME),
    "device-id": String(device?.ID),
    "device-name": String(device?.NAME),
    mode: getMode(),
  });

  const place = take("location", "settings", "deviceSettings", "device", "devices");
  const rules = take("taxRates", "redeemRules", "autoGratuityRules", "promotions");
  const texts = { ...take("supportTexts", "giftCardImages"), textCampaigns: cache.textCampaigns ?? [] };
  dispatch(updateShop({ ...place, ...rules, ...texts }));
  const isAuditMode = settings?.REPORTING_MODE === "AUDIT";
  dispatch(updateReporting({ isAuditMode, ...(location && { locations: [location] }) }));
  const onSale = take("products", "categories", "dashboard", "discounts", "ruleDiscounts");
  dispatch(updateMenu({ ...onSale, ...take("orderTypes", "otherPayments", "serviceFees") }));
  dispatch(updateInventory(take("rules", "buttons", "consumptions", "expires")));
  const { delivery, management, billing, hardware } = getState();
  dispatch(
    setDelivery({
      groups: cache.deliveryGroups ?? delivery.groups,
      zones: cache.deliveryZones ?? delivery.zones,
      runs: cache.deliveryRuns ?? delivery.runs,
    }),
  );
  dispatch(updateSupplyData(Object.values(cache.ingredients ?? {}))); // in the order of their whole-number keys
  dispatch(updateTickets(take("tabs", "dailyTabs", "tabPayoffs")));
  const { timesheets = management.timesheets, ...staff } = take("timesheets", "shifts", "employees", "tipBuckets");
  dispatch(updateManagement({ timesheets, ...staff, ...take("breaks", "breakOptions") }));
  dispatch(updateBilling({ data: cache.billings ?? billing.data }));
  dispatch(updatePrinters(cache.printers ?? hardware.printers));
  await dispatch(fetchReceiptData());
  dispatch(loadTheRest());
};

export const fetchLocationCache = (): Thunk<Promise<Partial<LocationCache>>> => async (_, getState) => {
  const reply = request<Partial<LocationCache> | undefined>("partner/cache?FORCE_FULL=true");
  const cache = (await whileBound(getState, reply)) ?? {};
  return cache.supportTexts ? { ...cache, supportTexts: cache.supportTexts.map(withTextID) } : cache;
};

export const fetchReceiptCache = (): Thunk<Promise<Partial<ReceiptState>>> => async (_, getState) =>
  (await whileBound(getState, request<Partial<ReceiptState> | undefined>("receipts/cache"))) ?? {};

/** Loads what prints receipt templates where. */
export const fetchReceiptData = (): Thunk<Promise<void>> => async (dispatch) => {
  const cache = await dispatch(fetchReceiptCache());
  dispatch(updateReceipt(pick(cache, ["receipts", "printers", "devices", "drawers"])));
};

/** The designs of the prep labels, and the printers for them. No event tells of a design. */
export const loadLabels = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const {
    labels = [],
    categories = [],
    devices = [],
  } = await whileBound(getState, request<LabelCache>("labels/cache"));
  dispatch(updateLabel({ data: labels, categories, devices }));
};

/** Nobody waits for these: each lands when it comes, and one that fails leaves its slice as it was. */
const loadTheRest = (): Thunk => (dispatch, getState) => {
  const load = <Reply>(path: string, store: (reply: Reply) => void) =>
    whileBound(getState, request<Reply | undefined>(path)).then(
      (reply) => reply && store(reply),
      () => {},
    );
  const loadList = <Item>(path: string, tag: string) =>
    request<Item[] | undefined>(path).catch((failure) => logConsole(tag, failure));

  load<Fundraiser[]>("marketing/fundraisers/active", (fundraisers) => dispatch(updateFundraisers(fundraisers)));
  load<IngredientCache>("ingredients/cache", ({ ingredients = [], ingredientUnits = [], stockUnits = [] }) =>
    dispatch(updateIngredients({ data: ingredients, units: ingredientUnits, stocks: stockUnits })),
  );
  const service = Promise.all([loadList<DiningTable>("tables", "ERROR"), loadList<Check>("check", "ERROR2")]);
  whileBound(getState, service).then(
    ([tables, checks]) => {
      dispatch(updateChecks(checks ?? []));
      dispatch(updateTableData(tables ?? []));
    },
    () => {},
  );
  dispatch(loadLabels()).catch(ignore);
  load<{ PROMPTS?: Prompt[] }>("prompts/cache", ({ PROMPTS = [] }) => dispatch(updatePrompts(PROMPTS)));
};

interface IngredientCache {
  ingredients?: IngredientState["data"];
  ingredientUnits?: IngredientState["units"];
  stockUnits?: IngredientState["stocks"];
}

type LabelCache = { labels?: LabelState["data"] } & Partial<Pick<LabelState, "categories" | "devices">>;

/** The fields that a reply has of those wanted. */
const pick = <Reply extends object, Key extends keyof Reply>(reply: Reply, keys: Key[]) =>
  Object.fromEntries(keys.filter((key) => reply[key] != null).map((key) => [key, reply[key]])) as Pick<Reply, Key>;
