// What only Android does.
import { exampleEmployees } from "@/records/examples";
import { type BackOffice, putAside, see, signIn, state, switchOff, switchOn, tap, unpack, until } from "./tablet";

declare const outside: { disk: { secrets: Map<string, string> } };

let demo: BackOffice;
beforeAll(async () => {
  demo = await unpack();
  switchOn();
  await signIn(demo);
}, 600_000);
afterAll(async () => {
  switchOff();
  await demo.close();
});

test("a register whose key store fails at first is still signed in", async () => {
  await putAside();
  const { device } = state().auth;
  switchOff();
  const { secrets } = outside.disk;
  // The spy sits on the map that outlives the restart, so the app meets it when it starts. After
  // five reads have thrown, the spy falls through to the real `get`.
  const failing = jest.spyOn(secrets, "get");
  for (let time = 0; time < 5; time++)
    failing.mockImplementationOnce(() => {
      throw new Error("Could not decrypt the value: android.security.KeyStoreException: System error");
    });
  switchOn();
  // The same device as before must come back, which takes a read that succeeds after the failed
  // ones.
  await until(() => expect(state().auth.device).toBe(device));
});

test("a register with a scanner, for which the tablet hides its keyboard, is unlocked by keys of its own", async () => {
  // Each digit is tapped on a key the app draws; no text is typed into a field.
  for (const digit of exampleEmployees.manager.PIN) await tap(digit);
  await see(/Employee:/);
});
