/*
 * Runs a register against the demo server and checks what becomes of it when the back office no
 * longer takes its sign-in: it sells offline, hears of no new orders where its device was removed,
 * and comes back online once it is accepted. The setup starts the server, then the register, the
 * watcher and the listeners, and waits for the connection, so each test begins online.
 */
import { startRegister } from "@/access/startRegister";
import { closeListeners, setupListeners } from "@/realtime/setupListeners";
import { exampleDevices } from "@/records/examples";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import { sendOfflineSales } from "@/store/actions/checkout/queue/offlineSales";
import { ignore } from "@/values/ignore";
import { type Demo, startDemo } from "../../demo/server";
import { openRegister } from "../../tests/openRegister";
import { until } from "../../tests/until";
import { executeForceLogout } from "./leaveRegister";
import { watchSignIn } from "./signInEnd";

let demo: Demo;
let register: ReturnType<typeof openRegister>;
let stop: () => void;

beforeEach(async () => {
  jest.spyOn(console, "log").mockImplementation(ignore);
  demo = await startDemo();
  demo.office.deviceSettings.put({ ID: exampleDevices.front.ID, SETTINGS: { CARD_READER_V2: "1" } }); // no reader to ping
  // Taken before the spy replaces it: the mock would otherwise call itself without end.
  const { setInterval } = globalThis;
  // Makes intervals a hundred times shorter, so one of 5000 ms comes round after 50 ms.
  jest.spyOn(globalThis, "setInterval").mockImplementation((work, pause = 0) => setInterval(work, pause / 100));
  register = openRegister(demo);
  stop = watchSignIn();
  await setupListeners();
  await until(() => register.getState().hardware.connected);
});
afterEach(async () => {
  stop();
  closeListeners();
  jest.restoreAllMocks();
  await demo.close();
});

const isOnline = () => register.getState().hardware.connected;
/**
 * Sells one latte for cash and returns the step at which the checkout came to rest, be it an
 * error, a receipt or the offline confirmation.
 */
const takeCash = async () => {
  const { actions, getState } = register;
  actions.addCartLine(exampleLine(exampleProducts.latte));
  actions.prepareTicket();
  actions.updateTicketType(1);
  actions.updateCheckoutStep("PAYMENT");
  actions.updateSourceType("CASH");
  actions.updateSourceContent(2000);
  await actions.processSource();
  await until(() => ["ERROR", "RECEIPT", "OFFLINE_CONFIRM"].includes(getState().checkout.step));
  return getState().checkout.step;
};

test("a register whose sign-in ends sells on, and sends its sales after the next one", async () => {
  demo.expireSessions();
  // The elements are evaluated in order, so the connection is read after the sale is over.
  expect([await takeCash(), isOnline()]).toEqual(["OFFLINE_CONFIRM", false]);
  demo.dropSockets(); // the socket counts only the device, and comes back
  await until(() => demo.connectedSockets() === 1);
  // A connected socket alone must not make the register count as online.
  expect(isOnline()).toBe(false);

  executeForceLogout();
  // The sale is gone from the store, yet the end of the test expects it at the back office: it has
  // to outlive the logout.
  expect(register.getState().offline.tickets).toEqual([]);
  const { token, location, device } = demo.signedIn();
  await register.actions.updateAuthToken(token);
  await startRegister(location, device);
  await until(isOnline);
  await register.dispatch(sendOfflineSales({ toKitchen: true, onProgress: ignore }));
  expect(demo.office.tickets.list().at(-1)!.PAYMENT_INTENT.DATE_PAYED).toEqual(expect.any(Number));
});

test("a removed device hears of no new order", async () => {
  const { front } = exampleDevices;
  // Placed as the bar's device, so the front register can learn of it only from the back office.
  const order = () =>
    demo.ask("POST", "tickets", { NAME: "Ada", ITEMS: [exampleLine()] }, demo.signedIn(exampleDevices.bar));
  const heard = () => register.getState().tickets.data.length;
  await order();
  // Shows first that orders do arrive, without which the count at the end would prove nothing.
  await until(() => heard() === 1);
  demo.office.devices.put({ ...demo.office.devices.get(front.ID)!, STATUS: 0 });
  await order();
  // Waits for the register to notice its removal before counting, as an order might otherwise
  // still be on its way.
  await until(() => !isOnline());
  expect(heard()).toBe(1);
});

// The number is how many sockets stay connected during the refusal: one when only the session is
// invalid, none when the device is.
test.each([
  ["SESSION_INVALID", 1],
  ["DEVICE_INVALID", 0],
])("it is online again when the back office takes its sign-in after all (%s)", async (error, listening) => {
  // Refuses requests on all paths until `mend` is called; the load below is there to run into it.
  const mend = demo.faults.add({ kind: "refuse", error, path: "*" });
  await register.actions.loadTicketData().catch(ignore);
  expect(isOnline()).toBe(false);
  await until(() => demo.connectedSockets() === listening);
  mend();
  await until(isOnline);
});
