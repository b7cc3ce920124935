/*
 * Drives the payment modal by its tabs and buttons, with the server's answers and the system's
 * alerts replaced. One case follows the questions before cash is taken, the other a check whose
 * recording gets no answer and whose modal then goes away.
 */
import { act, screen } from "@testing-library/react-native";
import { type ComponentRef, createRef } from "react";
import type { BillingAccount } from "@/records/customers";
import { exampleTicket } from "@/records/examples/tickets";
import { updateShop } from "@/store/slices/shop";
import { alerts, answer, draw, noAnswer, pass, press, sentTo } from "../../../tests/staffScreens";
import PayBillingModal from "./PayBillingModal";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

/**
 * One ticket of 514 cents, which `open` chooses by itself; hence the $5.14 on the button.
 */
const bill = { ID: 1, UNIQUE_ID: "bill_1", NAME: "Harbor Books", TICKETS: [exampleTicket()] } as BillingAccount;

test("an account's cash asks for an open drawer, as that of a sale does", async () => {
  const modal = createRef<ComponentRef<typeof PayBillingModal>>();
  // No cash drawer is active, and the setting below demands one.
  answer({ "cashboxManagement/active": null, "billing/bill_1": bill });
  const { dispatch } = draw(<PayBillingModal ref={modal} bill={bill} />);
  act(() => void dispatch(updateShop({ settings: { REQUIRE_CASH_DRAWER: "1" } })));
  act(() => modal.current?.open());
  await pass();
  await press("Cash", "tab");
  await press("Pay Balance ($5.14)");
  await press("Setup Drawer");
  // Choosing to set up the drawer ends the try before anything is sent.
  expect(sentTo("billing/bill_1/process")).toEqual([]);

  act(() => modal.current?.open());
  await pass();
  await press("Cash", "tab");
  await press("Pay Balance ($5.14)");
  // Two questions stand before the cash: the one about the drawer, then whether cash is really
  // meant.
  await press("Ignore Warning");
  await press("Yes");
  expect(sentTo("billing/bill_1/process")).toMatchObject([{ SOURCES: [{ TYPE: "CASH", AMOUNT: 514 }] }]);
});

test("a payment whose end nobody knows is told, once its dialog is closed, as that of its account", async () => {
  const modal = createRef<ComponentRef<typeof PayBillingModal>>();
  answer({ "cashboxManagement/active": null, "billing/bill_1": bill, "billing/bill_1/process": noAnswer });
  draw(<PayBillingModal ref={modal} bill={bill} />);
  act(() => modal.current?.open());
  await pass();
  await press("Check", "tab");
  await press("Pay Balance ($5.14)");
  // From here on the account can't be read either, so giving up has no way to find out whether the
  // check was recorded.
  answer({ "billing/bill_1": noAnswer });
  // Unmounting gives the payment up, as closing the dialog does. The alert has to come although
  // the component is gone.
  screen.unmount();
  await pass();
  expect(alerts().at(-1)).toContain("check the account of Harbor Books");
});
