/*
 * Has the library itself lay white behind the picture.
 */
import type { OnWhite } from "./photos";

export const renderOnWhite: OnWhite = (editor, size) =>
  editor.extent({ ...size, backgroundColor: "white" }).renderAsync();
