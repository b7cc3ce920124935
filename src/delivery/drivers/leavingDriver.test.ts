/*
 * Takes one driver through a shift against the demo back office: signing on, claiming an order,
 * starting a run and giving the order back. The steps build on each other, so their order matters,
 * and each refusal on the way is checked by the words that `messageOf` finds for it. The end runs
 * through the register's own action, whose alerts are caught by a mock.
 */
import { request } from "@/backoffice/request";
import { systemAlert } from "@/platform/alert";
import { exampleEmployees } from "@/records/examples";
import { exampleOrderTypes } from "@/records/examples/menu";
import { storeManagement } from "@/store/slices/management";
import { updateTicketData } from "@/store/slices/tickets";
import { townAddresses } from "../../../demo/seed/addresses";
import { type Demo, startDemo } from "../../../demo/server";
import { openRegister } from "../../../tests/openRegister";
import { byCard, sell } from "../../../tests/pastSales";
import { messageOf } from "../messages";

// Jest lifts this above the imports, so the register's code gets the mock as well.
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

const { barista, cook } = exampleEmployees;

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
});
afterAll(() => demo.close());

test("a driver who leaves gives their open orders back, and a refusal says why", async () => {
  const { actions, dispatch } = openRegister(demo);
  // Resolves to null where the request succeeds and to the message where it fails, so that one
  // `expect` can check either outcome.
  const why = (method: "POST" | "DELETE", path: string, body: object = {}) =>
    request(path, method, body).then(() => null, messageOf);
  await request("delivery/driver", "POST", { PIN: barista.PIN, COLOR: "123456" });
  const order = await sell(demo, [byCard], {
    TICKET_TYPE_ID: exampleOrderTypes.delivery.ID,
    DELIVERY: { ADDRESS: townAddresses[0], PAY_AT_DOOR: 0 },
  });
  // A claim names the delivery's ID, not that of the ticket.
  const claim = { ORDERS: [order.DELIVERY!.ID], EMPLOYEE_ID: barista.ID };
  expect(await why("POST", "delivery/claim", { ...claim, EMPLOYEE_ID: cook.ID })).toMatch(/no driver/);
  expect(await why("POST", "delivery/group/7/attach", { ORDERS: claim.ORDERS })).toMatch(/deleted/);
  expect(await why("POST", "delivery/claim", claim)).toBeNull();
  // The removal that follows is refused only because this run is open.
  await request(`delivery/run/${barista.ID}`, "POST", {});
  expect(await why("DELETE", "delivery/driver", { PIN: barista.PIN })).toMatch(/still on a run/);
  expect(await why("DELETE", "delivery/driver", { PIN: "0000" })).toBe("Nobody has this PIN.");
  // Meets just one request, the claim below, which then gets no answer at all instead of a
  // refusal.
  demo.faults.add({ kind: "unreachable", path: "delivery/claim", count: 1 });
  expect(await why("POST", "delivery/claim", claim)).toMatch(/check the connection/);

  dispatch(storeManagement({ employees: [{ ...cook, PIN: barista.PIN }] })); // it was his until today
  // Brings the ticket into the register's store as the office has it by now, with the barista's
  // claim on it.
  dispatch(updateTicketData([demo.office.tickets.get(order.ID)!]));
  // The cook has claimed nothing, so this must pass in silence. It comes first because the mock
  // keeps its calls, and an alert from here would otherwise mix with the expected one.
  await actions.takeBackOrders(cook.PIN);
  expect(systemAlert).not.toHaveBeenCalled();
  await actions.takeBackOrders(barista.PIN);
  expect(jest.mocked(systemAlert).mock.calls).toEqual([
    ["Orders to Assign", expect.stringMatching(/unassigned again/)],
  ]);
  expect(demo.office.tickets.get(order.ID)!.DELIVERY!.EMPLOYEE_ID).toBeNull();
});
