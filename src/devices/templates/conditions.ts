import { objectDot } from "@/values/lists";
import { type Block, type Condition, type Context, listOf } from "./blocks";

/** Whether a block is drawn. */
export const passesConditions = ({ CONDITIONS }: Block, context: Context): boolean =>
  listOf<Condition>(CONDITIONS).every(({ KEY = "", OPERATOR = "", VALUE }) => {
    const own = OPERATOR === "SET" ? objectDot(context, String(KEY)) : context[KEY];
    const values = Array.isArray(VALUE) ? VALUE : [VALUE];
    return !values.some((value) => failsWhen.get(OPERATOR)?.(own as number, value));
  });

/**
 * When a block is left out, which is not the opposite of when it stays: what is missing, or no number, is neither
 * greater nor less than anything. Texts and null are compared as the language does.
 */
const failsWhen = new Map<string, (own: number, value: number) => boolean>([
  ["<", (own, value) => own >= value],
  ["<=", (own, value) => own > value],
  [">", (own, value) => own <= value],
  [">=", (own, value) => own < value],
  ["!=", (own, value) => own === value],
  ["=", (own, value) => own !== value],
  ["NULL", (own) => own !== null],
  ["SET", (own: unknown) => own === null || own === "" || (Array.isArray(own) && own.length === 0)],
]);
