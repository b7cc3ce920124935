import type { ReactNode } from "react";
import type { Labeler } from "@/records/printers";
import { randomString } from "@/values/ids";
import { type PrintJob, startDrawing } from "../printing/printJob";

/** The views of the labels that haven't come out yet. */
export const labelViews = new Map<string, ReactNode>();

/**
 * Prints any view on a label, as large as it fits; its pictures are `PrintedPicture`s. A printer's labels come out in
 * the order asked for. One that doesn't is told by a notice, which calls it `what`.
 */
export function printLabel(labeler: Labeler, view: ReactNode, what = "a label"): PrintJob {
  const id = randomString(24);
  labelViews.set(id, view);
  return startDrawing(labeler, { kind: "view", id }, what);
}
