import { dayjs } from "@/values/dates";
import { toDollars } from "@/values/money";
import { onOneLine } from "@/values/text";
import { type Block, type Context, listOf, type TextSettings } from "./blocks";

type Format = NonNullable<TextSettings["FORMAT"]>[number];

/** A block's text with its placeholders filled in, in one pass: what a customer has typed is never taken for one. */
export function blockText({ TEXT, CONTENT }: Block, context: Context): string {
  const text = String(TEXT?.CONTENT || CONTENT || "");
  if (!TEXT) return text;
  const formats = listOf<Format>(TEXT.FORMAT);
  return text.replace(/\{\{([^{}]*)\}\}/g, (placeholder, key: string) => {
    const value = context[key];
    if (value !== null && typeof value !== "string" && typeof value !== "number") return placeholder;
    const format = formats.find(({ KEY }) => KEY === key);
    if (format?.TYPE === "DOLLARS") return `$${toDollars(value)}`;
    if (format?.TYPE === "DATE") return value ? dayjs(value).format(format.CONTENT) : "";
    const text = String(value || "");
    return key === "INSTRUCTIONS" ? text : onOneLine(text); // those are the café's own
  });
}
