import type { Cents } from "@/records/common";
import { CUSTOM_PRODUCT_TYPE } from "@/records/lineTypes";
import type { TaxRate } from "@/records/menu";
import type { LineItem } from "@/records/tickets";
import { decimalToDollars, roundCents, toDollars } from "@/values/money";
import { sumOf } from "@/values/sum";
import { fetchLineItem } from "./lines";
import { quantityOf } from "./rollUp";

// An item sold at a typed price: what its form starts with, shows while it is filled in, and becomes.

export interface CustomItemForm {
  name: string;
  price: string;
  quantity: string;
  /** Only shown. */
  total: string;
  /** Only shown. */
  tax: string;
  enableTax: boolean;
}

/** An empty form, or that of a line in the cart: its full price, before discounts and with its included taxes. */
export function startCustomItem(line: LineItem | null): CustomItemForm {
  if (!line) return { name: "", price: "", quantity: "1", total: "", tax: "", enableTax: true };
  const taxes = line.SELECTIONS.flatMap((selection) => selection.TAX_RATES ?? []);
  const included = sumOf(taxes, (rate) => rate.AMOUNT_ADJUSTED);
  const price = (line.AMOUNT + line.AMOUNT_DISCOUNT) / quantityOf(line) + included;
  return {
    name: line.NAME,
    price: toDollars(price),
    quantity: String(quantityOf(line)),
    total: toDollars(price * quantityOf(line)),
    tax: toDollars(line.AMOUNT_TAX),
    enableTax: line.AMOUNT_TAX !== 0 || taxes.length > 0, // a discount may have taken the tax to 0
  };
}

type Typed = Pick<CustomItemForm, "price" | "quantity" | "enableTax">;

/** The subtotal and tax to show. `rate` is the sum of the location's default rates, in percent. */
export function previewCustomItem(form: Typed, rate: number): Pick<CustomItemForm, "total" | "tax"> {
  const subtotal = roundCents(decimalToDollars(form.price) * Number(form.quantity));
  return { total: toDollars(subtotal), tax: toDollars(form.enableTax ? taxOf(subtotal, rate) : 0) };
}

interface CustomItem {
  price: Cents;
  name: string;
  /** More than 0: the item is taxed. */
  tax: Cents;
  quantity: number;
}

/** What was typed, as it will be sold. Null while the price is no number. */
export function readCustomItem(form: Typed & Pick<CustomItemForm, "name">, rate: number): CustomItem | null {
  const price = decimalToDollars(form.price);
  if (!form.price || !Number.isFinite(price)) return null;
  const quantity = Math.max(Number.parseInt(form.quantity, 10) || 1, 1);
  const tax = form.enableTax ? taxOf(price * quantity, rate) : 0;
  return { price, name: form.name || "Custom Priced Item", tax, quantity };
}

/** The line to put into the cart, in the place of the one that was edited. */
export function buildCustomItem(
  { price, name, tax, quantity }: CustomItem,
  defaultRates: TaxRate[],
  edited: LineItem | null,
): LineItem {
  const line = fetchLineItem({
    product: { ID: null, NAME: name, LOGO: null, PRICE: price },
    rates: tax > 0 ? defaultRates : [],
    quantity,
    notes: "",
    TYPE: CUSTOM_PRODUCT_TYPE,
  });
  return edited ? { ...line, ID: edited.ID } : line;
}

const taxOf = (amount: Cents, rate: number) => roundCents((amount * rate) / 100);
