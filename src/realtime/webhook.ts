import { settingText } from "@/records/settings";
import type { Thunk } from "@/store/reducer";
import { ignore } from "@/values/ignore";

/** Tells the shop's own receiver, if this device has one. It is a stranger: no credential goes with the post. */
export const sendWebhook =
  (KEY: string, VALUE: unknown): Thunk =>
  (_, getState) => {
    const address = settingText(getState().shop.deviceSettings.LOCAL_WEBHOOK_URL);
    if (!address.trim()) return;
    fetch(address, {
      method: "POST",
      headers: { Accept: "application/json", "Content-Type": "application/json" },
      credentials: "omit",
      body: JSON.stringify({ KEY, VALUE }),
    })
      .then((reply) => reply.json())
      .catch(ignore);
  };

/** For an event that the receiver hears of before it changes anything here. */
export const reported =
  <Payload>(name: string, take: (payload: Payload) => Thunk) =>
  (payload: Payload): Thunk =>
  (dispatch) => {
    dispatch(sendWebhook(name, payload));
    dispatch(take(payload));
  };
