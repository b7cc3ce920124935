import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { buildSite } from "../demo/build";
import { findBrowser } from "../tests/browser";

/**
 * Once before all journeys: a browser, and the app as it is now. Other tests run while that is built. The journeys, each
 * file in a process of its own, ask here how it went.
 */
export default async function prepare() {
  findBrowser();
  const failure = buildSite().then(() => "", String);
  const server = createServer(async (_request, response) => {
    response.setHeader("connection", "close").end(await failure);
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  server.unref(); // or Jest would never end
  process.env.SITE_BUILD = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

/** Fails as the build has. */
export async function untilBuilt(): Promise<void> {
  const failure = await (await fetch(process.env.SITE_BUILD!)).text();
  if (failure) throw new Error(failure);
}
