import type { PaymentSource } from "@/records/checkout";
import type { Cents } from "@/records/common";
import { CUSTOM_PRODUCT_TYPE } from "@/records/lineTypes";
import type { AutoGratuityRule, Product } from "@/records/menu";
import type { LineItem } from "@/records/tickets";
import { roundCents } from "@/values/money";
import { sumOf } from "@/values/sum";
import { fetchCustomLineItem } from "./lines";
import { findCategories, productIdOf } from "./menuProducts";
import { quantityOf } from "./rollUp";

/** The `OBJECT_ID` of an automatic gratuity's line. */
const AUTO_FEE_OBJECT_ID = -98;

export const fetchGratuityLine = (gratuity: Cents): LineItem =>
  fetchCustomLineItem(gratuity, "Auto-Gratuity", "TIP", {
    OBJECT_ID: AUTO_FEE_OBJECT_ID,
    AMOUNT_FEES: 0,
    NOTES: "Auto-Gratuity",
  });

export const isAutoGratuity = (line: Pick<LineItem, "TYPE" | "NAME">): boolean =>
  line.TYPE === "TIP" && line.NAME === "Auto-Gratuity";

/**
 * The gratuity that the location's rules put on a cart: percentages are taken of all its lines, fees too. What has been
 * paid counts no more.
 */
export function getAutoGratuity(
  rules: AutoGratuityRule[] | null | undefined,
  items: LineItem[],
  products: Product[],
): Cents {
  const open = items.filter((line) => !line.DATE_PAYED);
  const active = (rules ?? []).filter((rule) => Number(rule.ENABLED ?? 1) !== 0);
  return sumGratuities(active, open, sumOf(open, amountOf), findCategories(products));
}

/** The lines that checkout has added, with this gratuity in place of the one among them, if there is one. */
export const withNewGratuity = (items: LineItem[], gratuity: Cents): LineItem[] =>
  items.flatMap((line) => {
    if (!isAutoGratuity(line) || line.AMOUNT === gratuity) return line;
    return gratuity > 0 ? { ...line, AMOUNT: gratuity, TOTAL: gratuity } : [];
  });

/** What earlier payments of a split checkout have carried of the automatic gratuity. */
export const getPaidAutoGratuity = (sources: Pick<PaymentSource, "ITEMS">[]): Cents =>
  sumOf(sources, (source) => source.ITEMS?.find(isAutoGratuity)?.AMOUNT);

/** The gratuity of lines that name their category themselves. Percentages are taken of the goods alone. */
export function getGratuityOfLines(
  rules: AutoGratuityRule[] | null | undefined,
  items: (LineItem & { CATEGORY_ID?: number })[],
): Cents {
  const active = (rules ?? []).filter((rule) => rule.ENABLED === 1 && RULE_TYPES.includes(rule.TYPE));
  return sumGratuities(active, items, sumOf(items.filter(isGoods), amountOf), (line) => line.CATEGORY_ID);
}

const RULE_TYPES = ["ALL", "PRODUCT", "CATEGORY"];

/** Every rule that its lines bring over the threshold adds its gratuity. */
function sumGratuities<Line extends LineItem>(
  rules: AutoGratuityRule[],
  items: Line[],
  base: Cents,
  categoryOf: (line: Line) => number | undefined,
): Cents {
  let total = 0;
  for (const rule of rules) {
    const counted = items.filter((line) => isCounted(rule, line, categoryOf));
    if (sumOf(counted, rule.IS_COUNT ? quantityOf : amountOf) < rule.THRESHOLD) continue;
    total += roundCents(rule.IS_PERCENT ? (base * rule.GRATUITY_AMOUNT) / 100 : rule.GRATUITY_AMOUNT);
  }
  return total;
}

function isCounted<Line extends LineItem>(
  rule: AutoGratuityRule,
  line: Line,
  categoryOf: (line: Line) => number | undefined,
): boolean {
  if (rule.TYPE === "ALL") return isGoods(line);
  if (line.TYPE !== "PRODUCT") return false;
  if (rule.TYPE === "PRODUCT") return Boolean(rule.PRODUCTS?.some((entry) => entry.PRODUCT_ID === productIdOf(line)));
  return rule.TYPE === "CATEGORY" && Boolean(rule.CATEGORIES?.some((entry) => entry.CATEGORY_ID === categoryOf(line)));
}

const isGoods = (line: LineItem) => line.TYPE === "PRODUCT" || line.TYPE === CUSTOM_PRODUCT_TYPE;

const amountOf = (line: LineItem) => line.AMOUNT;
