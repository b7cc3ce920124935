// Draws pieces that no screen shows in a browser, and takes their picture:
//
//     node tests/gallery/shoot.mjs pickers out.png               a tablet, 1280×800
//     node tests/gallery/shoot.mjs pickers out.png 768x1024      another window
//     node tests/gallery/shoot.mjs calendars out.png --tap "Day" --wait 300
//
// A page is a file `pages/NAME.tsx` whose default export is a component; nothing else needs to know of it. It is drawn
// as the app's root draws its screens: with the store, the fonts and a layer for dialogs. To show a dialog, open it in
// an effect, or have it opened by `--tap` with the text or the label of a button. Errors of the page are printed.
import { parseArgs } from "node:util";
import { openPage } from "./openPage.mjs";

const { positionals, values } = parseArgs({
  allowPositionals: true,
  options: { tap: { type: "string", multiple: true, default: [] }, wait: { type: "string", default: "300" } },
});
const [name, picture = `${name}.png`, size = "1280x800"] = positionals;

const { page, close } = await openPage(name, ...size.split("x").map(Number));
try {
  for (const target of values.tap) {
    const button = page.getByRole("button", { name: target }).or(page.getByText(target, { exact: true }));
    await button.first().click();
  }
  await page.waitForTimeout(Number(values.wait));
  await page.screenshot({ path: picture });
} finally {
  await close();
}
