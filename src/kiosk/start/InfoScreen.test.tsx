/*
 * Covers one race on the info screen: a customer goes back while their sign-up is still under way,
 * and the answer that comes afterwards must not push a screen.
 */
import type { Patron } from "@/records/customers";
import { answer, draw, pass, press, submit } from "../../../tests/staffScreens";
import type { KioskNavigation } from "../stack";
import InfoScreen from "./InfoScreen";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

test("a sign-up that was left begins no order when its answer comes late", async () => {
  const push = jest.fn();
  let signUp = (_customer: Partial<Patron>) => {};
  const signedUp = new Promise<Partial<Patron>>((resolve) => {
    signUp = resolve;
  });
  // Only the sign-up's body has FULL_NAME, and its answer waits for signUp below. The lookup gets
  // null at once, which opens the sign-up form.
  answer({ "terminal/patron": (body: object) => ("FULL_NAME" in body ? signedUp : null) });
  // Focus never goes away here, so the focus check in startTicket can't be what stops the push.
  draw(<InfoScreen navigation={{ isFocused: () => true, push } as unknown as KioskNavigation} />);
  await submit("We’ll text you when your order is ready", "4155550901");
  await submit("Customer Name", "Ada");
  await press("Back");
  signUp({ FULL_NAME: "Ada", PHONE: "14155550901" });
  await pass();
  expect(push).not.toHaveBeenCalled();
});
