/*
 * Draws templates with the sample ticket through a real store, and compares the texts that come
 * out with what each block's context should allow. The block styles are checked on their own, as
 * plain objects. The last test sends a view that throws through the picture queue, whose drawing
 * place, LabelDraw, has to be mounted first.
 */
import { act, render, screen } from "@testing-library/react-native";
import type { ReactElement } from "react";
import { Provider } from "react-redux";
import { exampleLocation } from "@/records/examples";
import { setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { fetchQRCode } from "../pictures/snapshot";
import { LabelDraw } from "../printing/LabelDraw";
import { SAMPLE_TICKET } from "../settings/receipts/sampleTicket";
import { boxStyle } from "./blockStyle";
import type { Block } from "./blocks";
import { PrintReceipt } from "./PrintReceipt";

/**
 * PrintReceipt takes its location from the store, so the example one is put in before anything is
 * drawn. The store is returned for tests that look at the state afterwards.
 */
function draw(view: ReactElement) {
  setRunning({ store: null });
  const store = setupStore({ shop: { location: exampleLocation } });
  render(<Provider store={store}>{view}</Provider>);
  return store;
}

const text = (CONTENT: string): Block => ({ TYPE: "TEXT", TEXT: { CONTENT } });

// AMOUNT in the first text is 2237 - 1085 - 380 = 772. A line has no TICKET_NUMBER, so that
// placeholder stays. Conditions of a repeating block are asked of each element: the card's 1280 is
// above 1000, the reward's 1000 is not. The null child is dropped, and the row with nonsense in it
// becomes an empty box.
test("repeated blocks see only their own element, and nonsense among them costs only itself", () => {
  const options = { TYPE: "OPTIONS", CHILDREN: [text("{{OPTION_NAME}}")] };
  const groups = { TYPE: "SELECTIONS", JOIN: text("/"), CHILDREN: [text("{{MODIFIER_NAME}}:"), options] };
  const CHILDREN = [
    text("{{LOCATION_NAME}} {{AMOUNT}} {{ITEM_NUMBER}}"),
    null,
    { TYPE: "ROW", CHILDREN: "none", CONDITIONS: 7 },
    { TYPE: "LINE_ITEMS", CHILDREN: [text("{{NAME}} {{TICKET_NUMBER}}"), groups] },
    { TYPE: "PAYMENTS", CONDITIONS: [{ KEY: "AMOUNT", OPERATOR: ">", VALUE: 1000 }], CHILDREN: [text("{{TYPE}}")] },
  ];
  draw(<PrintReceipt receipt={{ TYPE: "RECEIPT", CHILDREN } as Block} ticket={SAMPLE_TICKET} isReprint />);
  expect(screen.getAllByText(/./).map(({ props }) => props.children)).toEqual([
    "[REPRINTED TICKET]",
    "Marigold Café 772 1",
    ...["Cold Brew {{TICKET_NUMBER}}", "Temperature:", "Cold", "text", "/", "Syrup:", "Vanilla"],
    "Croissant {{TICKET_NUMBER}}",
    "VISA CREDIT *4242",
    "Powered by Tavero",
  ]);
});

// In a column the vertical word goes to justifyContent and the horizontal one to alignItems; a row
// swaps them.
test("a row aligns across what a column aligns along, and no unknown word reaches the layout", () => {
  const aligned = { VERTICAL_ALIGN: "CENTER", HORIZONTAL_ALIGN: "FLEX-END" };
  expect(boxStyle(aligned)).toMatchObject({ justifyContent: "center", alignItems: "flex-end", flexGrow: 1 });
  expect(boxStyle({ ...aligned, TYPE: "ROW" })).toMatchObject({ justifyContent: "flex-end", alignItems: "center" });
  // Each has the wrong count or no numbers: padding and margin take one or four, a border four, a
  // radius one.
  const sizes = { PADDING: "1 2", MARGIN: "a b c d", BORDER: "2", RADIUS: "1 2 3 4" };
  // "SPACE-BETWEEN" is a known word, but only along a box. A text is a column, so its horizontal
  // word goes across and is dropped.
  const odd = { TYPE: "TEXT", VERTICAL_ALIGN: "MIDDLE", HORIZONTAL_ALIGN: "SPACE-BETWEEN", BACKGROUND: "coffee" };
  expect(boxStyle({ ...sizes, ...odd })).toEqual(boxStyle({}));
});

function Broken(): never {
  throw new Error("broken");
}

// The failure is caught where the promise is made, so the rejection is never left unhandled. After
// it, the queue in `label.temp` must be empty, or the broken view would stay mounted, and the rest
// of the tree must still be there.
test("a view that throws fails its picture, and leaves the register standing", async () => {
  jest.spyOn(console, "error").mockImplementation(() => {});
  const store = draw(<LabelDraw />);
  let outcome: Promise<unknown> | undefined;
  // Only starts the picture: act flushes the drawing that this sets off, and the outcome is
  // awaited after it.
  await act(async () => {
    outcome = fetchQRCode(<Broken />, { room: 100, scale: () => 1 }).catch((failure) => failure.message);
  });
  expect(await outcome).toBe("broken");
  expect(store.getState().label.temp).toEqual([]);
  expect(screen.toJSON()).not.toBeNull();
});
