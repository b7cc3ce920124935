/*
 * Checks what the functions of `./log` send and write. A fake `fetch` collects the body of each
 * report in `sent`, which starts empty for each test, while `errorReports` is started once and
 * keeps running through all of them.
 */
import { errorReports } from "@/platform/errorReports";
import { setRunning } from "@/running";
import type { Store } from "@/store/setupStore";
import { ignore } from "@/values/ignore";
import { logBreadcrumb, logConsole, logException, logMessage } from "./log";

let sent: { name: string; level: string; extra: unknown; breadcrumbs: { message: string; data?: unknown }[] }[];

beforeAll(() =>
  errorReports.start({ project: null, release: "1", environment: "local", distribution: "local-web", depth: 8 }),
);
beforeEach(() => {
  sent = [];
  // Parsing the body means that the tests see a report as it leaves the device, after scrubbing
  // and JSON.
  globalThis.fetch = jest.fn(async (_address, init) => {
    sent.push(JSON.parse(init!.body as string));
    return {} as Response;
  });
});

test("an error keeps its message and gets the code as its name", () => {
  const error = new Error("Card reader lost");
  logException("POS_PAYMENT_ERROR", error, "fatal", { TOTAL: 500 });
  // The same error again, without severity or extra: the defaults apply, and nothing of the first
  // report may cling to it.
  logException("POS_PAYMENT_ERROR", error);
  expect(sent).toMatchObject([
    {
      name: "POS_PAYMENT_ERROR",
      message: "Card reader lost",
      level: "fatal",
      extra: { TOTAL: 500 },
      breadcrumbs: [{ message: "EXTRA_DATA", data: { extra: { TOTAL: 500 } } }],
    },
    { level: "error", extra: null, breadcrumbs: [] },
  ]);
});

test("a reply of the back office travels as a step of a new error", () => {
  // Without a `stack` the reply isn't a standard error. Its extra becomes the step's data
  // directly, where the step of a real error wraps it in `extra`.
  logException("POS_CREATE_TICKET_FAILURE", { success: false, error: "TOTAL_MISMATCH" }, "fatal", { TOTAL: 5 });
  expect(sent).toMatchObject([
    {
      name: "POS_CREATE_TICKET_FAILURE",
      message: "POS_CREATE_TICKET_FAILURE",
      breadcrumbs: [
        { message: "EXCEPTION_OBJECT", data: { exception: { error: "TOTAL_MISMATCH" } } },
        { message: "EXTRA_DATA", data: { TOTAL: 5 } },
      ],
    },
  ]);
});

test("the caller never fails, and a report that can't be sent leaves a message", () => {
  // JSON can't hold a BigInt, so sending throws; `logException` catches that and sends a message
  // without the data.
  expect(() => logException("POS_PAYMENT_ERROR", null, "error", { JSON_HAS_NO: 5n })).not.toThrow();
  expect(sent).toMatchObject([{ name: "LOGGER_EXCEPTION_FAILURE" }]);
});

test("neither what leaves the device nor its own log holds credentials or card data", () => {
  const auth = { token: "user-token-1234", device: "device-token-1234", secret: null };
  const shop = { devices: [{ UNIQUE_ID: "another-device" }] };
  // Puts the tokens and the other device's name into the running store, since they also have to be
  // recognised inside plain text, where no field name marks them.
  setRunning({ store: { getState: () => ({ auth, shop }) } as unknown as Store });
  const card = { number: "4242424242424242", cvc: "123", expMonth: 12, brand: { name: "Visa" } };
  const checkout = {
    card,
    EMPLOYEE: { PIN: "4821", FULL_NAME: "Ada" },
    intent: { id: "pi_1", client_secret: "s3cret", clientSecret: "s3cret", employeePin: "4821" },
    giftcard: { PAN_ID: "4242000011112222" },
    source: { TYPE: "E_GIFT_CARD", CONTENT: "4242000011112222-7" },
  };
  // A breadcrumb isn't sent by itself: it reaches `sent` with the reports further down.
  logBreadcrumb("PROCESS_SOURCE", checkout);
  const log = jest.spyOn(console, "log").mockImplementation(ignore);
  logConsole("Refused", checkout);
  logBreadcrumb("NOTE", "asked employeeroles/employee/pin/4821 as device-token-1234");
  // From here on the store no longer holds the tokens, yet the calls below still name them and
  // must not let them through.
  setRunning({ store: { getState: () => ({ auth: {}, shop: { devices: [] } }) } as unknown as Store }); // signed out
  logException("POS_PAYMENT_ERROR", { SECRET_ID: "s3cret", device: "device-token-1234", UNIQUE_ID: "another-device" });
  logMessage("user-token-1234");

  const text = JSON.stringify([sent, log.mock.calls], (key, value) => (key === "time" ? null : value)); // whose digits are any
  // "4242" covers the card and both gift card numbers. The security code is searched with its
  // quotes, so that it only matches as a whole value.
  for (const secret of ["4242", '"123"', "4821", "s3cret", "device-token-1234", "another-device", "user-token"]) {
    expect(text).not.toContain(secret);
  }
  // Without this, scrubbing everything away would pass, too.
  for (const harmless of ["Ada", "pi_1", "Visa", "PROCESS_SOURCE"]) expect(text).toContain(harmless);
  expect(checkout.card.number).toBe("4242424242424242"); // only the copy was changed
});
