/*
 * Fills a café with six weeks of past and an opened morning by calling the seeding steps one after
 * another on the same office. The second location gets its registers first, and both locations go
 * to seedHistory and, as bare IDs, to seedStaffHistory.
 */
import { exampleLocation } from "@/records/examples";
import { addDevice } from "../api/login";
import type { Office } from "../office/office";
import { exampleSecondLocation } from "./accounts";
import { seedDeliveries } from "./deliveries";
import { seedHistory } from "./history";
import { seedInvoices } from "./invoices";
import { seedLabeler } from "./labels";
import { openAccounts } from "./openAccounts";
import { addReaderRegisters } from "./readerRegisters";
import { seedSavedOrders } from "./savedOrders";
import { seedStaffHistory } from "./staffHistory";
import { startMorning } from "./startMorning";
import { seedStock } from "./stock";
import { seedPastCounts, seedPastIngredients } from "./stockHistory";

const WEEKS = 6;

/** Gives a quiet café its past and its morning, as `npm start` shows it. What it has already stays as it is. */
export function openCafe(office: Office): void {
  const locations = [exampleLocation, exampleSecondLocation];
  // Before the history, since seedSale picks a sale's register from the devices that its location
  // has by then.
  addMillRegisters(office);
  seedHistory(office, 7 * WEEKS, locations);
  seedPastCounts(office);
  seedStock(office);
  seedLabeler(office);
  startMorning(office);
  addReaderRegisters(office);
  seedSavedOrders(office);
  openAccounts(office);
  seedInvoices(office, WEEKS);
  seedPastIngredients(office);
  seedStaffHistory(
    office,
    7 * WEEKS,
    locations.map(({ ID }) => ID),
  );
  seedDeliveries(office);
}

function addMillRegisters(office: Office): void {
  const { ID } = exampleSecondLocation;
  // One device at this location, whatever its name, is enough for neither to be added.
  if (office.devices.find(({ LOCATION_ID }) => LOCATION_ID === ID)) return;
  for (const name of ["Mill Counter", "Mill Terrace"]) addDevice(office, ID, name);
}
