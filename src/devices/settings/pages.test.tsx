/*
 * Renders whole settings pages on a real store and drives them through their visible names, with
 * requests and alerts replaced by mocks. Most tests put records into the store, open a page, press
 * through a form and check what was sent or asked. A change made on another device is played by
 * dispatching to the store while a form is open. Time is faked, so each step has to be settled
 * before the next check. The last test covers the ping figures without any page.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { createRef, type ReactElement } from "react";
import { Provider } from "react-redux";
import { request } from "@/backoffice/request";
import { systemAlert } from "@/platform/alert";
import { exampleDevices } from "@/records/examples";
import { exampleKitchenPrinter, exampleReceiptPrinter } from "@/records/examples/devices";
import { exampleMenu } from "@/records/examples/menu";
import { NO_FILTERS, type ReceiptAssignment, type ReceiptPrinter } from "@/records/printers";
import { setRunning } from "@/running";
import { confirmAlert } from "@/store/confirmAlert";
import { type SavedState, setupStore } from "@/store/setupStore";
import { upsertReceiptDevice, upsertReceiptPrinter } from "@/store/slices/receipt";
import { showAlert } from "@/ui/dialogs/alerts";
import { exampleTemplates } from "../../../demo/seed/templates";
import LabelPrinterSettings from "./labels/LabelPrinterSettings";
import { BluetoothPrinterSettings } from "./legacy/BluetoothPrinterSettings";
import { WifiPrinterSettings } from "./legacy/WifiPrinterSettings";
import { AdminPinModal } from "./readers/AdminPinModal";
import { averagePing, countDropped } from "./readers/pingLog";
import ReceiptPrinterSettings from "./receipts/ReceiptPrinterSettings";

// Jest lifts these mocks above the imports, so the pages get them as well. No request leaves the
// test, and what an alert answers is up to each test.
jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));
jest.mock("@/store/confirmAlert", () => ({ confirmAlert: jest.fn() }));
jest.mock("@/ui/dialogs/alerts", () => ({ showAlert: jest.fn() }));

const { front, bar } = exampleDevices;

// Only the request mock is reset here. The calls of the other mocks carry over from test to test,
// so one that counts them has to reset them itself.
beforeEach(() => {
  jest.useFakeTimers();
  jest.mocked(request).mockReset();
});
afterEach(() => jest.useRealTimers());

/**
 * Moves the faked clock on by a second and lets promises finish in between. Act makes React apply
 * the updates that follow.
 */
const settle = () => act(() => jest.advanceTimersByTimeAsync(1000));

/**
 * Shows a page with the given state and returns the store, through which a test can dispatch later
 * changes.
 */
async function open(page: ReactElement, held: SavedState = {}) {
  setRunning({ store: null });
  // The held state replaces whole slices: a test that gives its own shop has to name device and
  // devices again if its page needs them.
  const store = setupStore({ shop: { device: front, devices: [front] }, menu: exampleMenu, ...held });
  render(<Provider store={store}>{page}</Provider>);
  await settle();
  return store;
}

/**
 * Takes the last match, because a dialog's button can share its name with one on the page before
 * it. If nothing matches, getAllByRole throws and the test fails there.
 */
async function press(name: string | RegExp, role = "button") {
  fireEvent.press(screen.getAllByRole(role, { name }).at(-1)!);
  await settle();
}

test("a legacy printer is sent with all of its own, also with the ids that have no name", async () => {
  // Coffee has the ID 1. Removing it must leave 77 and 5 in their order, although the form has no
  // name for them.
  const printer = { ...exampleReceiptPrinter(11, front, "10.0.0.9"), CATEGORIES: "[77,1,5]" };
  // The same answer serves all requests, the refresh of the page as well as the save.
  jest.mocked(request).mockResolvedValue(printer);
  await open(<WifiPrinterSettings />, { hardware: { printers: [printer] } });
  await press(/^Edit Receipts/);
  await press("Remove Coffee");
  await press("Save");
  // The last call is the save. Its method is skipped, and toMatchObject checks only the fields
  // that are listed.
  const [path, , body] = jest.mocked(request).mock.lastCall!;
  expect([path, body]).toMatchObject([
    "partner/printers/11",
    { CATEGORIES: "[77,5]", PLATFORMS: "[]", CASH_DRAWER: 1 },
  ]);
  expect(body).not.toHaveProperty("NEW_LINE_MODIFIERS"); // the same on all printers
});

test("whoever moves a printer to templates is asked about its legacy record, which would print each order again", async () => {
  const { receipt, kitchen } = exampleTemplates;
  const legacy = exampleKitchenPrinter(11, bar, "10.0.0.9");
  const twin = exampleKitchenPrinter(12, front, "10.0.0.9"); // each register has a record of its own
  // The blank before the address is intended: the match with the legacy records must not depend on
  // it.
  const patio = { ID: 1, NAME: "Patio", IP_ADDRESS: " 10.0.0.9", ENABLED: 1, DATE_ARCHIVED: null, DEVICE_ID: front.ID };
  const own = { RECEIPT_PRINTER_ID: 1, DATE_ARCHIVED: null, TOGGLE: NO_FILTERS };
  // Starts with the receipt template, enabled and printing when a ticket is created.
  const link = { ...own, ID: 1, RECEIPT_ID: receipt.ID, ENABLED: 1, PRINT_ON_TICKET: 1 } as ReceiptAssignment;
  const store = await open(<ReceiptPrinterSettings />, {
    shop: { device: front, devices: [front, bar] },
    hardware: { printers: [legacy, twin] },
    receipt: { receipts: [receipt, kitchen], printers: [patio as ReceiptPrinter], devices: [link] },
  });
  jest.mocked(request).mockResolvedValue({ ...legacy, DISABLED: 1 });
  // Stands for someone who agrees to switch off the legacy records.
  jest.mocked(confirmAlert).mockResolvedValue(true);
  await press(/^Edit Patio, -/);
  await press("Save");
  expect(confirmAlert).not.toHaveBeenCalled(); // the legacy one prints no receipts

  const onTicket = "Print Receipts on Ticket Creation";
  await press(/^Edit Patio, -/);
  await press(kitchen.NAME, "radio");
  // The switch was on in the link, so this press turns it off. The kitchen template is chosen but
  // wouldn't print by itself.
  await press(onTicket, "switch");
  await press("Save");
  expect(confirmAlert).not.toHaveBeenCalled(); // the kitchen would get nothing by itself

  // One for coffee alone would leave the kitchen without the rest.
  const CATEGORIES = [{ CATEGORY_ID: exampleMenu.categories[0]!.ID }];
  // A second link, for the kitchen template but limited to the first category of the menu.
  const forCoffee = { ...link, ID: 2, RECEIPT_ID: kitchen.ID, TOGGLE: { ...NO_FILTERS, CATEGORIES } };
  act(() => void store.dispatch(upsertReceiptDevice(forCoffee)));
  await press(/^Edit Patio, -/);
  await press("Save");
  expect(confirmAlert).not.toHaveBeenCalled();
  expect(showAlert).toHaveBeenLastCalledWith("Printer Saved", expect.stringMatching(/templates don't: Kitchen/));
  // Archiving takes the limited link out of play again, so that the next save is judged by the
  // first link alone.
  act(() => void store.dispatch(upsertReceiptDevice({ ...forCoffee, DATE_ARCHIVED: 1 })));

  await press(/^Edit Patio, -/);
  // This time the switch for ticket creation is left on. The template now prints the same orders
  // as the legacy records, and the question has to come.
  await press(kitchen.NAME, "radio");
  await press("Save");
  expect(confirmAlert).toHaveBeenCalledWith("Orders Print Twice", expect.stringContaining(legacy.NAME));
  // One agreement covers both records at the address, the one of this register and the one of the
  // other. The name goes along because a printer's own fields are sent together.
  for (const { ID, NAME } of [legacy, twin]) {
    expect(request).toHaveBeenCalledWith(
      `partner/printers/${ID}`,
      "PATCH",
      expect.objectContaining({ NAME, DISABLED: true }),
    );
  }
  // It is another register that drives it.
  expect(showAlert).toHaveBeenLastCalledWith("Restart Needed", expect.stringContaining(bar.NAME));
});

test("whoever sets up a legacy printer where templates print is asked, too", async () => {
  const { kitchen } = exampleTemplates;
  const legacy = exampleKitchenPrinter(11, bar, "10.0.0.9");
  // The template printer begins at another address than the legacy one, so nothing is printed
  // twice until the legacy one is moved.
  const patio = { ID: 1, NAME: "Patio", IP_ADDRESS: "10.0.0.8", ENABLED: 1, DATE_ARCHIVED: null, DEVICE_ID: front.ID };
  const link = { ID: 1, RECEIPT_PRINTER_ID: 1, RECEIPT_ID: kitchen.ID, ENABLED: 1, PRINT_ON_TICKET: 1 };
  await open(<WifiPrinterSettings />, {
    shop: { device: front, devices: [front, bar] },
    hardware: { printers: [legacy] },
    receipt: { receipts: [kitchen], printers: [patio as ReceiptPrinter], devices: [link as ReceiptAssignment] },
  });
  // The earlier test has already called this mock, so its calls are cleared before they are
  // counted. The rejection stands for someone who declines.
  jest.mocked(confirmAlert).mockReset().mockRejectedValue(undefined);
  // No template prints at the first address. The second is the template printer's, with a blank at
  // the end that must not hide the match.
  for (const IP_ADDRESS of ["10.0.0.7", "10.0.0.8 "]) {
    jest.mocked(request).mockResolvedValue({ ...legacy, IP_ADDRESS });
    await press(/^Edit Kitchen/);
    fireEvent.changeText(screen.getByLabelText("IP Address:"), IP_ADDRESS);
    await press("Save");
    // The count runs across both rounds: none after the first, one after the second.
    expect(confirmAlert).toHaveBeenCalledTimes(IP_ADDRESS.startsWith(patio.IP_ADDRESS) ? 1 : 0);
  }
  expect(confirmAlert).toHaveBeenCalledWith("Orders Print Twice", expect.stringContaining(legacy.NAME));
});

test("a broken template, and a link without its printer, leave the rest of the page standing", async () => {
  // A lone opening brace can't be parsed as JSON, which breaks the receipt template and leaves the
  // kitchen one whole.
  const receipts = [{ ...exampleTemplates.receipt, CONTENT: "{" }, exampleTemplates.kitchen];
  // This link names neither a printer nor a template, and its categories are a text where other
  // links have a list. The cast lets such a record past the type check.
  const link = { ID: 1, ENABLED: 1, DATE_ARCHIVED: null, TOGGLE: { CATEGORIES: "*" } } as never;
  await open(<ReceiptPrinterSettings />, { receipt: { receipts, devices: [link] } });
  screen.getByText(/can't be read/);
  screen.getByText("1 Cold Brew");
  // Both names are missing, so the row shows a dash for each and can still be opened.
  await press("Edit -, -");
  await press(/^Setup Toggles/);
  expect(screen.getAllByText("Please select an item")).toHaveLength(4);
});

test("a form leaves alone what another device has changed meanwhile, and tells a deleted printer from its heir", async () => {
  // The fields shared by two records of the same name, of which one is deleted and the other its
  // live successor.
  const patio = {
    ID: 1,
    NAME: "Patio",
    IP_ADDRESS: "10.0.0.1",
    CASH_DRAWER: 0,
    ENABLED: 1,
    DEVICE_ID: front.ID,
  } as const;
  // The deleted record has ID 2 and stands first, so a search by name alone would find the wrong
  // one.
  const printers = [
    { ...patio, ID: 2, DATE_ARCHIVED: 5 },
    { ...patio, DATE_ARCHIVED: null },
  ] as ReceiptPrinter[];
  // The link still points to the deleted printer and carries a copy of it.
  const devices = [{ ID: 1, RECEIPT_PRINTER_ID: 2, RECEIPT_PRINTER: printers[0] }] as ReceiptAssignment[];
  const store = await open(<ReceiptPrinterSettings />, { receipt: { printers, devices } });
  screen.getByText("Patio (deleted)");
  await press("Edit Patio, -");
  // The address changes in the store while the form is open with the old one.
  act(() => void store.dispatch(upsertReceiptPrinter({ ...printers[1]!, IP_ADDRESS: "10.0.0.2" })));
  await press("Cash Drawer Attached", "switch");
  await press("Save");
  // The switch is what was touched here, so it is sent as set. The address nobody touched must go
  // out as the store now has it.
  expect(jest.mocked(request)).toHaveBeenLastCalledWith(
    "receipts/printers/1",
    "PATCH",
    expect.objectContaining({ IP_ADDRESS: "10.0.0.2", CASH_DRAWER: 1 }),
  );
  await press("Edit Patio, -");
  // Now the printer is archived under the open form, and saving must not send anything.
  act(() => void store.dispatch(upsertReceiptPrinter({ ...printers[1]!, DATE_ARCHIVED: 6 })));
  // Forgets the calls of the first save, or the next check would see them.
  jest.mocked(request).mockClear();
  await press("Save");
  expect(request).not.toHaveBeenCalled();
  // Brings the live printer back, so that a new drawer has one to start with.
  act(() => void store.dispatch(upsertReceiptPrinter(printers[1]!)));
  await press("Back");
  await press("Add Drawer");
  // The live printer is preselected. The deleted one is still offered, marked as such and
  // unchecked, though both share a name.
  screen.getByRole("radio", { name: "Patio", checked: true });
  screen.getByRole("radio", { name: "Patio (deleted)", checked: false });
});

test("a link that is edited keeps all that nobody touched", async () => {
  // Values that a form could easily lose: two switches that are off, one that is on, and a filter
  // with a single category.
  const chosen = {
    ENABLED: 0,
    PRINT_ON_TICKET: 0,
    ONLY_PRINT_NEW: 1,
    TOGGLE: { ...NO_FILTERS, CATEGORIES: [{ CATEGORY_ID: 5 }] },
  };
  const ids = { RECEIPT_ID: exampleTemplates.kitchen.ID, RECEIPT_PRINTER_ID: 2 };
  const printer = { ID: 2, NAME: "Patio", ENABLED: 1, DATE_ARCHIVED: null, DEVICE_ID: front.ID } as ReceiptPrinter;
  const link = { ID: 1, DATE_ARCHIVED: null, ...ids, ...chosen } as ReceiptAssignment;
  await open(<ReceiptPrinterSettings />, {
    receipt: { receipts: [exampleTemplates.kitchen], printers: [printer], devices: [link] },
  });
  await press(/^Edit .*Patio/);
  await press("Save");
  // The body has to equal these fields exactly. A value that was changed or an additional one
  // would fail the test, even though the form was saved untouched.
  expect(jest.mocked(request)).toHaveBeenLastCalledWith("receipts/devices/1", "PATCH", { ...ids, ...chosen });
});

test("label printers that could not be loaded don't pass for none", async () => {
  // The first request fails and later ones give an empty list, so that the failure and the true
  // absence of printers can be told apart.
  jest.mocked(request).mockRejectedValueOnce(new Error("No connection")).mockResolvedValue([]);
  await open(<LabelPrinterSettings />);
  screen.getByText("The label printers could not be loaded.");
  // The message that no printer is set up may appear only after a load that succeeded.
  await press("Try Again");
  screen.getByText(/No label printer is set up/);
});

test("two quick changes of a Bluetooth printer's list both count, and an empty list stands for all", async () => {
  // The stored numbers are places in the list of platforms: 0 is Mobile and 2 is Kiosk.
  const store = await open(<BluetoothPrinterSettings />, {
    shop: { deviceSettings: { RECEIPT_PRINT_PLATFORMS: "[0,2]" } },
  });
  // Pressed without settling, so the second removal begins before the first one's save is through.
  fireEvent.press(screen.getByRole("button", { name: "Remove Mobile" }));
  await press("Remove Kiosk");
  expect(store.getState().shop.deviceSettings.RECEIPT_PRINT_PLATFORMS).toBe("*");
});

test("without the build's setting no administrator PIN matches, not even an empty one", async () => {
  // The dialog is opened through its ref, as no page is rendered around it.
  const modal = createRef<AdminPinModal>();
  await open(<AdminPinModal ref={modal} />);
  act(() => void modal.current?.open());
  // Nothing has been typed, so the empty PIN is what gets submitted.
  await press("Submit");
  expect(systemAlert).toHaveBeenCalledWith("Pin Invalid");
});

test("a ping counts as dropped when it is marked so, or has long been without an answer", () => {
  // A ping sent some milliseconds ago and confirmed after took milliseconds. With null for took,
  // confirmed is null too, which means no answer.
  const ping = (age: number, took: number | null, status = "") => {
    const created = Date.now() - age;
    return { status, created, responded: null, confirmed: took && created + took };
  };
  // In order: still waiting after 5 seconds, unanswered for 40, marked as dropped despite an
  // answer after 16, and answered after half a second.
  const logs = [ping(5000, null), ping(40_000, null), ping(60_000, 16_000, "dropped"), ping(90_000, 500)];
  // The average is over the two answered pings: 16,000 and 500 milliseconds make 8,250, shown as
  // 8.25 seconds. Dropped are the one unanswered for 40 seconds and the marked one, but not the
  // one of 5 seconds. An empty log gives 0 and no division by zero.
  expect([averagePing(logs), countDropped(logs), averagePing([])]).toEqual(["8.25", 2, "0"]);
});
