// The kinds of column and row that reports are made of. Money is a matter of the column, so that it never reaches a
// row's label: a payment type named 50 isn't fifty cents.
import type { TableColumn } from "@/ui/table/Table";
import { TABLE_CELL_ACCENTS, type TableCellAccent } from "@/ui/table/tableText";
import { sum } from "@/values/sum";

const { BOLD, SECONDARY, NEGATIVE, DOLLARS, PERCENTAGE, DATE, DATE_TIME } = TABLE_CELL_ACCENTS;

const kind =
  (...accents: TableCellAccent[]) =>
  (label: string, id: string, width = 150): TableColumn => ({ label, id, width, accents });

export const plain = kind();
export const money = kind(DOLLARS);
export const subtotal = kind(DOLLARS, BOLD);
/** Of the subtotal before it. */
export const part = kind(DOLLARS, SECONDARY);
export const deduction = kind(DOLLARS, NEGATIVE);
export const percentage = kind(PERCENTAGE);
export const date = kind(DATE);
export const dateTime = kind(DATE_TIME);

/** With two decimals at most. */
export const quantity = (label: string, id: string): TableColumn => ({
  ...plain(label, id),
  format: (value) => Number(Number(value ?? 0).toFixed(2)),
});

/** The column, showing what is worked out from the whole row. */
export const showing = <Row>(column: TableColumn, show: (row: Row) => unknown): TableColumn => ({
  ...column,
  format: (_, row) => show(row as Row),
});

/** To lay over a row. */
export const bold = { ACCENTS: [BOLD] };
export const secondary = { ACCENTS: [SECONDARY] };
export const negative = { ACCENTS: [NEGATIVE] };

/** Each of these figures, added up over the records. */
export const addUp = <Key extends string>(records: Partial<Record<NoInfer<Key>, number>>[], keys: readonly Key[]) =>
  Object.fromEntries(keys.map((key) => [key, sum(records.map((record) => record[key] ?? 0))]));
