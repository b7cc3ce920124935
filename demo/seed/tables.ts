/*
 * Makes five tables with IDs from 1, so index 1 is table 2.
 */
import type { DiningTable } from "@/records/tables";

export const exampleTables: DiningTable[] = ["Window 1", "Window 2", "Bench", "Terrace 1", "Terrace 2"].map(
  (NAME, at) => ({ ID: at + 1, UNIQUE_ID: `table_example${at + 1}`, NAME }),
);
