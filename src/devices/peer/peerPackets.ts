// The packets between a register and its companion, as they travel.

/** What the register writes: the length of the JSON text in six digits or more, the text, and a mark at its end. */
export function framePacket(packet: object): string {
  const text = JSON.stringify(packet);
  return `${String(text.length).padStart(6, "0")}${text}___EOM___`;
}

/** Anybody on the network can connect: a text that never ends must not fill the memory. */
const MAX_LENGTH = 1_000_000;

/**
 * Cuts what a companion sends into packets. It sends each as a bare JSON object, which mostly arrives in one piece, but
 * the network may also split or join them. What can't be one is handed on as it is.
 */
export function readPackets(take: (packet: string) => void): (piece: string) => void {
  const nothing = { text: "", depth: 0, isQuoted: false, isEscaped: false };
  let open = { ...nothing };
  return (piece) => {
    if (isPacket(piece) || (open.depth === 0 && !piece.includes("{"))) {
      open = { ...nothing }; // what came before was never finished
      return take(piece);
    }
    for (const char of piece) {
      if (open.depth === 0 && char !== "{") continue;
      open.text += char;
      if (open.isEscaped) open.isEscaped = false;
      else if (open.isQuoted && char === "\\") open.isEscaped = true;
      else if (char === '"') open.isQuoted = !open.isQuoted;
      else if (!open.isQuoted && char === "{") open.depth++;
      else if (!open.isQuoted && char === "}") open.depth--;
      if (open.depth > 0 && open.text.length < MAX_LENGTH) continue;
      const { text } = open;
      open = { ...nothing };
      take(text);
    }
  };
}

function isPacket(text: string): boolean {
  try {
    return typeof JSON.parse(text).key === "string";
  } catch {
    return false;
  }
}
