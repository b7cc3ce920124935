import type { ReceiptPrinter } from "@/records/printers";
import { type Choice, toChoices } from "@/ui/fields/choices";

/** Those in use first. A record may still name a deleted one, which often has the name of the one that replaced it. */
export function printerChoices(printers: ReceiptPrinter[]): Choice[] {
  const deleted = toChoices(printers.filter(({ DATE_ARCHIVED }) => DATE_ARCHIVED));
  return [
    ...toChoices(printers.filter(({ DATE_ARCHIVED }) => !DATE_ARCHIVED)),
    ...deleted.map(({ label, value }) => ({ label: `${label} (deleted)`, value })),
  ];
}
