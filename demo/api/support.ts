// Text messages between the café and its customers.
import type { SupportText } from "@/records/shop";
import type { Routes } from "../call";
import { addText } from "../office/customers";
import type { Office } from "../office/office";

/**
 * Stores the café's own texts and closes conversations, for one phone number or for all, by dating
 * their open texts before the devices are told.
 */
export const supportRoutes: Routes = {
  "POST support/text/noorder": ({ office, tell, text }) =>
    addText(office, tell, text("PHONE"), text("CONTENT"), "café"),
  "DELETE support/text": ({ office, tell, text }) => {
    markRead(office, ({ PHONE }) => PHONE === text("PHONE"));
    tell("SUPPORT_TEXT_CLOSED", text("PHONE"));
  },
  "DELETE support/text/all": ({ office, tell }) => {
    markRead(office, () => true);
    tell("ALL_SUPPORT_TEXT_CLOSED", null);
  },
};

/**
 * Texts that are closed already are filtered out, so they keep their first date.
 */
function markRead({ supportTexts }: Office, isMeant: (text: SupportText) => boolean) {
  for (const text of supportTexts.filter((each) => !each.DATE_CLOSED && isMeant(each))) {
    supportTexts.put({ ...text, DATE_CLOSED: Date.now() });
  }
}
