import { createAction } from "@reduxjs/toolkit";
import type { ReactElement } from "react";
import type { Labeler, LabelTemplate } from "@/records/printers";
import { hasId, replace } from "../changeList";
import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState } from "../listSlice";
import type { Thunk } from "../reducer";

/** A view that is drawn off screen to become a picture. */
interface PendingView {
  id: string;
  /** A function, not the element: the store would freeze an element's ref. */
  component: () => ReactElement;
}

/** Label designs and label printers. */
export interface LabelState extends Omit<ListSliceState<LabelTemplate>, "serverData"> {
  units: unknown[];
  stocks: unknown[];
  devices: Labeler[];
  temp: PendingView[];
  categories?: unknown[];
}

const { serverData: _, ...list } = emptyList;
const initialState: LabelState = { ...list, units: [], stocks: [], devices: [], temp: [] };
const { sets, reducer } = defineSlice(initialState);

/** Sets the given fields, and all else but the views being drawn back to the start; so does `updateLabelData`. */
export const updateLabel = createAction<Partial<LabelState>>("UPDATE_LABEL");
export const updateLabelData = createAction<LabelTemplate[]>("UPDATE_LABEL_DATA");
export const updateLabelTemp = sets("temp", "UPDATE_LABEL_TEMP");
export const updateLabelDevices = sets("devices", "UPDATE_LABEL_DEVICES");

export const addLabelTemp =
  (view: PendingView): Thunk =>
  (dispatch, getState) =>
    dispatch(updateLabelTemp([...getState().label.temp, view]));

export const removeLabelTemp =
  ({ id }: Pick<PendingView, "id">): Thunk =>
  (dispatch, getState) => {
    const { temp } = getState().label;
    const left = temp.filter((view) => view.id !== id);
    if (left.length < temp.length) dispatch(updateLabelTemp(left));
  };

export const addLabeler =
  (labeler: Labeler): Thunk =>
  (dispatch, getState) =>
    dispatch(updateLabelDevices([...getState().label.devices, labeler]));

export const updateLabeler =
  (labeler: Labeler): Thunk =>
  (dispatch, getState) => {
    const { devices } = getState().label;
    if (devices.some(hasId(labeler.ID))) dispatch(updateLabelDevices(replace(devices, labeler)));
  };

export default reducer((on) => {
  on.addCase(updateLabel, ({ temp }, { payload }) => ({ ...initialState, temp, ...payload }));
  on.addCase(updateLabelData, ({ temp }, { payload }) => ({ ...initialState, temp, data: payload }));
});
