// Pictures that the app takes, and those of the menu.
import { randomUUID } from "node:crypto";
import { readFile } from "node:fs/promises";
import type { ServerResponse } from "node:http";
import { join } from "node:path";
import { Refusal, type Routes } from "../call";
import type { Office } from "../office/office";

/** The one part of an upload, as the server has read it. */
export function keepPicture(office: Office, file: unknown): string {
  const CONTENT = String((file as { content?: string } | null)?.content);
  const start = Buffer.from(CONTENT.slice(0, 16), "base64").toString("latin1");
  const [TYPE] = KINDS.find(([, mark]) => mark.test(start)) ?? [];
  if (!TYPE) throw new Refusal("REQUEST_INVALID", "No PNG, JPEG or WebP picture in it");
  return office.pictures.put({ ID: `${randomUUID()}.jpg`, TYPE, CONTENT }).ID;
}

/** Known by their first bytes, not by what the sender says: other kinds can hold a script. */
const KINDS = [
  ["image/png", /^\x89PNG/],
  ["image/jpeg", /^\xff\xd8\xff/],
  ["image/webp", /^RIFF.{4}WEBP/s],
] as const;

const DRAWN = join(__dirname, "../pictures");

/** A picture by its key, or the small copy of one: here they are the same. */
export async function servePicture(office: Office, response: ServerResponse, pathname: string): Promise<boolean> {
  const [, key] = /^\/pictures\/(?:LOW_)?([\w-]+\.(?:png|jpg))$/.exec(pathname) ?? [];
  if (!key) return false;
  const taken = office.pictures.get(key);
  const file = key.startsWith("default-product-") ? join("presets", key) : key;
  const bytes = taken
    ? Buffer.from(taken.CONTENT, "base64")
    : await readFile(join(DRAWN, file)).catch(() => readFile(join(DRAWN, "appicon.png")));
  response.setHeader("content-type", taken?.TYPE ?? (key.endsWith(".jpg") ? "image/jpeg" : "image/png"));
  response.setHeader("cache-control", "public, max-age=3600");
  response.end(bytes);
  return true;
}

export const pictureRoutes: Routes = {
  "POST shop/image": ({ office, body }) => keepPicture(office, body.file),
  "POST team/timesheet/image": ({ office, body }) => ({ url: keepPicture(office, body.file) }),
};
