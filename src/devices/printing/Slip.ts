// One job for a receipt printer, in the ESC/POS commands that such printers understand.

import type { SlipLine, SlipPart } from "@/records/printers";
import { onOneLine } from "@/values/text";
import { type Dots, rowLength, toBytes, toText } from "../pictures/dots";

/** Rows of a picture that are sent at once: no printer has room for a whole receipt. */
const BAND = 256;

/** Characters in a line of normal width. */
const COLUMNS = 48;

interface Look extends Omit<SlipLine, "text" | "amount"> {
  underline?: boolean;
  /** What doesn't fit on its line goes on in the next one, indented by so many characters. */
  indent?: number;
}

export class Slip {
  /**
   * The printer starts afresh, without the double-byte characters that some models begin with, and with the letters of
   * western Europe.
   */
  readonly parts: SlipPart[] = [{ commands: "\x1b@\x1c.\x1bt\x10" }];

  /** Prints a line, or several. A break within one is none: names come from anybody, and would forge the next line. */
  print(lines: string | string[], look: Look = {}): this {
    const columns = look.wide ? COLUMNS / 2 : COLUMNS;
    for (const line of [lines].flat()) {
      const text = onOneLine(line);
      this.add(wrap(printable(text), columns, look.indent), look, { text });
    }
    return this;
  }

  /** Blank lines. */
  feed(lines = 1): this {
    return this.add(Array(lines).fill(""));
  }

  /** A label on the left and its amount at the right edge. The amount is never cut: the label gives way. */
  row(label: string, amount: string, { bold, indent }: Pick<Look, "bold" | "indent"> = {}): this {
    const text = onOneLine(label);
    const [first = "", ...more] = wrap(printable(text), COLUMNS - amount.length - 2, indent);
    return this.add([first.padEnd(COLUMNS - amount.length) + amount, ...more], { bold }, { text, amount });
  }

  /** A line across the paper. */
  rule(): this {
    return this.print("-".repeat(COLUMNS));
  }

  /** In the middle of the paper, which is 576 dots wide. */
  picture(dots: Dots): this {
    return this.send(`\x1ba\x01${pictureCommands(dots)}`);
  }

  /** The paper is fed first, so that the knife meets what comes after the last line. */
  cut(): this {
    return this.send("\x1dVB\0");
  }

  openDrawer(): this {
    return this.send("\x1bp\0\x19\xfa");
  }

  /** With question marks for the letters that the printer lacks. */
  get bytes(): Uint8Array {
    return toBytes(this.parts.map(({ commands }) => commands).join(""));
  }

  private add(lines: string[], look: Look = {}, line: Pick<SlipLine, "text" | "amount"> = { text: "" }): this {
    const { align = "left", wide = false, tall = false, bold = false, underline = false } = look;
    const alignment = ["left", "center", "right"].indexOf(align);
    const size = (wide ? 0x10 : 0) + (tall ? 0x01 : 0);
    const style = String.fromCharCode(0x1b, 0x61, alignment, 0x1d, 0x21, size, 0x1b, 0x45, Number(bold));
    const text = lines.map((each) => `${each}\n`).join("");
    const commands = style + (underline ? `\x1b-\x01${text}\x1b-\0` : text);
    if (!isForeign(line.text)) return this.send(commands);
    this.parts.push({ commands, line: { ...line, align, wide, tall, bold } }, { commands: "" });
    return this;
  }

  private send(commands: string): this {
    this.parts.at(-1)!.commands += commands;
    return this;
  }
}

/** Band by band, at the alignment of the moment. */
export function pictureCommands(dots: Dots): string {
  const length = rowLength(dots);
  let commands = "";
  for (let top = 0; top < dots.height; top += BAND) {
    const rows = Math.min(BAND, dots.height - top);
    commands += `\x1dv0\0${String.fromCharCode(length, 0, rows % 256, rows >> 8)}`;
    commands += toText(dots.bits.subarray(top * length, (top + rows) * length));
  }
  return commands;
}

/** Breaks at blanks, and only words longer than a line within them. */
function wrap(text: string, columns: number, indent = 0): string[] {
  const lines: string[] = [];
  let rest = text;
  while (rest.length > columns) {
    const blank = rest.lastIndexOf(" ", columns);
    const end = blank > indent ? blank : columns;
    lines.push(rest.slice(0, end));
    rest = " ".repeat(indent) + rest.slice(end).trimStart();
  }
  return [...lines, rest];
}

/** The bytes 0x80 to 0x9F of the page Windows-1252; those above are the characters' own numbers. */
const PAGE = "€ ‚ƒ„…†‡ˆ‰Š‹Œ Ž  ‘’“”•–—˜™š›œ žŸ";
/** Letters that aren't a plain one with an accent. */
const PLAIN: Record<string, string> = { Ł: "L", ł: "l", Đ: "D", đ: "d", ı: "i" };

/** The text in the printer's letters, a character for each byte: ő becomes o, and what it doesn't know question marks. */
const printable = (text: string): string => [...text.normalize("NFC")].map((letter) => toByte(letter) ?? "?").join("");

/** Whether the printer lacks letters of it. */
const isForeign = (text: string): boolean => [...text.normalize("NFC")].some((letter) => toByte(letter) === null);

function toByte(character: string): string | null {
  const code = character.codePointAt(0)!;
  if ((code >= 0x20 && code < 0x7f) || (code >= 0xa0 && code < 0x100)) return character;
  if (code < 0xa0 || JOINERS.includes(character)) return "";
  if (PAGE.includes(character)) return String.fromCharCode(0x80 + PAGE.indexOf(character));
  const [letter = ""] = character.normalize("NFD");
  return PLAIN[letter] ?? (letter === character ? null : toByte(letter));
}

const JOINERS = "\u200d\ufe0f";
