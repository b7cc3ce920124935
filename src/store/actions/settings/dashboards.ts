import type { Dashboard, DashboardProduct } from "@/records/menu";
import type { Thunk } from "@/store/reducer";
import { addDashboard, editDashboard, removeDashboard, updateDashboardProducts } from "@/store/slices/menu";
import { writeUntold } from "../devices/writeUntold";
import { catchUp } from "../session/catchUp";

export const createDashboard =
  (fields: Omit<Dashboard, "ID">): Thunk<Promise<void>> =>
  async (dispatch) => {
    dispatch(addDashboard(await dispatch(writeUntold<Dashboard>("register/dashboard", "POST", fields, catchUp))));
  };

export const changeDashboard =
  ({ ID, ...fields }: Dashboard): Thunk<Promise<void>> =>
  async (dispatch) => {
    const path = `register/dashboard/${ID}`;
    dispatch(editDashboard(await dispatch(writeUntold<Dashboard>(path, "PATCH", fields, catchUp))));
  };

export const deleteDashboard =
  (dashboard: Dashboard): Thunk<Promise<void>> =>
  async (dispatch) => {
    await dispatch(writeUntold(`register/dashboard/${dashboard.ID}`, "DELETE", {}, catchUp));
    dispatch(removeDashboard(dashboard));
  };

/** From now on these products lie on the dashboard, in this order. */
export const fillDashboard =
  ({ ID }: Dashboard, PRODUCTS: (number | string)[]): Thunk<Promise<void>> =>
  async (dispatch) => {
    const path = `products/dashboard/${ID}/batch`;
    const items = await dispatch(writeUntold<DashboardProduct[]>(path, "POST", { PRODUCTS }, catchUp));
    dispatch(updateDashboardProducts(items, ID));
  };
