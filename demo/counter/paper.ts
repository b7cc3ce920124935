// Reads what a receipt printer is sent (the ESC/POS commands) and shows the paper that would come out of it.

const COLUMNS = 48;
/**
 * At 12 dots a column, a picture 576 dots wide fills all 48 columns.
 */
const DOTS_PER_COLUMN = 12;

/**
 * One piece of paper or one label, as its consumer gets it. CUT tells whether a cutter ended it,
 * and DRAWER counts the pulses sent to the cash drawer since the strip before.
 */
export interface Strip {
  HTML: string;
  TEXT: string;
  CUT: boolean;
  DRAWER: number;
}

const plain = { align: "left", bold: false, underline: false, italic: false, reverse: false, width: 1, height: 1 };
type Style = typeof plain;

/** The paper of one connection. Whatever was printed since the last cut comes with `end`. */
export function makePaper(onStrip: (strip: Strip) => void) {
  // Bytes received but not yet run. A command can be split between two writes, so its beginning
  // waits here for the rest.
  let rest = Buffer.alloc(0);
  let style = { ...plain };
  let page = CODE_PAGE_437;
  let drawer = 0;
  let lines: { html: string; text: string; picture?: Picture }[] = [];
  let line = { html: "", text: "", columns: 0 };
  let stored = "";

  const endLine = () => {
    const { align, height } = style;
    lines.push({ html: `<p class="${align}" style="--h:${height}">${line.html}</p>`, text: line.text });
    line = { html: "", text: "", columns: 0 };
  };
  // Hands over what has gathered and starts anew, while style and code page carry on. Blank paper
  // is dropped, so a second cut in a row yields nothing, but a drawer pulse is reported even
  // without any text.
  const endStrip = (CUT: boolean) => {
    if (line.text) endLine();
    const TEXT = lines.map(({ text }) => text).join("\n");
    const HTML = lines.map(({ html, picture }) => (picture ? image(picture) : html)).join("");
    if (TEXT.trim() || drawer) onStrip({ HTML, TEXT, CUT, DRAWER: drawer });
    lines = [];
    drawer = 0;
  };
  const print = (text: string) => {
    // A line that is full goes on in the next, as on paper.
    for (let left = [...text]; left.length; ) {
      // Counts characters, not columns: with 45 columns taken and double width, one more fits. A
      // full line is ended when more text comes, so 48 characters and then a line feed make one
      // line, not two. A fresh line has room for at least 3 characters even at the greatest width,
      // 16, so the loop ends.
      const room = Math.floor((COLUMNS - line.columns) / style.width);
      if (room <= 0) {
        endLine();
        continue;
      }
      const part = left.splice(0, room).join("");
      line.html += span(part, style);
      line.text += part;
      line.columns += part.length * style.width;
    }
  };
  /** Bands that follow each other are one picture. */
  const printImage = (width: number, bits: Buffer) => {
    const last = lines.at(-1)?.picture;
    if (last?.width === width) last.bands.push(bits);
    else lines.push({ html: "", text: "[picture]", picture: { width, align: style.align, bands: [bits] } });
  };

  /** Runs the command at the start of `bytes` and answers with its length; 0: the rest of it hasn't come yet. */
  const run = (bytes: Buffer): number => {
    // Missing bytes read as 0. A length worked out from a command that is still incomplete
    // therefore exceeds what is there, and `whole` answers 0 before any action has run.
    const at = (index: number) => bytes[index] ?? 0;
    const word = (index: number) => at(index) + at(index + 1) * 256;
    const whole = (length: number, action: () => void = () => {}) => {
      if (bytes.length < length) return 0;
      action();
      return length;
    };
    const name = String.fromCharCode(at(1));

    switch (at(0)) {
      case 0x0a:
        return whole(1, endLine);
      case 0x09:
        // Fills up to the next multiple of eight: from column 10 it prints 6 spaces, from column 8
        // a full 8.
        return whole(1, () => print(" ".repeat(8 - (line.columns % 8))));
      case 0x0d:
        return 1;
      case 0x10: // real-time commands: only the drawer's shows
        return at(1) === 0x14 ? whole(5, () => void drawer++) : whole(3);
      case 0x1c:
        return whole(name === "p" ? 4 : name === "!" ? 3 : 2);
      case 0x1b:
        if (bytes.length < 2) return 0;
        if (name === "@") return whole(2, () => void Object.assign(style, plain));
        if (name === "i" || name === "m") return whole(2, () => endStrip(true));
        if (name === "p") return whole(5, () => void drawer++);
        // Column graphics are skipped, not shown, but their length must be right or their dots
        // would be read as commands. Modes above 1 send 3 bytes a column: 100 columns make 5 + 300
        // bytes.
        if (name === "*") return whole(5 + word(3) * (at(2) > 1 ? 3 : 1));
        // A list of tab stops ends with a zero byte. While that hasn't come, indexOf gives -1 and
        // the sum is 0, which means wait.
        if (name === "D") return bytes.indexOf(0, 2) + 1;
        if (name === "$" || name === "\\" || name === "c") return whole(4);
        if (name === "4" || name === "5") return whole(2, () => Object.assign(style, { italic: name === "4" }));
        if (name === "2") return whole(2);
        // Every other ESC command is taken to be three bytes long; those not named here are passed
        // over.
        return whole(3, () => {
          const value = at(2);
          // The value may be a plain number or its ASCII digit: 1 and 49 both centre.
          if (name === "a") style.align = ["left", "center", "right"][value % 48] ?? "left";
          if (name === "E" || name === "G") style.bold = Boolean(value % 2);
          if (name === "-") style.underline = Boolean(value % 48);
          if (name === "t") page = value === 16 ? WINDOWS_1252 : CODE_PAGE_437;
          if (name === "d") for (let feed = 0; feed < value; feed++) endLine();
          if (name === "!") {
            const [bold, underline] = [Boolean(value & 8), Boolean(value & 128)];
            style = { ...style, bold, underline, height: value & 16 ? 2 : 1, width: value & 32 ? 2 : 1 };
          }
        });
      case 0x1d:
        if (bytes.length < 3) return 0;
        // Cut modes 0, 1, 48 and 49 stand alone; others, such as 65, bring a feed distance as a
        // fourth byte.
        if (name === "V") return whole(at(2) % 48 > 1 ? 4 : 3, () => endStrip(true));
        if (name === "!") {
          // The high four bits hold the width less one, the low three the height less one: 0x21 is
          // three wide and two high.
          return whole(3, () => Object.assign(style, { width: (at(2) >> 4) + 1, height: (at(2) & 7) + 1 }));
        }
        if (name === "B") return whole(3, () => Object.assign(style, { reverse: Boolean(at(2) % 2) }));
        if (name === "v") {
          const size = word(4) * word(6);
          return whole(8 + size, () => printImage(word(4) * 8, bytes.subarray(8, 8 + size)));
        }
        if (name === "(") {
          // Codes that the printer draws itself: first the content is stored, then printed.
          return whole(5 + word(3), () => {
            // The length counts from byte 5, where three bytes precede the content. For "ABC" it
            // is 6, so the content is bytes 8 to 10.
            if (at(6) === 80) stored = bytes.toString("latin1", 8, 5 + word(3));
            if (at(6) === 81) print(`[code ${stored}]`);
          });
        }
        // Bar codes are skipped. Types above 64 state their length in byte 3, the older ones end
        // with a zero byte.
        if (name === "k") return at(2) > 64 ? whole(4 + at(3)) : bytes.indexOf(0, 3) + 1;
        return whole("LWP".includes(name) ? 4 : 3);
      default: {
        if (at(0) < 0x20) return whole(1, () => print("\ufffd")); // nothing that a printer knows
        // Text runs up to the next control byte. As the first byte is none, at least one is
        // consumed, and text is printed at once without waiting for more.
        const end = bytes.findIndex((byte) => byte < 0x20);
        const text = end < 0 ? bytes : bytes.subarray(0, end);
        print([...text].map((byte) => (byte < 128 ? String.fromCharCode(byte) : (page[byte - 128] ?? "?"))).join(""));
        return text.length;
      }
    }
  };

  return {
    write(bytes: Buffer) {
      rest = Buffer.concat([rest, bytes]);
      // Stops when everything is run or a command is incomplete; a length of 0 leaves `rest` as it
      // was for the next write.
      for (let length = 1; rest.length && length; rest = rest.subarray(length)) length = run(rest);
    },
    end: () => endStrip(false),
  };
}

/**
 * Escapes the text after measuring it, so that --n counts printed characters and not the longer
 * escaped ones.
 */
function span(text: string, { bold, underline, italic, reverse, width, height }: Style): string {
  const looks = Object.entries({ bold, underline, italic, reverse }).flatMap(([name, on]) => (on ? [name] : []));
  const size = width > 1 || height > 1 ? ` style="--w:${width};--h:${height};--n:${text.length}"` : "";
  const words = escapeHtml(text);
  if (size) return `<span class="${["sized", ...looks].join(" ")}"${size}><i>${words}</i></span>`;
  return looks.length ? `<span class="${looks.join(" ")}">${words}</span>` : words;
}

interface Picture {
  width: number;
  align: string;
  bands: Buffer[];
}

function image({ width, align, bands }: Picture): string {
  const source = bitmap(width, Buffer.concat(bands));
  return `<p class="${align}"><img alt="" src="${source}" style="width:${width / DOTS_PER_COLUMN}ch"></p>`;
}

/**
 * Printed text ends up inside HTML, so it must pass through here; quotes are included to make it
 * fit for attributes too.
 */
export const escapeHtml = (text: string) => text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);

/** One bit a dot, as a picture that a browser shows. Its rows stand upside down and fill whole words. */
export function bitmap(width: number, bits: Uint8Array): string {
  const row = Math.ceil(width / 8);
  const height = bits.length / row;
  // For 40 dots a row has 5 bytes and is padded to 8; ten rows make 80 bytes of pixels after the
  // 62 of the header.
  const paddedRow = Math.ceil(row / 4) * 4;
  const head = Buffer.alloc(62);
  head.write("BM");
  head.writeUInt32LE(62 + paddedRow * height, 2);
  head.writeUInt32LE(62, 10);
  head.writeUInt32LE(40, 14);
  head.writeInt32LE(width, 18);
  head.writeInt32LE(height, 22);
  head.writeUInt16LE(1, 26);
  head.writeUInt16LE(1, 28);
  head.writeUInt32LE(0x00ffffff, 54); // an empty dot is white, a set one black
  const pixels = Buffer.alloc(paddedRow * height);
  for (let y = 0; y < height; y++) pixels.set(bits.subarray(y * row, (y + 1) * row), (height - 1 - y) * paddedRow);
  return `data:image/bmp;base64,${Buffer.concat([head, pixels]).toString("base64")}`;
}

/**
 * Indexed by byte less 128: byte 130 gives index 2, "é".
 */
const CODE_PAGE_437 = [
  ..."ÇüéâäàåçêëèïîìÄÅÉæÆôöòûùÿÖÜ¢£¥₧ƒáíóúñÑªº¿⌐¬½¼¡«»░▒▓│┤╡╢╖╕╣║╗╝╜╛┐└┴┬├─┼╞╟╚╔╩╦╠═╬╧╨╤╥╙╘╒╓╫╪┘┌█▄▌▐▀αßΓπΣσµτΦΘΩδ∞φε∩≡±≥≤⌠⌡÷≈°∙·√ⁿ²■\u00a0",
];
// Node's own decoder for it takes the first 32 for control characters.
const WINDOWS_1252 = [
  ..."€ ‚ƒ„…†‡ˆ‰Š‹Œ Ž  ‘’“”•–—˜™š›œ žŸ",
  ...Buffer.from(Array.from({ length: 96 }, (_, at) => at + 160)).toString("latin1"),
];
