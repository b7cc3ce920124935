// One job for a receipt printer, in the ESC/POS commands that such printers understand.

import { type Dots, rowLength, toBytes, toText } from "../pictures/dots";

/** Rows of a picture that are sent at once: no printer has room for a whole receipt. */
const BAND = 256;

/** Characters in a line of normal width. */
const COLUMNS = 48;

interface Look {
  align?: "left" | "center" | "right";
  /** Twice as wide; twice as high. */
  wide?: boolean;
  tall?: boolean;
  bold?: boolean;
  underline?: boolean;
  /** What doesn't fit on its line goes on in the next one, indented by so many characters. */
  indent?: number;
}

export class Slip {
  /**
   * A character for each byte. The printer starts afresh, without the double-byte characters that some models begin
   * with, and with the letters of western Europe.
   */
  private commands = "\x1b@\x1c.\x1bt\x10";

  /** Prints the text and ends its line. */
  print(text: string, look: Look = {}): this {
    return this.add(wrap(printable(text), look.wide ? COLUMNS / 2 : COLUMNS, look.indent), look);
  }

  /** Blank lines. */
  feed(lines = 1): this {
    return this.add(Array(lines).fill(""));
  }

  /** A label on the left and its amount at the right edge. The amount is never cut: the label gives way. */
  row(label: string, amount: string, { bold, indent }: Pick<Look, "bold" | "indent"> = {}): this {
    const [first = "", ...more] = wrap(printable(label), COLUMNS - amount.length - 2, indent);
    return this.add([first.padEnd(COLUMNS - amount.length) + amount, ...more], { bold });
  }

  /** A line across the paper. */
  rule(): this {
    return this.print("-".repeat(COLUMNS));
  }

  /** In the middle of the paper, which is 576 dots wide. */
  picture(dots: Dots): this {
    const length = rowLength(dots);
    this.commands += "\x1ba\x01";
    for (let top = 0; top < dots.height; top += BAND) {
      const rows = Math.min(BAND, dots.height - top);
      this.commands += `\x1dv0\0${String.fromCharCode(length, 0, rows % 256, rows >> 8)}`;
      this.commands += toText(dots.bits.subarray(top * length, (top + rows) * length));
    }
    return this;
  }

  /** The paper is fed first, so that the knife meets what comes after the last line. */
  cut(): this {
    this.commands += "\x1dVB\0";
    return this;
  }

  openDrawer(): this {
    this.commands += "\x1bp\0\x19\xfa";
    return this;
  }

  get bytes(): Uint8Array {
    return toBytes(this.commands);
  }

  private add(lines: string[], look: Look = {}): this {
    const { align = "left", wide = false, tall = false, bold = false, underline = false } = look;
    const alignment = ["left", "center", "right"].indexOf(align);
    const size = (wide ? 0x10 : 0) + (tall ? 0x01 : 0);
    this.commands += String.fromCharCode(0x1b, 0x61, alignment, 0x1d, 0x21, size, 0x1b, 0x45, Number(bold));
    const text = lines.map((line) => `${line}\n`).join("");
    this.commands += underline ? `\x1b-\x01${text}\x1b-\0` : text;
    return this;
  }
}

/** Breaks at blanks, and only words longer than a line within them. */
function wrap(text: string, columns: number, indent = 0): string[] {
  return text.split("\n").flatMap((line) => {
    const lines: string[] = [];
    let rest = line;
    while (rest.length > columns) {
      const blank = rest.lastIndexOf(" ", columns);
      const end = blank > indent ? blank : columns;
      lines.push(rest.slice(0, end));
      rest = " ".repeat(indent) + rest.slice(end).trimStart();
    }
    return [...lines, rest];
  });
}

/** The bytes 0x80 to 0x9F of the page Windows-1252; those above are the characters' own numbers. */
const PAGE = "€ ‚ƒ„…†‡ˆ‰Š‹Œ Ž  ‘’“”•–—˜™š›œ žŸ";
/** Letters that aren't a plain one with an accent. */
const PLAIN: Record<string, string> = { Ł: "L", ł: "l", Đ: "D", đ: "d", ı: "i" };

/**
 * The text in the printer's letters, a character for each byte: ő becomes o, and what it doesn't know question marks, so
 * that "no 🥜" still makes the cook ask. Names and notes come from anybody: nothing in them may act as a command.
 */
const printable = (text: string): string => [...text.normalize("NFC")].map(toByte).join("");

function toByte(character: string): string {
  const code = character.codePointAt(0)!;
  if (code === 0x0a || (code >= 0x20 && code < 0x7f) || (code >= 0xa0 && code < 0x100)) return character;
  if (code < 0xa0 || JOINERS.includes(character)) return ""; // control characters
  if (PAGE.includes(character)) return String.fromCharCode(0x80 + PAGE.indexOf(character));
  const [letter = ""] = character.normalize("NFD");
  return PLAIN[letter] ?? (letter === character ? "?" : toByte(letter));
}

const JOINERS = "\u200d\ufe0f";
