/*
 * Converts a zone between its record and the texts of a form, and checks those texts. The list
 * `amounts` drives both directions and the schema, so an entry added there gets its value, its
 * rule and its field in the record.
 */
import { object, string } from "yup";
import type { ZoneFields } from "@/backoffice/delivery";
import type { DeliveryZone } from "@/records/delivery";
import { TOO_MUCH } from "@/ui/fields/isBarcode";
import { decimalToDollars, isTooMuch, toDollars } from "@/values/money";

/** The amounts of a zone, in the form's order. `called` is how the messages name one. */
export const amounts = [
  { name: "min", key: "MIN_ORDER", label: "Minimum order", placeholder: "2.50" },
  { name: "fee", key: "DELIVERY_FEE", label: "Delivery fee", placeholder: "2.50" },
  { name: "feeMile", key: "DELIVERY_FEE_MILE", label: "Delivery fee per mile", placeholder: "2.50" },
  {
    name: "mile_comp",
    key: "MILE_COMPENSATION",
    label: "Compensation per Mile",
    called: "Compensation per Mile order",
    placeholder: "0",
  },
  { name: "driver_comp", key: "DELIVERY_COMPENSATION", label: "Compensation per Delivery", placeholder: "1.50" },
] as const;

type Amount = (typeof amounts)[number];
export type ZoneValues = Record<"name" | Amount["name"], string> & { enabled: 0 | 1 };

/**
 * Builds an object with one entry for each amount, keyed by form name or by record key: "name"
 * gives `min`, `fee` and so on, "key" gives `MIN_ORDER`, `DELIVERY_FEE`.
 */
const each = <Key extends "name" | "key", Value>(by: Key, value: (amount: Amount) => Value) =>
  Object.fromEntries(amounts.map((amount) => [amount[by], value(amount)])) as Record<Amount[Key], Value>;

const withoutBlanks = (text = "") => text.replace(/\s/g, "");

export const zoneSchema = object({
  name: string().required("Zone name is required"),
  ...each("name", (amount) => {
    const called = "called" in amount ? amount.called : amount.label;
    // An empty text passes, leaving the complaint to `required`. A single blank fails, as nothing
    // is left of it to match; "1e3" and "$2" fail too.
    const isNumber = (text?: string) => !text || /^[-+]?(\d+\.?\d*|\.\d+)$/.test(withoutBlanks(text));
    return string()
      .required(`${called} is required`)
      .test("limit", TOO_MUCH, (text) => !isTooMuch(decimalToDollars(text)))
      .test("number", `${called} has to be a number`, isNumber);
  }),
});

/**
 * Without a zone the amounts start empty and the zone enabled.
 */
export const toZoneValues = (zone?: DeliveryZone): ZoneValues => ({
  name: zone?.NAME ?? "",
  enabled: !zone || zone.ENABLED ? 1 : 0,
  ...each("name", ({ key }) => (zone ? toDollars(zone[key]) : "")),
});

/**
 * Blanks are removed as in the number check: "1 250" becomes "1250" and is saved as 125000.
 */
export const toZoneFields = (values: ZoneValues): ZoneFields => ({
  NAME: values.name,
  ENABLED: values.enabled,
  ...each("key", ({ name }) => decimalToDollars(withoutBlanks(values[name]))),
});
