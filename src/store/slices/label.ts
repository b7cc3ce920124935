import type { ReactElement } from "react";
import type { Labeler, LabelTemplate } from "@/records/printers";
import { append, changerOf, remove, replace, without } from "../changeList";
import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState } from "../listSlice";

/** A view that is drawn off screen to become a picture. */
interface PendingView {
  id: string;
  /** A function, not the element: the store would freeze an element's ref. */
  component: () => ReactElement;
}

/** Label designs and label printers. */
export interface LabelState extends ListSliceState<LabelTemplate> {
  units: unknown[];
  stocks: unknown[];
  devices: Labeler[];
  temp: PendingView[];
  categories: unknown[];
}

const start = { ...emptyList, units: [], stocks: [], devices: [], categories: [] };
const { changes, sets, reducer } = defineSlice<LabelState>({ ...start, temp: [] });

/** Sets the given fields, and all else but the views being drawn back to the start; so does `updateLabelData`. */
export const updateLabel = changes("UPDATE_LABEL", (_, fields: Partial<LabelState>) => ({ ...start, ...fields }));
export const updateLabelData = changes("UPDATE_LABEL_DATA", (_, data: LabelTemplate[]) => ({ ...start, data }));
export const updateLabelTemp = sets("temp", "UPDATE_LABEL_TEMP");
export const updateLabelDevices = sets("devices", "UPDATE_LABEL_DEVICES");

const changeTemp = changerOf((state) => state.label.temp, updateLabelTemp);

export const addLabelTemp = changeTemp(append<PendingView>);
export const removeLabelTemp = changeTemp(
  (views, { id }: Pick<PendingView, "id">) => remove(views, (view) => view.id === id),
  { isQuiet: true },
);

const changeDevices = changerOf((state) => state.label.devices, updateLabelDevices);

export const addLabeler = changeDevices(append<Labeler>);
export const dropLabeler = changeDevices(without<Labeler>);
export const updateLabeler = changeDevices(replace<Labeler>, { isQuiet: true });

export default reducer();
