import type { ComponentType } from "react";
import type { Dimensions } from "@/platform/contracts";
import { appWindow } from "@/platform/window";
import { defineSlice } from "../defineSlice";
import type { Thunk } from "../reducer";

/** A dialog that code asked for, with no screen of its own to hold it. */
interface ModalEntry {
  id: string;
  /** Draws it. Not the element itself: the store freezes what it holds, and an element's ref must stay open. */
  Component: ComponentType;
}

interface LayoutState {
  window: Dimensions;
  screen: Dimensions;
  /** The window is wider than high. */
  landscape: boolean;
  /** Follows the system. The app's colours don't. */
  darkMode: boolean;
  /** Oldest first. */
  modals: ModalEntry[];
}

const size = appWindow.size();

const { sets, merges, reducer } = defineSlice<LayoutState>({
  ...size,
  landscape: size.window.width > size.window.height,
  darkMode: appWindow.isDark(),
  modals: [],
});

export const updateLayout = merges("UPDATE_LAYOUT");
export const updateLayoutDarkMode = sets("darkMode", "UPDATE_DARK_MODE");
export const updateModals = sets("modals", "UPDATE_MODALS");

export const addModal =
  (entry: ModalEntry): Thunk =>
  (dispatch, getState) => {
    dispatch(updateModals([...getState().layout.modals, entry]));
  };

export const removeModal =
  ({ id }: Pick<ModalEntry, "id">): Thunk =>
  (dispatch, getState) => {
    const { modals } = getState().layout;
    if (modals.some((entry) => entry.id === id)) dispatch(updateModals(modals.filter((entry) => entry.id !== id)));
  };

export default reducer();
