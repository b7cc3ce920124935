// A back office that sends each record as sparsely as its definition allows. The café's own one is kinder than what the app
// may count on: it always sends every field, and numbers as numbers.

import { DAY, HOUR } from "@/records/common";
import { exampleLocation } from "@/records/examples";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, examplePaidTicket } from "@/records/examples/tickets";
import type { Employee } from "@/records/shop";
import { addDrawer } from "./office/cash";
import type { Office } from "./office/office";
import { alternatives, definitions, type Field, resolve, type Type } from "./records";
import { regulars } from "./seed/customers";
import { newCard } from "./seed/staff";

interface Definition {
  name: string;
  fields: Map<string, Field>;
  /** The record may hold more than it names. */
  isOpen: boolean;
}

/** What a back office needn't tell, though it says something. The app finds another way, or does without. */
const UNTOLD: Record<string, string[]> = {
  Batch: ["DATE_SENT", "DATE_COMPLETED"],
  Employee: ["PERMISSIONS"],
  LineItem: ["CART_ID"],
  Location: ["TIMEZONE", "ICON"],
};

/** Lists that it leaves out where they are empty. */
const LEFT_OUT = ["SELECTIONS", "PAYMENTS", "INVOICES"];

/** The records as the app's types define them. */
function readDefinitions(): Definition[] {
  const isTelling = ({ fields }: Definition) =>
    fields.has("ID") || [...fields.values()].filter(({ isOptional }) => !isOptional).length > 2;
  return [...definitions()]
    .flatMap(([name, { file, text }]) => {
      // A report is no record, and may lack any part.
      if (!/^(export )?interface/m.test(text) || ["reports.ts", "requests.md"].includes(file)) return [];
      const type = resolve({ is: "named", name });
      return type.is === "record" ? [{ name, fields: type.fields, isOpen: !!type.others }] : [];
    })
    .filter(isTelling);
}

/** Of records with the same fields. */
const found = new Map<string, Definition | undefined>();
let telling: Definition[] | undefined;

/**
 * The definition that the record meets, and that names most of its fields and the fewest others. One that names less than
 * half of them is of something else.
 */
function definitionOf(record: object): Definition | undefined {
  const keys = Object.keys(record);
  const kind = keys.join();
  if (!found.has(kind)) {
    telling ??= readDefinitions();
    const fits = ({ fields }: Definition) =>
      [...fields].every(([name, { isOptional }]) => isOptional || name in record);
    const named = ({ fields }: Definition) => keys.filter((key) => fields.has(key)).length;
    const [best] = telling
      .filter((definition) => fits(definition) && named(definition) * 2 >= keys.length)
      .sort((a, b) => named(b) - named(a) || a.fields.size - b.fields.size);
    found.set(kind, best);
  }
  return found.get(kind);
}

/** A zero says something: nothing is left of a product. */
const isEmpty = (value: unknown) => value == null || value === "" || (Array.isArray(value) && value.length === 0);

/** Null for an empty list. A ticket whose lines were null would be one that is told without them. */
export const emptyAsNull = (name: string, value: unknown): unknown =>
  Array.isArray(value) && value.length === 0 && name !== "ITEMS" ? null : value;

/**
 * The same reply without what it may leave out and what no definition names, and with null for an empty list and for the
 * name that nobody has typed.
 */
export function makePlain<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.map(makePlain) as Value;
  if (typeof value !== "object" || value === null) return value;
  if ("state" in value && "payload" in value) return value; // of a register, for its display: relayed as it came
  const definition = definitionOf(value);
  const plain = Object.entries(value).flatMap(([name, field]): [string, unknown][] => {
    if (!definition) return [[name, emptyAsNull(name, makePlain(field))]];
    const known = definition.fields.get(name);
    if (!known && !definition.isOpen) return [];
    if (UNTOLD[definition.name]?.includes(name)) return [];
    const kinds = known ? alternatives(known.type) : [];
    const mayBe = (kind: Type["is"]) =>
      kinds.some((each) => each.is === kind || (each.is === "value" && typeof each.value === kind));
    if (isEmpty(field)) {
      if (LEFT_OUT.includes(name)) return [];
      if ((mayBe("list") && name !== "ITEMS") || name.endsWith("NAME")) return [[name, null]];
      if (known?.isOptional) return [];
      return [[name, mayBe("null") ? null : field]];
    }
    return [[name, mayBe("string") && typeof field === "number" ? String(field) : makePlain(field)]];
  });
  return Object.fromEntries(plain) as Value;
}

const GONE = 999_999;
const LONG = "手冲咖啡 ".repeat(20);
const { mug } = exampleProducts;

/** What other systems have left on many a menu: a product without name and lists, and one of a category that is gone. */
export function addOddProducts({ products }: Office): void {
  const unsold = { ...mug, BARCODE: null, SEQ: 0 };
  products.put({ ...unsold, ID: 900_001, NAME: "", CUSTOMIZATIONS: [], PRODUCT_DISCOUNTS: [], TAX_RATES: [] });
  products.put({ ...unsold, ID: 900_002, NAME: LONG, CATEGORY_ID: GONE });
}

/** Old sales whose register, cashier, order type and customer have been deleted since, and a patron with a long name. */
export function addOddSales(office: Office): void {
  const time = Date.now() - 60 * DAY;
  for (const [at, NAME] of ["", LONG].entries()) {
    const line = exampleLine(mug, { NAME, OBJECT_ID: NAME ? GONE : mug.ID, SELECTIONS: [], TAX_RATES: [] });
    const gone = { DEVICE_ID: GONE, EMPLOYEE_ID: GONE, TICKET_TYPE_ID: GONE, ACCOUNT_ID: GONE };
    const nameless = { DEVICE_NAME: null, EMPLOYEE_NAME: null, TICKET_TYPE_NAME: null, TICKET_TYPE_TYPE: null };
    const ticket = examplePaidTicket({ ID: 900_001 + at, NAME, ITEMS: [line], DATE_SENT: time, ...gone, ...nameless });
    const PAYMENT_INTENT = { ...ticket.PAYMENT_INTENT, DATE_CREATED: time, DATE_PAYED: time, DATE_CAPTURED: time };
    office.tickets.put({ ...ticket, PAYMENT_INTENT, BATCHES: [], DATE_COMPLETED: time, DATE_CLOSED: time });
  }
  office.patrons.put({ ...regulars[0]!, ID: 900_003, FULL_NAME: LONG, PHONE: "", EMAIL: null, ACCOUNT_ID: 900_003 });
}

/**
 * Two employees, one without name and role and one whose role has been deleted. Both are on shift, drive, carry a bank and
 * have paid in tips. A third has left, but not their open time card.
 */
export function addOddStaff(office: Office): void {
  const { ID: LOCATION_ID } = exampleLocation;
  const now = Date.now();
  for (const [at, FULL_NAME] of ["", LONG, "Left Long Ago"].entries()) {
    const ID = 900_001 + at;
    const role = { ID: GONE + at, ROLE_ID: GONE, ROLE_NAME: "", RATE: 0 };
    const EMPLOYEE_ROLES = FULL_NAME ? [role] : [];
    const employee: Employee = { ID, FULL_NAME, PIN: `900${at + 1}`, EMPLOYEE_ROLES, PERMISSIONS: ["GONE_FULL"] };
    if (at < 2) office.employees.put(employee);
    const card = newCard(ID, employee, now - HOUR, role);
    office.timesheets.put({ ...card, BREAKS: [], LOCATION_ID, DELIVERY: 1 });
    addDrawer(office, { ID, LOCATION_ID, EMPLOYEE_ID: ID, EMPLOYEE_NAME: FULL_NAME, DATE_OPEN: now - HOUR });
    const bucket = { ID, LOCATION_ID, AMOUNT: 500, DEVICE_NAME: null, DATE_CREATED: now, STORE_BANK_ID: null };
    office.tipBuckets.put({ ...bucket, EMPLOYEE_NAME: FULL_NAME });
  }
}
