// The built app. Its files are compressed once, and those that bear their hash in their name are kept by browsers.
import { readFile, stat } from "node:fs/promises";
import type { IncomingMessage, ServerResponse } from "node:http";
import { extname, join, normalize } from "node:path";
import { promisify } from "node:util";
import { brotliCompress, constants } from "node:zlib";

export const SITE = join(__dirname, "../dist/demo");

const types: Record<string, string> = {
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript",
  ".css": "text/css",
  ".json": "application/json",
  ".svg": "image/svg+xml",
  ".png": "image/png",
  ".jpg": "image/jpeg",
  ".ico": "image/x-icon",
  ".ttf": "font/ttf",
  ".wasm": "application/wasm",
  ".wav": "audio/wav",
  ".mp3": "audio/mpeg",
};
/**
 * Tested against the content type, not the path: text/javascript and font/ttf match, image/png and
 * application/wasm don't.
 */
const compressible = /text|json|svg|ttf/;
const hashed = /[.-][0-9a-f]{32}\./;

const NOT_BUILT = `<!doctype html><title>Marigold Café</title><meta http-equiv="refresh" content="2">
<p>The app is being built: this page will show it. If nothing builds it, run <code>npm start</code>.`;

const compress = promisify(brotliCompress);
/** By path and age, so that a new build is read anew. */
const files = new Map<string, Promise<{ plain: Buffer; small: Buffer | null }>>();

export async function serveSite(request: IncomingMessage, response: ServerResponse, pathname: string) {
  let path = join(SITE, normalize(decodeURIComponent(pathname)));
  let found = await stat(path).catch(() => null);
  if (!found?.isFile()) {
    path = join(SITE, "index.html"); // the app knows its own paths
    found = await stat(path).catch(() => null);
  }
  // Without even an index.html there is nothing to tag, so this answer leaves before the caching
  // headers are set, and its page asks again every 2 seconds.
  if (!found) return void response.writeHead(503, { "content-type": "text/html" }).end(NOT_BUILT);

  const type = types[extname(path)] ?? "application/octet-stream";
  const tag = `"${found.size}-${found.mtimeMs}"`;
  response.setHeader("content-type", type);
  response.setHeader("etag", tag);
  // 31536000 seconds are a year. With "no-cache" a browser may keep its copy, but has to ask with
  // its tag before each use; index.html needs that, as its name stays the same from build to
  // build.
  response.setHeader("cache-control", hashed.test(path) ? "public, max-age=31536000, immutable" : "no-cache");
  if (request.headers["if-none-match"] === tag) return void response.writeHead(304).end();

  const key = `${path} ${tag}`;
  // The promise is stored, not its result, and no await comes between the check and the storing:
  // requests that arrive together share one reading and compressing.
  if (!files.has(key)) files.set(key, read(path, compressible.test(type)));
  const { plain, small } = await files.get(key)!;
  // The encoding is named only once it is certain that the small copy goes out; a browser would
  // fail to unpack plain bytes under that header.
  if (!small || !request.headers["accept-encoding"]?.includes("br")) return void response.end(plain);
  response.setHeader("content-encoding", "br");
  response.end(small);
}

async function read(path: string, isCompressible: boolean) {
  const plain = await readFile(path);
  // Node's default is 11, brotli's slowest; the first request for a file waits for this.
  const params = { [constants.BROTLI_PARAM_QUALITY]: 6 };
  return { plain, small: isCompressible ? await compress(plain, { params }) : null };
}
