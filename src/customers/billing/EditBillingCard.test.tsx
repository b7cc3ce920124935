/*
 * Saves an edit of the name while the account's pin and notes change elsewhere, and expects all
 * three changes in what is sent.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { Provider } from "react-redux";
import { changeAccount, fetchAccount } from "@/backoffice/billing";
import type { BillingAccount } from "@/records/customers";
import { setupStore } from "@/store/setupStore";
import EditBillingCard from "./EditBillingCard";

// Every function of the module becomes a mock, so nothing is sent and the calls can be looked at.
jest.mock("@/backoffice/billing");

test("an edit lasts while another device changes the account, and takes nothing of that back", async () => {
  const account = { ID: 1, NAME: "Harbor Books", PHONE: "14155550171", EMAIL: null, PIN: "4021", NOTES: null };
  const form = (bill: object) => (
    <Provider store={setupStore()}>
      <EditBillingCard bill={bill as BillingAccount} onClose={() => {}} />
    </Provider>
  );
  render(form(account));
  fireEvent.changeText(screen.getByLabelText("Name"), "Harbour Books");
  // Stands for the other device's change, which the form, already drawn with the old pin, doesn't
  // show.
  const changed = { ...account, PIN: "4022", NOTES: "Ask for Sam" };
  // The save reads the account again, and this is what it finds.
  jest.mocked(fetchAccount).mockResolvedValue(changed as unknown as BillingAccount);
  await act(async () => fireEvent.press(screen.getByRole("button", { name: "Save Billing Account" })));
  // The pin is "4022" although the form still held "4021": an untouched field must not overwrite
  // newer data.
  expect(changeAccount).toHaveBeenCalledWith(
    expect.objectContaining({ ID: 1 }),
    expect.objectContaining({ NAME: "Harbour Books", PIN: "4022", NOTES: "Ask for Sam" }),
  );
});
