/*
 * Starts a demo in its plain mode, makes a cash sale and checks that the replies leave out
 * optional fields and hold null for empty lists and names. The second half calls the server
 * directly with the signed-in register's headers, to see what a repeated request does.
 */
import { exampleEmployees } from "@/records/examples";
import { inCash, sell } from "../tests/pastSales";
import { startDemo } from "./server";

test("a plain back office tells no more than it has to, and does again what it is asked again", async () => {
  const demo = await startDemo({ isPlain: true });
  await sell(demo, [inCash]);
  const [ticket] = (await demo.ask("GET", "tickets")).data;
  expect(Object.keys(ticket.BATCHES[0])).toEqual(["ID", "DATE_CREATED"]);
  expect(ticket).toMatchObject({ DISCOUNTS: null, ITEMS: [{ OBJECT_ID: expect.any(String) }, {}] });
  const { employees, timesheets, products } = (await demo.ask("GET", "partner/cache?FORCE_FULL=true")).data;
  expect(Object.keys(employees[0]).sort()).toEqual(["EMPLOYEE_ROLES", "FULL_NAME", "ID", "PIN"]);
  expect(timesheets[0]).not.toHaveProperty("LOCATION_ID");
  expect(products).toContainEqual(expect.objectContaining({ NAME: null, CUSTOMIZATIONS: null }));

  const { token, device, location } = demo.signedIn();
  const who = { authentication: token, "device-token": device, location: `${location}` };
  const headers = { ...who, "content-type": "application/json" };
  const body = JSON.stringify({ AMOUNT: 500, EMPLOYEE_PIN: exampleEmployees.manager.PIN, NOTES: "" });
  // Both requests are the same to the letter, and two tip buckets are expected: the server doesn't
  // take the second for a repeat of the first.
  for (let time = 0; time < 2; time++) {
    await fetch(`${demo.url}/api/operations/buckets`, { method: "POST", headers, body });
  }
  expect(demo.office.tipBuckets.list()).toHaveLength(2);
  await demo.close();
});
