import { exampleDevices, exampleLocation } from "@/records/examples";
import { exampleReceiptPrinter } from "@/records/examples/devices";
import { examplePaidTicket } from "@/records/examples/tickets";
import { pictureOn, scan, strips } from "../../../tests/paper";
import { composeReceipt, fetchPayCode } from "../printing/customerReceipt";
import { Slip } from "../printing/Slip";
import { drawDots, isBlack, toDots } from "./dots";

test("transparent is paper, a pale stroke is black, and an even grey is a raster", () => {
  const row = (pixel: (x: number) => [grey: number, alpha: number]) => {
    const data = Uint8Array.from({ length: 16 * 8 * 4 }, (_, at) => pixel((at >> 2) % 16)[at % 4 === 3 ? 1 : 0]);
    const dots = toDots({ width: 16, height: 8, data });
    return Array.from({ length: 16 }, (_, x) => (isBlack(dots, x, 4) ? "#" : ".")).join("");
  };
  expect(row((x) => [0, x < 4 ? 255 : 0])).toBe("####............");
  // The stroke's 204 differs from the paper's 255 by 51, more than an outline needs, and 2 * 204
  // is below 204 + 255: black.
  expect(row((x) => [x >= 4 && x < 7 ? 204 : 255, 255])).toBe("....###.........");
  // Row 4 uses the raster's first four thresholds, 247, 119, 215 and 87: 128 is below the first
  // and third.
  expect(row(() => [128, 255])).toBe("#.#.#.#.#.#.#.#.");
});

test("a long picture lies on the paper dot for dot, without gaps between its bands", () => {
  // 700 rows make bands of 256, 256 and 188.
  const long = drawDots({ width: 576, height: 700 }, (x, y) => (x * 7 + y * 3) % 11 < 4);
  const [strip] = strips(new Slip().picture(long).cut());
  expect(Buffer.from(pictureOn(strip!).bits).equals(long.bits)).toBe(true);
});

test("both copies of a table's receipt have a code that leads to its ticket", async () => {
  const shop = { location: exampleLocation, settings: { TABLE_SERVICE_PRINT_QR_CODE: "1" } };
  const ticket = examplePaidTicket({ TICKET_TYPE_TYPE: "TABLE" });
  const printer = exampleReceiptPrinter(1, exampleDevices.front, "");
  const copies = strips(composeReceipt(ticket, printer, shop, await fetchPayCode(ticket, shop)));
  const page = [`http://localhost:6969/ticket/${ticket.UNIQUE_ID}`];
  expect(await Promise.all(copies.map((copy) => scan(pictureOn(copy))))).toEqual([page, page]);
  // Not awaited: without a code the result has to be null itself, not a promise of it.
  expect(fetchPayCode({ ...ticket, TICKET_TYPE_TYPE: "IN-STORE" }, shop)).toBeNull();
  expect(fetchPayCode(ticket, { ...shop, settings: {} })).toBeNull();
});
