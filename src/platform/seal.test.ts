/*
 * Runs one test against both seals: a round trip with letters beyond ASCII, two different results
 * for one text, and a refusal of damaged input.
 */
import { seal as onTablets } from "./seal.native";
import { seal as inBrowsers } from "./seal.web";

test.each([
  ["a tablet", onTablets!],
  ["a browser", inBrowsers!],
])("%s reads what it has sealed, and nobody sees what that was or whether it was the same", async (_, seal) => {
  const text = JSON.stringify({ PIN: "4821", FULL_NAME: "Zoë Łukasz ☕" });
  const sealed = await Promise.all([seal.close(text), seal.close(text)]);
  expect(sealed[0]).not.toBe(sealed[1]);
  expect(atob(sealed[0]!)).not.toContain("4821");
  expect(await Promise.all(sealed.map(seal.open))).toEqual([text, text]);
  const [first] = atob(sealed[0]!);
  // Flips the lowest bit of the first byte, which belongs to the IV, so the tag no longer fits.
  const damaged = btoa(String.fromCharCode(first!.charCodeAt(0) ^ 1) + atob(sealed[0]!).slice(1));
  await expect(seal.open(damaged)).rejects.toBeDefined();
});
