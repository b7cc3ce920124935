/*
 * Follows a device through binding, sign-in and sign-out, with the back office and the question to
 * the user mocked. The thunks are judged by the state, by what secureStorage holds and by the
 * texts they return. Unsent records move between the store and a place kept for their location, so
 * the order of resetStore and bindDevice decides which of them a test finds in the store.
 */
import { request } from "@/backoffice/request";
import { secureStorage } from "@/platform/secureStorage";
import { setRunning } from "@/running";
import { confirmAlert } from "@/store/confirmAlert";
import { type SavedState, setupStore } from "@/store/setupStore";
import { updateOfflineTickets } from "@/store/slices/offline";
import { bindDevice, describeLogout, describeUnsent, executeLogin, executeLogout, resetStore } from "./session";

jest.mock("@/backoffice/request");
jest.mock("@/store/confirmAlert");

const answer = jest.mocked(request);
const ask = jest.mocked(confirmAlert);
beforeEach(() => jest.resetAllMocks());

function setup(saved: object) {
  setRunning({ store: null });
  return setupStore(saved as SavedState);
}

const sale = (name: string) => ({ UNIQUE_ID: `tick_${name}`, NAME: name }) as never;

test("sales and punches not yet sent are told, and wait for their own location: through a sign-out, and while another one is served", async () => {
  const { dispatch, getState } = setup({
    auth: { token: "token", device: "one", location: 1, codePushToken: "beta" },
    offline: {
      tickets: [sale("a"), sale("b")],
      timecards: [{ PIN: "1234", TIMESTAMP: 5, EMPLOYEE_ROLE_ID: null }],
      crypt: { UNIQUE_ID: "key" },
    },
  });
  expect(dispatch(describeUnsent())).toContain("2 sales and 1 time stamp have not been sent yet. They stay");
  // One record is left, so the verb and the pronoun turn singular, too.
  dispatch(updateOfflineTickets([]));
  expect(dispatch(describeUnsent())).toContain("1 time stamp has not been sent yet. It stays");
  dispatch(updateOfflineTickets([sale("a"), sale("b")]));
  // Sets the queue aside for location 1 before the state is emptied. The update channel's token
  // outlasts that.
  dispatch(resetStore());
  expect(getState().offline.tickets).toEqual([]);
  expect(getState().auth).toMatchObject({ token: null, location: null, codePushToken: "beta" });
  expect(dispatch(describeUnsent())).toBe("");

  await dispatch(bindDevice("two", 2));
  expect(getState().offline.tickets).toEqual([]);
  dispatch(updateOfflineTickets([sale("c")]));
  // The device still belongs to location 2, so bindDevice resets the store itself: sale c is set
  // aside, and the records of location 1 come back.
  await dispatch(bindDevice("one", 1)); // without a sign-out in between
  expect(getState().offline).toMatchObject({
    tickets: [sale("a"), sale("b")],
    timecards: [{ PIN: "1234" }],
    crypt: { UNIQUE_ID: "key" },
  });
  // The location is the same, so nothing is reset, and the two sales must not become four.
  await dispatch(bindDevice("one", 1)); // a second try of the same set-up
  expect(getState().offline.tickets).toHaveLength(2);
  await dispatch(bindDevice("two", 2));
  expect(getState().offline.tickets).toEqual([sale("c")]);
});

test("a sign-in that may bind no location fails, and keeps its token", async () => {
  const { dispatch, getState } = setup({ entry: { phone: "15550100000", unique: "pending" } });
  // The answers are used up in order: the first completes the sign-in, the second lists the
  // locations. The token is stored between the two, which is why it outlasts the failure.
  answer.mockResolvedValueOnce("new token").mockResolvedValueOnce({ account: { ID: 1 }, locations: [] });
  await expect(dispatch(executeLogin("123456"))).rejects.toBe("INSUFFICIENT_PERMISSION");
  expect(answer.mock.calls[0]).toMatchObject(["login/complete", "POST", { UNIQUE: "pending", TOKEN: "123456" }]);
  expect(getState().auth).toMatchObject({ token: "new token", account: null });
  expect(await secureStorage.get("user-token")).toBe("new token");

  const outage = new TypeError("Network request failed"); // says nothing about what the account may do
  answer.mockResolvedValueOnce("new token").mockRejectedValueOnce(outage);
  // The very same error has to come through; only a refusal is turned into
  // INSUFFICIENT_PERMISSION.
  await expect(dispatch(executeLogin("123456"))).rejects.toBe(outage);

  answer.mockRejectedValueOnce({ error: "TOKEN_INVALID" });
  await expect(dispatch(executeLogin("000000"))).rejects.toEqual({ error: "TOKEN_INVALID" });
});

test("a sign-out asks, and waits for the back office unless it is forced", async () => {
  const { dispatch } = setup({ auth: { token: "token" } });
  await secureStorage.set("user-token", "token");
  ask.mockRejectedValueOnce(undefined);
  await expect(dispatch(executeLogout())).rejects.toBeUndefined();
  // Not even describeLogout has asked anything, since it skips its request while the line isn't
  // connected.
  expect(answer).not.toHaveBeenCalled();

  answer.mockRejectedValue({ error: "DOWN" });
  await expect(dispatch(executeLogout())).rejects.toEqual({ error: "DOWN" });
  // The credentials are removed only after the back office has answered, so a failed sign-out can
  // be tried again.
  expect(await secureStorage.get("user-token")).toBe("token");

  const forced = dispatch(executeLogout(true));
  // One call is from the failed try above. The other is counted before anything is awaited, which
  // shows that the forced request leaves synchronously.
  expect(answer).toHaveBeenCalledTimes(2); // at once: the store is emptied next
  await forced;
  expect(await secureStorage.get("user-token")).toBeNull();
});

// Each row gives the hardware state, what the request for the sign-in's validity fails with, and
// whether the warning is due. In the first row nothing is asked, so its failure is null. A refusal
// proves that the back office can be reached, so only a failure of the network warns.
test.each([
  ["an outage", { connected: false }, null, true],
  ["a line that has just died", { connected: true }, new TypeError("Network request failed"), true],
  ["an ended sign-in", { isSignedOut: true }, { error: "SESSION_EXPIRED" }, false],
  ["an ended sign-in in an outage", { isSignedOut: true }, new TypeError("Network request failed"), true],
])("who would log out in %s reads whether somebody can sign in again", async (_, hardware, failure, isWarned) => {
  const { dispatch } = setup({ hardware });
  answer.mockRejectedValue(failure);
  expect((await dispatch(describeLogout())).includes("nobody can sign in again")).toBe(isWarned);
});
