// Who stands at the counter, and what they do there: none of it is a request.

import { exampleDevices } from "@/records/examples";
import type { News } from "../events";
import { addText } from "../office/customers";
import { readerOf } from "../office/readers";
import { scanOf } from "../office/scans";
import type { Run } from "../opening";
import { type CardKind, decline, findReader, type Tell, tap } from "./cardReader";

type Device = { ID: number };

export function makePeople(getRun: () => Run) {
  function happen(device: number, action: (tell: Tell) => void) {
    const { office, change } = getRun();
    const location = office.devices.get(device)?.LOCATION_ID ?? 0;
    change(() => {
      const news: News[] = [];
      action((name, payload, to) => news.push({ name, payload, to, location, device }));
      return news;
    });
  }

  return {
    /** The card reader of a register, and the customer in front of it. */
    reader(device: Device = exampleDevices.front) {
      const id = readerOf(device.ID);
      return {
        id,
        get action() {
          return findReader(getRun().office, id).action;
        },
        tap: (card: CardKind = "plain", tip = 0) =>
          happen(device.ID, (tell) => tap(getRun().office, tell, id, card, tip)),
        decline: () => happen(device.ID, (tell) => decline(getRun().office, tell, id)),
      };
    },
    /** A customer's phone: it writes to the café, and scans the code of a register. */
    customer: (phone: string) => ({
      write: (text: string) =>
        happen(exampleDevices.front.ID, (tell) => addText(getRun().office, tell, phone, text, "customer")),
      scanAt: ({ ID }: Device) => happen(ID, (tell) => tell("SCAN_CODE", scanOf(getRun().office, phone, ID))),
    }),
    /** Sends an event to a location's devices, as a change elsewhere would. */
    tell: (name: string, payload: unknown, device: Device = exampleDevices.front) =>
      happen(device.ID, (tell) => tell(name, payload)),
  };
}
