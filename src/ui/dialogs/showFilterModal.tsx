import { getStore } from "@/running";
import { updateModals } from "@/store/slices/layout";
import { type FilterItem, FilterModal, type FilterModalProps } from "./FilterModal";
import { showModal } from "./showModal";

/** Asks for one or many items. Resolves with the chosen ones, each as the record it stands for if it has one. */
export async function showFilterModal<Answer = FilterItem>(
  items: FilterItem<Answer>[],
  selected: FilterItem<Answer>[] = [],
  options: Omit<FilterModalProps, "data"> = {},
): Promise<Answer[]> {
  const chosen = await showModal<FilterModal, unknown[]>(
    (props) => <FilterModal {...props} data={items} {...options} />,
    (filter) => filter.open(selected),
  );
  // The answered list doesn't close itself: with it, every dialog that code has asked for goes.
  if (options.isSingleSelect) getStore()?.dispatch(updateModals([]));
  return chosen as Answer[];
}
