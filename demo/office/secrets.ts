import { randomUUID } from "node:crypto";
import type { Database } from "./database";

export const newToken = (kind: string) => `${kind}_${randomUUID().replaceAll("-", "")}`;

/** Gives the tokens that a café starts with, each by its record's id: drawn for every new café, and kept with it. */
export function seededTokens(db: Database, kind: string): (id: number | string) => string {
  const tokens = db.table<{ ID: number | string; TOKEN: string }>(`${kind} tokens`, []);
  return (ID) => (tokens.get(ID) ?? tokens.put({ ID, TOKEN: newToken(kind) })).TOKEN;
}
