import { noteSignOfLife } from "@/store/signsOfLife";

/** How long a scanner is quiet after a code. */
const QUIET_MS = 100;
/** What is shorter was typed by somebody. */
const LEAST_LENGTH = 8;

/** Puts the codes together that a barcode scanner types like a keyboard. */
export function makeWedgeScanner(onCode: (code: string) => void) {
  let keys = "";
  let timer: ReturnType<typeof setTimeout> | undefined;
  const finish = () => {
    const code = keys.trim();
    keys = "";
    if (code.length < LEAST_LENGTH) return;
    noteSignOfLife();
    onCode(code);
  };
  return {
    onKey: (character: string) => {
      clearTimeout(timer);
      keys += character;
      timer = setTimeout(finish, QUIET_MS);
    },
    stop: () => clearTimeout(timer),
  };
}
