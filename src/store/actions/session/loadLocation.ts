/*
 * Loads a location in two stages. loadLegacyData first awaits joinReading, which fills the store
 * with the main records and the receipt data; if that rejects, nothing further is asked for. It
 * then tags the error reports, sets the reporting slice and starts loadTheRest without waiting.
 * The requests of that second stage run side by side, and a failure of one doesn't stop the
 * others.
 */
import { getMode } from "@/backoffice/config";
import { listOf } from "@/backoffice/fillGaps";
import { logConsole } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { errorReports } from "@/platform/errorReports";
import type { Fundraiser, Prompt } from "@/records/menu";
import type { Check, DiningTable } from "@/records/tables";
import type { Thunk } from "@/store/reducer";
import { type IngredientState, updateIngredients } from "@/store/slices/ingredient";
import { type LabelState, updateLabel } from "@/store/slices/label";
import { updateReporting } from "@/store/slices/reporting";
import { updateFundraisers, updatePrompts } from "@/store/slices/shop";
import { updateTableRaw } from "@/store/slices/table";
import { readWhole, storeReply } from "@/store/whileBound";
import { ignore } from "@/values/ignore";
import { joinReading } from "./readLocation";

/**
 * Fills the store with the location's records. It resolves once the register can work with them; the rest lands as it
 * comes.
 */
export const loadLegacyData = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  await dispatch(joinReading());
  // Taken from the state only after the reading, which may just have replaced all three.
  const { location, device, settings } = getState().shop;
  errorReports.setTags({
    "location-id": String(location?.ID),
    "location-name": String(location?.NAME),
    "device-id": String(device?.ID),
    "device-name": String(device?.NAME),
    mode: getMode(),
  });
  // Without a location the spread adds no key, so the update carries no locations at all.
  dispatch(
    updateReporting({ isAuditMode: settings.REPORTING_MODE === "AUDIT", ...(location && { locations: [location] }) }),
  );
  dispatch(loadTheRest());
};

/** The designs of the prep labels, and the printers for them. No event tells of a design. */
export const loadLabels = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  // A field that the reply leaves out empties its part of the slice.
  const { labels = [], categories = [], devices = [] } = await readWhole<LabelCache>(getState, "labels/cache");
  dispatch(updateLabel({ data: labels, categories, devices }));
};

/** Nobody waits for these: each lands when it comes, and one that fails leaves its slice as it was. */
const loadTheRest = (): Thunk => (dispatch, getState) => {
  // An empty reply never reaches store, so the callbacks below can take it apart without a check.
  const load = <Reply>(path: string, store: (reply: Reply) => void) =>
    readWhole<Reply | undefined>(getState, path).then((reply) => reply && store(reply), ignore);
  // A failure becomes undefined here; otherwise it would reject the Promise.all below and take the
  // other list with it.
  const loadList = <Item>(path: string, tag: string) =>
    listOf(request<Item[]>(path)).catch((failure) => logConsole(tag, failure));

  const fundraisers = listOf(readWhole<Fundraiser[]>(getState, "marketing/fundraisers/active"));
  fundraisers.then((list) => dispatch(updateFundraisers(list)), ignore);
  load<IngredientCache>("ingredients/cache", ({ ingredients = [], ingredientUnits = [], stockUnits = [] }) =>
    dispatch(updateIngredients({ data: ingredients, units: ingredientUnits, stocks: stockUnits })),
  );
  const service = Promise.all([loadList<DiningTable>("tables", "ERROR"), loadList<Check>("check", "ERROR2")]);
  // Tables and checks land in one action. If tables bring one record and the checks fail, the
  // slice gets that record and an empty list of checks.
  const store = ([data, checks]: Awaited<typeof service>) => updateTableRaw({ data: data ?? [], checks: checks ?? [] });
  dispatch(storeReply(service, store)).catch(ignore);
  dispatch(loadLabels()).catch(ignore);
  load<{ PROMPTS?: Prompt[] }>("prompts/cache", ({ PROMPTS = [] }) => dispatch(updatePrompts(PROMPTS)));
};

interface IngredientCache {
  ingredients?: IngredientState["data"];
  ingredientUnits?: IngredientState["units"];
  stockUnits?: IngredientState["stocks"];
}

type LabelCache = { labels?: LabelState["data"] } & Partial<Pick<LabelState, "categories" | "devices">>;
