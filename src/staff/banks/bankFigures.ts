import type { ChecklistInstance } from "@/records/checklists";
import type { Cents } from "@/records/common";
import type { CashDrawer, StoreBank } from "@/records/staff";
import { sumOf } from "@/values/sum";
import { depositOf, totalOf } from "../cash/cashFigures";

export const nameOf = ({ DEVICE_NAME }: CashDrawer): string => DEVICE_NAME || "Location Drawer";

export const unopenedOf = ({ cashDrawers }: StoreBank) => cashDrawers.filter(({ DATE_OPEN }) => DATE_OPEN == null);
export const unclosedOf = ({ cashDrawers }: StoreBank) => cashDrawers.filter(({ DATE_CLOSE }) => DATE_CLOSE == null);

/** Its stage: the drawers are opened, the bank is closed, then the drawers, and last the deposit is recorded. */
export function getBankStatus(bank: StoreBank): string {
  if (bank.DATE_CLOSE == null) return unopenedOf(bank).length ? "To Open" : "Open";
  if (unclosedOf(bank).length) return "To Close";
  return bank.AMOUNT_DEPOSIT == null ? "Deposit Needed " : "Closed";
}

const calculateExpectedDeposit = (bank: StoreBank): Cents =>
  totalOf(bank.payins) + sumOf(bank.cashDrawers, (drawer) => depositOf(drawer, bank));

/** Above 0: more was deposited than expected. */
export const calculateDepositDifferential = (bank: StoreBank): Cents | null =>
  bank.AMOUNT_DEPOSIT == null ? null : bank.AMOUNT_DEPOSIT - calculateExpectedDeposit(bank);

export function getDepositDifferentialColor(differential: Cents, isSelected: boolean): string {
  if (differential < 0) return "red";
  if (differential > 0) return isSelected ? "lime" : "green";
  return isSelected ? "white" : "black";
}

/** The checklists that have to be done before it closes. */
export const checklistsOf = ({ TEMPLATE }: StoreBank): number[] =>
  (TEMPLATE?.DEPENDENCIES ?? []).flatMap(({ DEPENDEE }) =>
    DEPENDEE.UNIQUE_ID.startsWith("check_") ? DEPENDEE.ID : [],
  );

/** The first of them whose newest run is open. One that was archived can't be completed, and holds nothing up. */
export const findOpenRun = (bank: StoreBank, runs: ChecklistInstance[]): ChecklistInstance | undefined =>
  checklistsOf(bank)
    .map((checklist) =>
      runs
        .filter(({ CHECKLIST_ID, DATE_ARCHIVED }) => CHECKLIST_ID === checklist && !DATE_ARCHIVED)
        .sort((a, b) => (b.DATE_START_BY ?? 0) - (a.DATE_START_BY ?? 0))
        .at(0),
    )
    .find((newest) => newest && newest.DATE_END == null);
