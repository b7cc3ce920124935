import type { ReactNode } from "react";
import type { Labeler } from "@/records/printers";
import { type Dots, turn } from "../pictures/dots";
import { fetchPrinterImage } from "../pictures/snapshot";
import { findRoll, formatLabeler } from "./labelDriver";

/** Dots for a unit of the layout: at this scale letters of size 20 are 4 mm high. A small view grows up to the most. */
const USUAL = 2.4;
const MOST = 4;
/** Narrower than this, in units, lines break after every word; and so wide they may be along an endless roll. */
const NARROWEST = 200;
const ALONG_ENDLESS = 400;

/** The view as large as it fits on this printer's labels, and turned where that is wanted. */
export async function drawLabel(labeler: Labeler, view: ReactNode): Promise<Dots> {
  const roll = findRoll(formatLabeler(labeler), labeler.LABEL_SIZE);
  const along = roll.rows || Number.POSITIVE_INFINITY;
  const [wide, high] = labeler.ROTATE_LABEL ? [along, roll.dots] : [roll.dots, along];
  // On a low label the view shrinks anyway, and its lines may be that much longer.
  const units = Math.max(wide / USUAL, (wide / high) * 150, NARROWEST);
  const dots = await fetchPrinterImage(view, {
    room: Number.isFinite(units) ? Math.round(units) : ALONG_ENDLESS,
    scale: ({ width, height }) => Math.min(wide / width, high / height, MOST),
  });
  return labeler.ROTATE_LABEL ? turn(dots) : dots;
}
