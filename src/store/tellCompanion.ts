import { getPeerServer } from "@/running";
import { ignore } from "@/values/ignore";

/** Tells the companion, where there is one. Whatever gets lost comes again with the next step. */
export const tellCompanion = (key: string, value: unknown): void =>
  void getPeerServer()?.write(key, value).catch(ignore);
