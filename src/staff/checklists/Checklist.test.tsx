/*
 * Draws checklist runs with a mocked back office and plays taps, typing and passing time against
 * them. The tests check which answers are sent and in what order, what the fields show after a
 * failed save or a foreign event, and which alerts appear. Responses are set up per path with
 * answer, and contents or sentTo then read what was sent to that path.
 */
import { act, fireEvent, screen } from "@testing-library/react-native";
import { useState } from "react";
import type { ChecklistInstance, ChecklistItem, ChecklistTemplate } from "@/records/checklists";
import { exampleEmployees } from "@/records/examples";
import { exampleChecklists, exampleRun, exampleTick } from "@/records/examples/checklists";
import { updateEmployee } from "@/store/slices/shop";
import { alerts, answer, draw, noAnswer, pass, press, refuse, sentTo, submit } from "../../../tests/staffScreens";
import { Checklist } from "./Checklist";

// Both mocks stand before the scenes run, so no test reaches a server or shows a system dialog;
// requests and alerts are read back from them.
jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

const { opening, closing } = exampleChecklists;
const contents = (path: string) => sentTo(path).map((body) => (body as { CONTENT: string }).CONTENT);

test("a task's answers arrive in the order of the taps, however slow the first is", async () => {
  const quiet: ChecklistTemplate = { ...opening, ITEMS: [{ ID: 5, NAME: "Delivered?", TYPE: "BOOL" }] };
  draw(<Checklist instance={exampleRun(quiet)} />);
  const path = "checklists/instances/1/tick/5";
  // The response takes 2000 ms. At 1500 ms the first answer is still under way, so just "false"
  // may have been sent; by 4500 ms the second has followed.
  answer({ [path]: () => new Promise((resolve) => setTimeout(resolve, 2000)) });
  await press("No", "radio");
  await press("Yes", "radio");
  await pass(1500);
  expect(contents(path)).toEqual(["false"]);
  await pass(3000);
  expect(contents(path)).toEqual(["false", "true"]);
});

test("a reading stays when its field is left empty, and comes back when the new one isn't saved", async () => {
  const run = exampleRun();
  const { NAME } = opening.ITEMS[6]!;
  // Two readings of the same task, with TICK_ID 0 and 1. The field is expected to show 37, the
  // later one.
  const TICKS = ["35", "37"].map((content, TICK_ID) => exampleTick(run, opening.ITEMS[6]!, content, { TICK_ID }));
  draw(<Checklist instance={{ ...run, TICKS }} />);
  const path = "checklists/instances/1/tick/17";
  answer({ [path]: refuse("SERVER_ERROR") });
  // Looked up anew at each use, because the element may have been drawn again. The label can match
  // several elements, and the last one is taken as the field.
  const field = () => screen.getAllByLabelText(NAME).at(-1)!;
  // An empty field and a word that is no number both fall back to 37. A valid 41 stays visible
  // while its save is under way.
  for (const [typed, shown] of [
    ["", "37"],
    ["warm", "37"],
    ["41", "41"],
  ] as const) {
    fireEvent(field(), "focus");
    await submit(NAME, typed);
    fireEvent(field(), "blur");
    expect(field().props.value).toBe(shown);
  }
  await pass(1000);
  // The refused save brings 37 back. Neither the empty entry nor "warm" was sent.
  expect([contents(path), field().props.value]).toEqual([["41"], "37"]);
  // The empty entry raises no alert, so two remain: one for "warm" and one for the refused 41.
  expect(alerts()).toEqual([
    expect.stringMatching(/^Invalid Temperature/),
    expect.stringMatching(/error occurred saving/),
  ]);
});

test("a number and a text are saved when the next task is tapped, once", async () => {
  draw(<Checklist instance={exampleRun()} />);
  const [fridge, soup] = [opening.ITEMS[6]!, opening.ITEMS[8]!];
  answer({});
  for (const [{ ID, NAME }, typed] of [
    [fridge, "38"],
    [soup, "Leek"],
  ] as const) {
    const field = screen.getAllByLabelText(NAME).at(-1)!;
    fireEvent(field, "focus");
    fireEvent.changeText(field, typed);
    fireEvent(field, "blur");
    await pass(1500);
    fireEvent(field, "focus");
    fireEvent(field, "blur"); // only looked at
    await pass(1500);
    // Still one entry after the second focus and blur, so leaving an unchanged field sends
    // nothing.
    expect(contents(`checklists/instances/1/tick/${ID}`)).toEqual([typed]);
  }
  expect(alerts()).toEqual([]);
});

test("a text and notes that aren't saved are still there for the next try", async () => {
  const delivery = { ...opening.ITEMS[1]!, NAME: "Delivered?" };
  const soup = { ...opening.ITEMS[8]!, NAME: "Soup" };
  draw(<Checklist instance={exampleRun({ ...opening, ITEMS: [delivery, soup] })} />);
  // The soup's save is refused, while the delivery's gets no answer at all; what was typed has to
  // survive both kinds of failure.
  answer({ "checklists/instances/1/tick/19": refuse("SERVER_ERROR"), "checklists/instances/1/tick/12": noAnswer });
  await submit("Soup", "Leek and potato");
  await pass(1500);
  expect(screen.getAllByLabelText("Soup").at(-1)!.props.value).toBe("Leek and potato");
  await press("No", "radio");
  await press("No", "radio"); // to be sure
  await pass(1500);
  // Two taps on "No" must leave one prompt for notes, not two on top of each other.
  expect(screen.getAllByPlaceholderText("Delivered?")).toHaveLength(1);
  await submit("Notes", "The van broke down");
  await pass(1000);
  // Answering "No" again opens the prompt once more, and it should hold the notes whose save
  // failed.
  await press("No", "radio");
  await pass(1000);
  expect(screen.getAllByLabelText("Notes").at(-1)!.props.value).toBe("The van broke down");
});

test("notes left open when the register locks are signed by nobody", async () => {
  const delivery = { ...opening.ITEMS[1]!, NAME: "Delivered?" };
  const { dispatch } = draw(<Checklist instance={exampleRun({ ...opening, ITEMS: [delivery] })} />);
  const { barista, cook } = exampleEmployees;
  act(() => void dispatch(updateEmployee(barista)));
  await press("No", "radio");
  await pass(1500);
  screen.getByPlaceholderText("Delivered?");
  // The barista leaves and the cook signs in without time passing between. The prompt must be
  // gone, or the barista's notes could be sent under the cook's name.
  act(() => void dispatch(updateEmployee(null)));
  act(() => void dispatch(updateEmployee(cook)));
  await pass();
  expect(screen.queryByPlaceholderText("Delivered?")).toBeNull();
});

/**
 * Replaced by the state setter when FollowedRun is drawn, which lets a test hand in a changed run
 * as an event would.
 */
let hear = (_run: ChecklistInstance) => {};
function FollowedRun({ run }: { run: ChecklistInstance }) {
  const [instance, setInstance] = useState(run);
  hear = setInstance;
  return <Checklist instance={instance} />;
}

test("what somebody types stays when another register answers the same task", async () => {
  const run = exampleRun();
  const [fridge, soup] = [opening.ITEMS[6]!, opening.ITEMS[8]!];
  draw(<FollowedRun run={run} />);
  const field = ({ NAME }: ChecklistItem) => screen.getAllByLabelText(NAME).at(-1)!;
  // The temperature field has focus and an unsent "3" when the event comes. It keeps the "3",
  // while the untouched soup field takes over "Leek".
  fireEvent(field(fridge), "focus");
  fireEvent.changeText(field(fridge), "3");
  const answers = [exampleTick(run, fridge, "41"), exampleTick(run, soup, "Leek")];
  act(() => hear({ ...run, TICKS: answers }));
  expect([fridge, soup].map((item) => field(item).props.value)).toEqual(["3", "Leek"]);
});

// The columns are the case, the PIN typed, the response to its lookup and the alert expected. The
// ".." row gets a role that is allowed, so its refusal has to come from the PIN itself.
test.each([
  ["no PIN", "", { ROLES: [{ ROLE_ID: 1 }] }, /needs an employee PIN/],
  ["a PIN that can't be looked up", "1/2", noAnswer, /could not be checked/],
  ["a PIN of another role", "1/2", { ROLES: [{ ROLE_ID: 4 }] }, /does not have permissions/],
  ["a PIN that would be another address", "..", { ROLES: [{ ROLE_ID: 1 }] }, /does not have permissions/],
])("nothing is sent with %s", async (_, pin, employee, told) => {
  draw(<Checklist instance={exampleRun(closing)} />);
  // Encoding turns "1/2" into "1%2F2", a single path segment. Dots are left as they are by
  // encodeURIComponent, so ".." would still change the path.
  answer({ [`employees/pin/${encodeURIComponent(pin)}`]: employee, "checklists/2/roles": [{ ROLE_ID: 1 }] });
  await press("Lock the back door", "checkbox");
  await pass(500);
  await submit("Enter employee pin", pin);
  await pass(1500);
  expect([alerts(), sentTo("checklists/instances/2/tick/22")]).toEqual([[expect.stringMatching(told)], []]);
});
