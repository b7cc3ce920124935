import type { Office } from "../office/office";
import { seedDeliveries } from "./deliveries";
import { seedHistory } from "./history";
import { seedLabeler } from "./labels";
import { openAccounts } from "./openAccounts";
import { addReaderRegisters } from "./readerRegisters";
import { seedSavedOrders } from "./savedOrders";
import { seedStaffHistory } from "./staffHistory";
import { startMorning } from "./startMorning";
import { seedStock } from "./stock";

/** Gives a quiet café its past and its morning, as `npm start` shows it. What it has already stays as it is. */
export function openCafe(office: Office): void {
  seedStock(office);
  seedLabeler(office);
  seedHistory(office);
  startMorning(office);
  addReaderRegisters(office);
  seedSavedOrders(office);
  openAccounts(office);
  seedStaffHistory(office);
  seedDeliveries(office);
}
