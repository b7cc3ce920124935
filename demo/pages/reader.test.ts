/*
 * Runs a whole demo and reads its card reader page over HTTP, as a browser would. Payments are
 * started directly in the office, while cards are held to readers through the page's forms. The
 * steps build on each other: the address left by one press is where the next look begins.
 */
import { exampleDevices } from "@/records/examples";
import { collect, createIntent } from "../counter/cardReader";
import { readerOf } from "../office/readers";
import { type Demo, startDemo } from "../server";

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterAll(() => demo.close());

test("the page goes to the reader that asks for a card, and stays where somebody looks meanwhile", async () => {
  const { front, bar } = exampleDevices;
  // Starts a payment of 500 cents at the register's reader, without touching the page.
  const charge = ({ ID }: { ID: number }) =>
    demo.office.db.change(() => collect(demo.office, readerOf(ID), createIntent(demo.office, 500).id, false));
  let address = `${demo.url}/reader`;
  // The default is worked out at each call, so it fetches the address as it stands then.
  const shown = async (reply = fetch(address)) => {
    const text = await (await reply).text();
    return /aria-current="page">([^<]*)'s reader/.exec(text)?.[1];
  };
  const press = async (button: string, { ID }: { ID: number }, card = "plain") => {
    const body = new URLSearchParams({ device: String(ID), card });
    const reply = await fetch(`${demo.url}/demo/reader/${button}`, { method: "POST", body });
    // The fetch has followed the redirect, so this is the page where a browser would have ended
    // up.
    address = reply.url;
    return reply.text();
  };

  charge(front);
  expect(await shown()).toBe(front.NAME);
  // The first tap with this card does not pay: it leads to the question about a tip.
  expect(await press("tap", front, "tipping")).toContain("Add a tip?");
  charge(bar);
  expect(await shown()).toBe(bar.NAME);
  await press("decline", front);
  await press("tap", bar);
  expect(await shown()).toBe(bar.NAME);
  charge(front);
  expect(await shown()).toBe(front.NAME);

  // Front still asks for a card at this point. Following the link to Bar must nevertheless stay
  // there, not jump back.
  const [, other = ""] = /href="([^"]*)"[^>]*>Bar Register/.exec(await (await fetch(address)).text()) ?? [];
  // The link was read from raw HTML, where an ampersand is written as an entity.
  address = demo.url + other.replaceAll("&#38;", "&");
  expect(await shown()).toBe(bar.NAME);
});
