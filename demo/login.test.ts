import { exampleDevices, exampleEmployees } from "@/records/examples";
import { type Demo, startDemo } from "./server";

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterAll(() => demo.close());

const nobody = { token: "null", device: "", location: 0 };

test("signs a new tablet in and makes it a register that can sell, print and take cards", async () => {
  const ask = (method: string, path: string, body?: object, token = "null") =>
    demo.ask(method, path, body, { ...nobody, token });
  const { data: UNIQUE } = await ask("POST", "login/initiate", { PHONE: demo.phone, OS: "android" });
  const { data: token } = await ask("POST", "login/complete", { UNIQUE, TOKEN: demo.lastCode() });
  const { data: account } = await ask("GET", "partner/partners", undefined, token);
  const location = account.locations[0].ID;
  const { data: device } = await ask("POST", "partner/setup", { NAME: "Till", LOCATION_ID: location }, token);
  const { data: cache } = await demo.ask("GET", "partner/cache?FORCE_FULL=true", undefined, {
    token,
    device,
    location,
  });
  expect(Object.keys(cache)).toHaveLength(39);
  expect(cache.device).toMatchObject({ NAME: "Till", UNIQUE_ID: device });
  expect(cache.deviceSettings.WIFI_READER).toBe(demo.reader(cache.device).id);
  const own = cache.printers.filter(({ DEVICE_ID }: { DEVICE_ID: number }) => DEVICE_ID === cache.device.ID);
  expect(own.map(({ MAKE_TICKET }: { MAKE_TICKET: number }) => MAKE_TICKET)).toEqual([0, 1]);
});

test("refuses whoever it doesn't know", async () => {
  const good = demo.signedIn();
  const login = (await demo.ask("POST", "login/initiate", { PHONE: demo.phone }, nobody)).data;
  const retired = {
    DEVICE_ID: demo.office.devices.get(exampleDevices.retired.ID)!.UNIQUE_ID,
    LOCATION_ID: good.location,
  };
  const wrong: [code: string, method: string, path: string, body: object | undefined, who: typeof good][] = [
    ["ACCOUNT_INVALID", "POST", "login/initiate", { PHONE: "12125550100" }, nobody],
    ["PHONE_UNSUBSCRIBED", "POST", "login/initiate", { PHONE: "14155550136" }, nobody],
    ["CODE_INVALID", "POST", "login/complete", { UNIQUE: login, TOKEN: "000000" }, nobody],
    ["LOGIN_INVALID", "POST", "login/complete", { UNIQUE: "login_x", TOKEN: demo.lastCode() }, nobody],
    ["SESSION_INVALID", "GET", "partner/partners", undefined, nobody],
    ["DEVICE_INVALID", "GET", "partner/valid/v2", undefined, nobody],
    ["SESSION_INVALID", "GET", "partner/valid/v2", undefined, { ...good, token: "user_x" }],
    ["DEVICE_INVALID", "GET", "tickets", undefined, { ...good, location: 13 }],
    ["DEVICE_INVALID", "GET", "tickets", undefined, demo.signedIn(exampleDevices.retired)],
    ["RECORD_NOT_FOUND", "POST", "partner/devices/activate", retired, good], // the one that asks may go on
    ["EMPLOYEE_INVALID", "POST", "employees/device/pin", { PIN: "9999" }, good],
    ["DISPLAY_DISABLED", "POST", "displays/validate", { UNIQUE_ID: "display_example1", SECRET_ID: "x" }, nobody],
  ];
  for (const [error, method, path, body, who] of wrong) {
    expect([path, await demo.ask(method, path, body, who)]).toMatchObject([path, { success: false, error }]);
  }
  // Whoever guesses is stopped before long, also with the right code.
  for (let tries = 0; tries < 5; tries++) {
    await demo.ask("POST", "login/complete", { UNIQUE: login, TOKEN: "000000" }, nobody);
  }
  const late = await demo.ask("POST", "login/complete", { UNIQUE: login, TOKEN: demo.lastCode() }, nobody);
  expect(late.error).toBe("LOGIN_INVALID");

  demo.expireSessions();
  expect((await demo.ask("GET", "partner/valid/v2", undefined, good)).error).toBe("SESSION_EXPIRED");
});

test("grants what an employee's own or a wider permission allows", async () => {
  const { manager, barista, cook } = exampleEmployees;
  const granted = async ({ PIN }: { PIN: string }) =>
    (await demo.ask("POST", "permissions/employee/", { PIN, PERMISSIONS: ["DISCOUNTS_APPLY", "SALES_FULL"] })).data;
  expect([await granted(manager), await granted(barista), await granted(cook)]).toEqual([manager.ID, barista.ID, null]);
});
