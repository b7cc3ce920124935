import type { IncomingMessage } from "node:http";

/** In bytes. A cart with its products travels whole. */
export const MAX_BODY = 20_000_000;
/** Of whoever isn't signed in. */
export const SMALL_BODY = 100_000;

/** What a request carries, as a record; null when it can't be read. An upload has its picture under "file". */
export async function readBody(request: IncomingMessage, limit = SMALL_BODY): Promise<Record<string, unknown> | null> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    if (size <= limit) chunks.push(chunk); // the rest is let through, so that the refusal arrives
  }
  if (size > limit) return null;
  const bytes = Buffer.concat(chunks);
  const type = request.headers["content-type"] ?? "";
  if (type.startsWith("multipart/form-data")) return { file: readFile(bytes, type) };
  if (type.startsWith("application/x-www-form-urlencoded")) {
    return Object.fromEntries(new URLSearchParams(bytes.toString()));
  }
  try {
    const body = bytes.length ? JSON.parse(bytes.toString()) : {};
    return typeof body === "object" && !Array.isArray(body) ? (body ?? {}) : null;
  } catch {
    return null;
  }
}

/** The one part of an upload: its own headers, an empty line, the file, and the boundary again. */
function readFile(bytes: Buffer, type: string): { type: string; content: string } | null {
  const boundary = /boundary="?([^";]+)/.exec(type)?.[1];
  const start = bytes.indexOf("\r\n\r\n");
  const end = bytes.lastIndexOf(`\r\n--${boundary}`);
  if (!boundary || start < 0 || end < start) return null;
  const head = bytes.toString("latin1", 0, start);
  return {
    type: /content-type: *(\S+)/i.exec(head)?.[1] ?? "",
    content: bytes.subarray(start + 4, end).toString("base64"),
  };
}
