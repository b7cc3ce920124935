import { type Doubt, sendOnce } from "@/backoffice/sendOnce";
import { sendText } from "@/backoffice/supportTexts";
import { getStore } from "@/running";
import { catchUp } from "@/store/actions/session/catchUp";

/** Sends texts to customers. One whose answer was lost is looked for in its thread: nobody should get it twice. */
export class Outbox {
  /** By phone number, the text that was sent last. */
  private readonly last = new Map<string, { text: string; doubt: Doubt }>();

  /** After a failure it can be asked for the same again. */
  send(phone: string, text: string): Promise<unknown> {
    if (this.last.get(phone)?.text !== text) this.last.set(phone, { text, doubt: {} });
    return sendOnce(this.last.get(phone)!.doubt, () => {
      const before = countSent(phone, text);
      return {
        send: () => sendText(phone, text),
        trace: async () => {
          await getStore()!.dispatch(catchUp());
          return countSent(phone, text) > before;
        },
        isRefusalFinal: true,
      };
    });
  }
}

const countSent = (phone: string, text: string) =>
  getStore()!
    .getState()
    .shop.supportTexts.filter(
      ({ PHONE, CONTENT, USER_TEXT }) => PHONE === phone && CONTENT === text && Number(USER_TEXT) !== 1,
    ).length;
