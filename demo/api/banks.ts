// A store bank, from its template to its deposit.

import { type Call, Refusal, type Routes } from "../call";
import { bankTemplate, type OfficeBank, registersOf, withDrawers } from "../office/banks";
import { addDrawer, cashierOf, countOf, newEvent, unclosedDrawers } from "../office/cash";
import { FIRST_ID, findOwn, listOwn } from "../office/located";
import { correctEvent, eventOf, isNamedBy } from "./cash";
import { pageBelow } from "./paging";

const bankOf = (call: Call) => findOwn(call, call.office.banks);
const drawersOf = ({ office }: Call, bank: OfficeBank) => withDrawers(office, bank).cashDrawers;
/**
 * The bank is stored first and its drawers are joined to the stored row, so each route that saves
 * answers with both.
 */
const save = ({ office }: Call, bank: OfficeBank) => withDrawers(office, office.banks.put(bank));

export const bankRoutes: Routes = {
  "GET storebanks/templates": () => [bankTemplate],
  "GET storebanks/v2/bulk/:cursor": (call) =>
    pageBelow(listOwn(call, call.office.banks), call.param("cursor")).map((bank) => withDrawers(call.office, bank)),
  "GET storebanks/:id": (call) => withDrawers(call.office, bankOf(call)),

  "POST storebanks": (call) => {
    const { office, location } = call;
    // There is one template, and any other ID is refused before anything is written.
    if (call.number("TEMPLATE_ID") !== bankTemplate.ID) throw new Refusal("RECORD_NOT_FOUND");
    const registers = registersOf(office, location.ID);
    // One unclosed drawer on any of the location's registers refuses the whole bank. A shared
    // drawer has a null DEVICE_ID, matches no register and so blocks nothing. The check stands
    // before the loop, so a refusal leaves no half-made set of drawers.
    if (unclosedDrawers(call).some(({ DEVICE_ID }) => registers.some(({ ID }) => ID === DEVICE_ID))) {
      throw new Refusal("EXISTING_DRAWER");
    }
    // Taken before the loop because every drawer carries it as STORE_BANK_ID. The bank itself is
    // stored last, when its drawers already exist.
    const ID = office.db.next("bank", FIRST_ID);
    for (const register of registers) {
      addDrawer(office, {
        LOCATION_ID: location.ID,
        STORE_BANK_ID: ID,
        DEVICE_ID: register.ID,
        DEVICE_NAME: register.NAME,
      });
    }
    const dates = { DATE_OPEN: Date.now(), DATE_CLOSE: null };
    return save(call, {
      ID,
      LOCATION_ID: location.ID,
      ...dates,
      AMOUNT_DEPOSIT: null,
      TEMPLATE: bankTemplate,
      payins: [],
    });
  },
  /** Closes it. Its drawers are closed afterwards. */
  "PATCH storebanks/v2/:id": (call) => {
    const bank = bankOf(call);
    if (bank.DATE_CLOSE != null) throw new Refusal("STORE_BANK_CLOSED");
    // Drawers made with the bank have no DATE_OPEN until somebody counts their starting cash. A
    // drawer that is closed already still has its DATE_OPEN and passes.
    if (drawersOf(call, bank).some(({ DATE_OPEN }) => !DATE_OPEN)) throw new Refusal("CASH_DRAWER_NOT_OPEN");
    return save(call, { ...bank, DATE_CLOSE: Date.now() });
  },
  "POST storebanks/v2/deposit/:id": (call) => {
    const bank = bankOf(call);
    const DEPOSIT_EMPLOYEE_NAME = cashierOf(call)?.FULL_NAME ?? null;
    // The bank stands in one list with its drawers because the same rule holds for both: a single
    // missing DATE_CLOSE refuses the deposit.
    if ([bank, ...drawersOf(call, bank)].some(({ DATE_CLOSE }) => !DATE_CLOSE)) throw new Refusal("STORE_BANK_OPEN");
    return save(call, { ...bank, AMOUNT_DEPOSIT: countOf(call, "AMOUNT_DEPOSIT"), DEPOSIT_EMPLOYEE_NAME });
  },

  "POST storebanks/v2/event/:id": (call) => {
    const bank = bankOf(call);
    return save(call, { ...bank, payins: [...bank.payins, newEvent(call.office, eventOf(call))] });
  },
  "PATCH storebanks/v2/event/:id": (call) => {
    // The id in this path is an event's, not a bank's, so the bank is found through its payins.
    const bank = listOwn(call, call.office.banks).find(({ payins }) => payins.some(isNamedBy(call)));
    if (!bank) throw new Refusal("RECORD_NOT_FOUND");
    return save(call, { ...bank, payins: correctEvent(call, bank.payins) });
  },
};
