/*
 * Sends made-up key events through a bare EventTarget in the document's place.
 */
import { onBackButton } from "./backButton";

const page = new EventTarget();
Object.assign(globalThis, { document: page });

const press = (key: string, isInSystemDialog = false) => {
  const event = Object.assign(new Event("keydown", { cancelable: true }), { key });
  // Dispatching makes the page the target, which has no `closest`: an own property hides that.
  Object.defineProperty(event, "target", { value: { closest: () => isInSystemDialog || null } });
  page.dispatchEvent(event);
};

test("Escape reaches the handler added last, and the next one when that lets it pass", () => {
  const called: string[] = [];
  const add = (name: string, isHandled: boolean) =>
    onBackButton(() => {
      called.push(name);
      return isHandled;
    });
  add("screen", true);
  const removeDialog = add("dialog", true);
  const removeMenu = add("menu", false);
  press("Enter");
  press("Escape", true);
  press("Escape");
  removeMenu();
  removeDialog();
  press("Escape");
  // Enter and the Escape in a system dialog add nothing; "menu" passes the next Escape on to
  // "dialog".
  expect(called).toEqual(["menu", "dialog", "screen"]);
});
