import { buildSite } from "../demo/build";
import { findBrowser } from "../tests/browser";

/** Once before all journeys: a browser, and the app as it is now. */
export default async function prepare() {
  findBrowser();
  await buildSite();
}
