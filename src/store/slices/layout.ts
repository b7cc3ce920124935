import type { ComponentType } from "react";
import type { Dimensions } from "@/platform/contracts";
import { appWindow } from "@/platform/window";
import { append, changerOf, remove } from "../changeList";
import { defineSlice } from "../defineSlice";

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

const changeModals = changerOf((state) => state.layout.modals, updateModals);

export const addModal = changeModals(append<ModalEntry>);
export const removeModal = changeModals(
  (modals, { id }: Pick<ModalEntry, "id">) => remove(modals, (entry) => entry.id === id),
  { isQuiet: true },
);

export default reducer();
