/*
 * Turns the command line into options, or into a single error that carries the usage. Both
 * parseArgs and the port check throw into the same catch.
 */
import { parseArgs } from "node:util";

export const USAGE = `Usage: npm start -- [options]

  --port NUMBER  the port to listen on, instead of 6969: another port is another café
  --data FILE    the file that keeps the café
  --plain        send no more than a back office has to
  --fresh        forget what was kept, and begin with a new café
  --quiet        don't build the app; print only the address
  --help         show this`;

/** Throws what is wrong with them, and the usage. */
export function readOptions(args: string[]) {
  try {
    const { values } = parseArgs({
      args,
      options: {
        port: { type: "string", default: "6969" },
        data: { type: "string" },
        plain: { type: "boolean", default: false },
        fresh: { type: "boolean", default: false },
        quiet: { type: "boolean", default: false },
        help: { type: "boolean", short: "h", default: false },
      },
    });
    // The pattern turns away "", "1e3" and "-1", which Number alone would convert. 0 passes, and
    // lets the system pick a free port.
    if (!/^\d+$/.test(values.port) || Number(values.port) > 65_535) throw new Error(`'${values.port}' is no port`);
    return values;
  } catch (error) {
    // Keeps only the first sentence of the message, without its full stop, as one is added here.
    throw new Error(`${(error as Error).message.split(/\.\s/)[0]}.\n\n${USAGE}`);
  }
}
