import { request } from "@/backoffice/request";
import type { Dashboard, DashboardProduct } from "@/records/menu";
import type { Thunk } from "@/store/reducer";
import { addDashboard, editDashboard, removeDashboard, updateDashboardProducts } from "@/store/slices/menu";
import { whileBound } from "@/store/whileBound";

export const createDashboard =
  (fields: Omit<Dashboard, "ID">): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    dispatch(addDashboard(await whileBound(getState, request<Dashboard>("register/dashboard", "POST", fields))));
  };

export const changeDashboard =
  ({ ID, ...fields }: Dashboard): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const reply = request<Dashboard>(`register/dashboard/${ID}`, "PATCH", fields);
    dispatch(editDashboard(await whileBound(getState, reply)));
  };

export const deleteDashboard =
  (dashboard: Dashboard): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    await whileBound(getState, request(`register/dashboard/${dashboard.ID}`, "DELETE", {}));
    dispatch(removeDashboard(dashboard));
  };

/** From now on these products lie on the dashboard, in this order. */
export const fillDashboard =
  ({ ID }: Dashboard, PRODUCTS: (number | string)[]): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const reply = request<DashboardProduct[]>(`products/dashboard/${ID}/batch`, "POST", { PRODUCTS });
    dispatch(updateDashboardProducts(await whileBound(getState, reply), ID));
  };
