import { isRecord } from "@/values/isRecord";

// A receipt template is a tree of blocks, designed at the back office. Any field may be missing, or hold nonsense.

export interface Block {
  /**
   * "TEXT", "IMAGE", "ROW", "CONTAINER", "NEW_LINE"; "LINE_ITEMS", "SELECTIONS", "OPTIONS" and "PAYMENTS" repeat
   * themselves. Any other is a plain box; the root's names the kind of template.
   */
  TYPE?: string;
  CHILDREN?: Block[];
  /** All have to pass. */
  CONDITIONS?: Condition[];
  DIRECTION?: string;
  FLEX?: unknown;
  /** The alignments make it neither grow nor shrink. */
  SHRINK?: unknown;
  /** One whole number, or four: top, right, bottom, left. A border needs all four. */
  PADDING?: string;
  MARGIN?: string;
  BORDER?: string;
  RADIUS?: string;
  BACKGROUND?: string;
  /** Flexbox's words, in capitals. */
  VERTICAL_ALIGN?: string;
  HORIZONTAL_ALIGN?: string;
  /** What stands between the groups of "SELECTIONS". */
  JOIN?: Block;
  TEXT?: TextSettings;
  /** The text where `TEXT` has none. */
  CONTENT?: string;
  IMAGE?: { SOURCE?: string; WIDTH?: number | string; HEIGHT?: number | string };
}

export interface TextSettings {
  /** With placeholders, as in "#{{TICKET_NUMBER}}". */
  CONTENT?: string;
  FONT_SIZE?: number;
  FONT_WEIGHT?: string;
  TEXT_ALIGN?: string;
  /** "DOLLARS", or "DATE" with its pattern. */
  FORMAT?: { KEY?: string; TYPE?: string; CONTENT?: string }[];
}

export interface Condition {
  KEY?: string;
  OPERATOR?: string;
  /** One, or a list. */
  VALUE?: unknown;
}

/** What placeholders and conditions can name: the ticket's fields, or only those of a repeated element. */
export type Context = Record<string, unknown>;

/** Null: it is no tree of blocks. */
export function parseTemplate(content: string): Block | null {
  try {
    const tree: unknown = JSON.parse(content);
    return isRecord(tree) ? tree : null;
  } catch {
    return null;
  }
}

/** The records of what should be a list of them. */
export const listOf = <Item = Context>(list: Item[] | unknown): Item[] =>
  Array.isArray(list) ? (list.filter(isRecord) as Item[]) : [];
