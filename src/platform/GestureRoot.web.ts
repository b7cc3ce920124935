import { Fragment } from "react";

/** Browsers need nothing around the elements that can be dragged. */
export const GestureRoot = Fragment;
