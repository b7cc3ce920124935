import { listOf } from "@/backoffice/fillGaps";
import { request } from "@/backoffice/request";
import type { Dashboard, DashboardProduct } from "@/records/menu";
import type { Thunk } from "@/store/reducer";
import { addDashboard, editDashboard, removeDashboard, updateDashboardProducts } from "@/store/slices/menu";
import { writeUntold } from "../devices/writeUntold";
import { readLocation } from "../session/readLocation";

export const createDashboard = (fields: Omit<Dashboard, "ID">) =>
  writeUntold(request<Dashboard>("register/dashboard", "POST", fields), addDashboard);

export const changeDashboard = ({ ID, ...fields }: Dashboard) =>
  writeUntold(request<Dashboard>(`register/dashboard/${ID}`, "PATCH", fields), editDashboard);

export const deleteDashboard = (dashboard: Dashboard) =>
  writeUntold(request(`register/dashboard/${dashboard.ID}`, "DELETE", {}), () => removeDashboard(dashboard));

/**
 * Puts products on a dashboard, or takes them off it. All others keep their places, and new ones come to its end, also one
 * that was taken off and chosen again.
 */
export const fillDashboard =
  ({ ID }: Dashboard, before: ReadonlySet<number>, chosen: ReadonlySet<number>): Thunk<Promise<void>> =>
  async (dispatch) => {
    const [order, choices] = [[...before], [...chosen]];
    const firstAnew = choices.findIndex((id, at) => order.indexOf(id) < (at > 0 ? order.indexOf(choices[at - 1]!) : 0));
    const anew = new Set(firstAnew < 0 ? [] : choices.slice(firstAnew));
    const isKept = (id: number) => !anew.has(id) && (chosen.has(id) || !before.has(id));
    const PRODUCTS = [...(await dispatch(fetchPlaced(ID))).filter(isKept), ...anew].map(String);
    await dispatch(place(ID, `products/dashboard/${ID}/batch`, "POST", PRODUCTS));
  };

/** Gives a dashboard's products this order. What lies on it besides stays, at its end. */
export const arrangeDashboard =
  (id: number, order: number[]): Thunk<Promise<void>> =>
  async (dispatch) => {
    const placed = await dispatch(fetchPlaced(id));
    const known = order.filter((product) => placed.includes(product));
    const all = [...known, ...placed.filter((product) => !order.includes(product))];
    const PRODUCTS = all.map((ID, SEQ) => ({ ID: String(ID), SEQ }));
    await dispatch(place(id, `products/dashboard/${id}`, "PATCH", PRODUCTS));
  };

/** No event tells what lies on a dashboard, and it is sent as a whole: what another device has put there has to be read. */
const fetchPlaced =
  (id: number): Thunk<Promise<number[]>> =>
  async (dispatch, getState) => {
    await dispatch(readLocation());
    const placements = getState().menu.dashboard.products.filter(({ DASHBOARD_ID }) => DASHBOARD_ID === id);
    return placements.sort((a, b) => a.SEQ - b.SEQ).map(({ PRODUCT_ID }) => PRODUCT_ID);
  };

const place = (id: number, path: string, method: "POST" | "PATCH", PRODUCTS: unknown[]) =>
  writeUntold(listOf(request<DashboardProduct[]>(path, method, { PRODUCTS })), (items) =>
    updateDashboardProducts(items, id),
  );
