/*
 * Turns a stored drawing into dots or commands and sends them to its printer. The kind decides the
 * way: slips and receipts go out through send, labels through labelDriver. A label whose view is
 * still in labelViews is drawn from it, and its picture is kept so that later attempts can do
 * without the view.
 */
import { logConsole } from "@/backoffice/log";
import type { Drawing, Labeler, NetworkPrinter, SlipPart } from "@/records/printers";
import { getStore } from "@/running";
import { drawLabel } from "../labels/drawLabel";
import { ItemLabel } from "../labels/ItemLabel";
import { formatLabeler, labelDriver } from "../labels/labelDriver";
import { labelViews } from "../labels/printLabel";
import { type Painter, PrintProblem, send } from "../printing/printJob";
import { pictureCommands, Slip } from "../printing/Slip";
import { parseTemplate } from "../templates/blocks";
import { PrintReceipt, RECEIPT_WIDTH } from "../templates/PrintReceipt";
import { DrawnLine, LINE_LAYOUT } from "./DrawnLine";
import { type Dots, toBytes, toText } from "./dots";
import { fetchPrinterImage } from "./snapshot";

/** Makes the picture first, and only then takes the printer's one connection. */
export const printDrawing: Painter = async (printer, drawing, keep) => {
  if (drawing.kind === "slip") return printSlip(printer, drawing.parts);
  if (drawing.kind === "receipt") return printReceipt(printer, drawing);
  const labeler = printer as Labeler;
  if (drawing.kind === "item label") {
    return printOnLabel(labeler, await drawLabel(labeler, <ItemLabel {...drawing.texts} />));
  }
  const { id, picture } = drawing;
  // The view wins over a kept picture: as long as it is there, each attempt draws it anew.
  if (!labelViews.has(id)) {
    if (!picture) throw new PrintProblem("the app was closed, please choose the label anew");
    return printOnLabel(labeler, { ...picture, bits: toBytes(atob(picture.bits)) });
  }
  const dots = await drawLabel(labeler, labelViews.get(id));
  // Kept before printing, so that a failure of the printer doesn't lose the picture. Its bits
  // become base64 text, which the branch above turns back.
  keep({ ...drawing, picture: { ...dots, bits: btoa(toText(dots.bits)) } });
  await printOnLabel(labeler, dots);
  // Reached only when printing succeeded; after a failure the view stays for the next attempt.
  labelViews.delete(id);
};

/** Where a picture can't be made, the rest of the slip is worth more than its letters. */
async function printSlip(printer: NetworkPrinter, parts: SlipPart[]) {
  // One failure ends the drawing for this slip: each further line could wait another 10 s for its
  // picture.
  let canDraw = true;
  let all = "";
  for (const { commands, line } of parts) {
    // A failed picture comes back as undefined, and the line falls to its own commands, with
    // question marks. A picture replaces those commands altogether, alignment included, which does
    // no harm as it fills all 576 dots.
    const picture = line && canDraw && (await fetchPrinterImage(<DrawnLine {...line} />, LINE_LAYOUT).catch(giveUp));
    all += picture ? pictureCommands(picture) : commands;
  }
  await send(printer, toBytes(all));

  function giveUp(failure: unknown) {
    canDraw = false;
    logConsole("A slip's letters can't be drawn", failure);
  }
}

/** The template is that of this moment: one that was broken may have been mended. */
async function printReceipt(printer: NetworkPrinter, { ticket, isReprint, ...of }: Drawing & { kind: "receipt" }) {
  const { receipts } = getStore()!.getState().receipt;
  const template = receipts.find(({ ID }) => ID === of.template);
  const tree = template && parseTemplate(template.CONTENT);
  // Nothing is drawn or sent without a tree; the message tells a deleted template from an
  // unreadable one.
  if (!tree)
    throw new PrintProblem(template ? `the template "${template.NAME}" can't be read` : "its template is gone");
  const view = <PrintReceipt receipt={tree} ticket={ticket} isReprint={isReprint} />;
  const dots = await fetchPrinterImage(view, { room: RECEIPT_WIDTH, scale: () => 2 });
  await send(printer, new Slip().picture(dots).cut().bytes);
}

const printOnLabel = (labeler: Labeler, dots: Dots) =>
  labelDriver.print(formatLabeler(labeler), dots, { size: labeler.LABEL_SIZE, autoCut: Boolean(labeler.AUTO_CUT) });
