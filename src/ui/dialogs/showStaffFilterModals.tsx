import { getStore } from "@/running";
import { showFilterModal } from "./showFilterModal";

/** Ask for roles or departments of the location, starting from the ids given. */
export const showRolesFilterModal = (selected?: number[]) => showStaffFilterModal("roles", "Select Role", selected);

export const showDepartmentFilterModal = (selected?: number[]) =>
  showStaffFilterModal("departments", "Select Departments", selected);

function showStaffFilterModal(list: "roles" | "departments", label: string, selected: number[] = []) {
  const items = (getStore()?.getState().shop[list] ?? []).map(({ ID, NAME }) => ({ id: ID, label: NAME }));
  return showFilterModal(
    items,
    items.filter(({ id }) => selected.includes(id)),
    { label },
  );
}
