// Which reader the Card Reader page shows: the one that asks for a card, until somebody chooses another.
import { findReader } from "../counter/cardReader";
import { awaitedSetup } from "../counter/cardSetups";
import { findWaiting, frontOf } from "../counter/otherReaders";
import { readersOf } from "../office/pairing";
import { readerOf } from "../office/readers";
import type { Demo } from "../server";

/** The registers whose readers want a card, and the payment or the card to be held that they want it for. */
export const findAsked = ({ office }: Demo) =>
  office.devices.list().flatMap(({ ID: device }) => {
    const reader = findReader(office, readerOf(device));
    const payment = reader.action?.status === "in_progress" && reader.action.payment;
    const others = [frontOf(device), ...readersOf(office, device).map(({ SERIAL_NUMBER }) => SERIAL_NUMBER)];
    const request = payment || awaitedSetup(reader) || others.map((id) => findWaiting(office, id)?.id).find(Boolean);
    return request ? [{ device, request }] : [];
  });

/** The page on this register's reader, until one asks for a card that doesn't do so yet. */
export const lookAt = (demo: Demo, device: number | string): string =>
  `/reader?device=${device}&during=${findAsked(demo).map(({ request }) => request)}`;
