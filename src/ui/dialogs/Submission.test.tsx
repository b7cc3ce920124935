import { showAlert } from "./alerts";
import { type Message, Submission } from "./Submission";

jest.mock("./alerts");
beforeEach(() => jest.clearAllMocks());

const failed: Message = ["Error", "It was not saved."];
const unanswered: Message = ["No Answer", "It may have been saved."];

test("a second tap sends nothing, and the answer to what was abandoned closes nothing", async () => {
  const saving = new Submission();
  const steps = { send: jest.fn(async () => 7), done: jest.fn(), failed };
  expect(await Promise.all([saving.run(steps), saving.run(steps)])).toEqual([true, false]);
  const late = saving.run(steps);
  saving.abandon();
  expect(await late).toBe(false);
  expect(steps.send).toHaveBeenCalledTimes(2);
  expect(steps.done.mock.calls).toEqual([[7]]);
});

test("work that is asked for twice is done once, and again after it has failed", async () => {
  const printing = new Submission();
  const print = jest.fn(() => Promise.reject(new Error("The printer is off")));
  const [first, second] = await Promise.allSettled([printing.during(print), printing.during(print)]);
  expect([first.status, second.status, print.mock.calls.length]).toEqual(["rejected", "fulfilled", 1]);
  await expect(printing.during(print)).rejects.toThrow("off");
});

test.each([
  ["a refusal", { success: false, error: "RULE_INVALID" }, failed],
  ["no answer", new TypeError("Network request failed"), unanswered],
])("%s is told as what it is, and the button works again", async (_, failure, message) => {
  const saving = new Submission();
  await saving.run({ send: () => Promise.reject(failure), failed, unanswered });
  expect(showAlert).toHaveBeenCalledWith(...message);
  expect(saving.isBusy).toBe(false);
});
