// The store banks. A bank's drawers are drawers like any other, which name it.

import { exampleChecklists } from "@/records/examples/checklists";
import type { StoreBank, StoreBankTemplate } from "@/records/staff";
import type { OfficeEvent } from "./cash";
import type { Database } from "./database";
import type { Located } from "./located";
import type { Office } from "./office";

export type OfficeBank = Located<Omit<StoreBank, "cashDrawers" | "payins">> & { payins: OfficeEvent[] };

export const bankTables = (db: Database) => ({ banks: db.table<OfficeBank>("banks", []) });

const { ID: closing } = exampleChecklists.closing;
export const bankTemplate: StoreBankTemplate = {
  ID: 1,
  NAME: "Both Registers",
  DEPENDENCIES: [{ DEPENDEE: { ID: closing, UNIQUE_ID: `check_${closing}` } }],
};

/** The registers that get a drawer of a location's bank: its first two. */
export function registersOf({ devices }: Office, location: number) {
  const own = devices.filter(({ LOCATION_ID, STATUS }) => LOCATION_ID === location && Number(STATUS) === 1);
  return own.slice(0, 2);
}

export const withDrawers = ({ drawers }: Office, bank: OfficeBank) => ({
  ...bank,
  cashDrawers: drawers.filter(({ STORE_BANK_ID }) => STORE_BANK_ID === bank.ID),
});
