import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { createRef } from "react";
import { Provider } from "react-redux";
import type { ReactTestInstance } from "react-test-renderer";
import { request } from "@/backoffice/request";
import { askTickets } from "@/backoffice/tickets";
import { MINUTE } from "@/records/common";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, examplePaidTicket, exampleTicket } from "@/records/examples/tickets";
import { CUSTOMIZATION_TYPES, ITEM_WEIGHT_MODIFIER_TYPE } from "@/records/menu";
import type { DeviceSettings, LocationSettings } from "@/records/settings";
import type { Delivery, LineItem, LineItemSelection, TicketRecord } from "@/records/tickets";
import { setupStore } from "@/store/setupStore";
import { updateShop } from "@/store/slices/shop";
import { SheetLayer } from "@/ui/dialogs/SheetLayer";
import { CompleteTicketModal } from "./CompleteTicketModal";
import TicketCard from "./TicketCard";

jest.mock("@/backoffice/request", () => ({ request: jest.fn(async () => {}) }));
jest.mock("@/backoffice/tickets", () => ({ askTickets: jest.fn(async () => {}) }));

const { latte, croissant } = exampleProducts;
const NOW = Date.now();
const begun = { DATE_STARTED: NOW };
const done = { DATE_STARTED: NOW - MINUTE, DATE_COMPLETED: NOW - MINUTE };

interface Options {
  ticket?: Partial<TicketRecord>;
  settings?: LocationSettings;
  deviceSettings?: DeviceSettings;
}

/** Draws the card of a ticket with the lines 1 (a latte) and 2 (a croissant). */
function draw(latteIs: Partial<LineItem>, croissantIs: Partial<LineItem>, options: Options = {}) {
  const { ticket, settings = {}, deviceSettings = {} } = options;
  const store = setupStore();
  store.dispatch(updateShop({ settings, deviceSettings }));
  const record = exampleTicket({
    UNIQUE_ID: "tick_1",
    NAME: "Ada",
    ITEMS: [exampleLine(latte, { ID: 1, ...latteIs }), exampleLine(croissant, { ID: 2, ...croissantIs })],
    ...ticket,
  });
  const dialog = createRef<CompleteTicketModal>();
  const started = Boolean(record.DATE_STARTED) || record.ITEMS.some((line) => line.DATE_STARTED || line.DATE_COMPLETED);
  const drawCard = (ITEMS: LineItem[]) => (
    <Provider store={store}>
      <SheetLayer>
        <TicketCard
          ticket={{ ...record, FILTERED_ITEMS: ITEMS }}
          started={started}
          onPress={() => {}}
          completeRef={() => dialog.current}
        />
        <CompleteTicketModal ref={dialog} onlyAnswers />
      </SheetLayer>
    </Provider>
  );
  render(drawCard(record.ITEMS));
  /** News of the latte. */
  return (news: Partial<LineItem>) =>
    screen.rerender(drawCard(record.ITEMS.map((line) => (line.ID === 1 ? { ...line, ...news } : line))));
}

const tap = (name: string | RegExp, role: "button" | "checkbox" = "button") =>
  act(async () => void fireEvent.press(screen.getByRole(role, { name })));

/** What the back office was asked to do. */
const asked = () =>
  [request, askTickets].flatMap((client) =>
    jest.mocked(client).mock.calls.map(([path, method, body]) => `${method} ${path} ${JSON.stringify(body)}`),
  );

beforeEach(() => jest.clearAllMocks());

const expo = { deviceSettings: { TICKET_EXPO_SCREEN: "1" } };

test.each<[what: string, latte: Partial<LineItem>, croissant: Partial<LineItem>, Options, tap: string, sent: string]>([
  ["begins", {}, {}, {}, "Start Ticket", 'PATCH tickets/tick_1/lines {"ITEMS":[1,2]}'],
  ["ends", begun, begun, {}, "Close Ticket", 'POST tickets/tick_1/lines {"ITEMS":[1,2]}'],
  [
    "ends with a line that nobody began",
    { DATE_COMPLETED: NOW },
    {},
    {},
    "Close Ticket",
    'POST tickets/tick_1/lines {"ITEMS":[1,2]}',
  ],
  ["takes back", begun, done, {}, "Reset Ticket", 'DELETE tickets/tick_1/lines {"ITEMS":[1,2]}'],
  ["leaves the expo screen", done, done, expo, "Close Ticket", "POST tickets/tick_1/expo {}"],
  [
    "leaves the expo screen, begun by others",
    {},
    {},
    { ...expo, ticket: { DATE_STARTED: NOW } },
    "Close Ticket",
    "POST tickets/tick_1/expo {}",
  ],
  ["ends a line", begun, begun, {}, "Latte", 'POST tickets/tick_1/lines {"ITEMS":[1]}'],
  ["takes a line back", done, begun, {}, "Latte", 'DELETE tickets/tick_1/lines {"ITEMS":[1]}'],
])("%s", async (_, latteIs, croissantIs, options, target, sent) => {
  draw(latteIs, croissantIs, options);
  await tap(target === "Latte" ? /Latte/ : target, target === "Latte" ? "checkbox" : "button");
  expect(asked()).toEqual([sent]);
});

test("a line that another cook has just ticked off stays done", async () => {
  draw({ DATE_COMPLETED: Date.now() }, begun);
  await tap(/Latte/, "checkbox");
  expect(asked()).toEqual([]);
  screen.unmount();

  const tell = draw(begun, begun);
  tell(done); // on a slow line, long after
  await tap(/Latte/, "checkbox");
  expect(asked()).toEqual([]);
});

test("a line that was ticked by mistake is taken back, whatever else the card has just been told", async () => {
  const tell = draw(done, begun);
  tell({});
  await tap(/Latte/, "checkbox");
  expect(asked()).toEqual(['DELETE tickets/tick_1/lines {"ITEMS":[1]}']);
});

test("where the location wants that, the last line asks first", async () => {
  draw(begun, begun, { settings: { CONFIRM_COMPLETE_ORDER: "0" } });
  await tap(/Latte/, "checkbox");
  expect(asked()).toHaveLength(1);
  screen.unmount();
  jest.clearAllMocks();

  draw(done, begun, { settings: { CONFIRM_COMPLETE_ORDER: "0" } });
  await tap(/Butter Croissant/, "checkbox");
  expect(screen.getByText("Do you want to complete Ada’s order?")).toBeOnTheScreen();
  await tap("No");
  expect(asked()).toEqual([]);
  await tap("Close Ticket");
  await tap("Yes");
  expect(asked()).toEqual(['POST tickets/tick_1/lines {"ITEMS":[1,2]}']);
});

test("what the expo screen has closed says so, and asks before food in the making is gone everywhere", async () => {
  draw(begun, done, { ...expo, ticket: { DATE_CLOSED: NOW } });
  expect(screen.getByText("Closed. 1 item is still being made.")).toBeOnTheScreen();
  await tap("Close Ticket");
  expect(screen.getByText("1 item is still being made. Do you want to complete Ada’s order?")).toBeOnTheScreen();
  expect(asked()).toEqual([]);
  await tap("Yes");
  expect(asked()).toEqual(['POST tickets/tick_1/lines {"ITEMS":[1,2]}']);
});

test("the expo screen asks before it closes a table's next round with the one that is handed out", async () => {
  draw(done, done, { ...expo, ticket: { linesElsewhere: 2 } as Partial<TicketRecord> });
  await tap("Close Ticket");
  expect(screen.getByText(/^2 items of another round must still be handed out/)).toBeOnTheScreen();
  await tap("No");
  expect(asked()).toEqual([]);
});

test("tells an order that isn't paid yet from one whose card is held, one that pays at the door, and a table, which pays later", () => {
  const signs = (ticket: Partial<TicketRecord>) => {
    draw({}, {}, { ticket });
    const shown = ["Pays at the door", "UP", "Card held, not charged"].filter(
      (sign) => screen.queryByText(sign) ?? screen.queryByLabelText(sign),
    );
    screen.unmount();
    return shown;
  };
  const { PAYMENT_INTENT } = exampleTicket();
  expect(signs({})).toEqual(["UP"]);
  expect(signs({ PAYMENT_INTENT: { ...PAYMENT_INTENT, PRE_AUTHORIZATION_ID: "pi_1" } })).toEqual([
    "Card held, not charged",
  ]);
  expect(signs({ TICKET_TYPE_TYPE: "TABLE" })).toEqual([]);
  const DELIVERY = { PAY_AT_DOOR: 1 } as Delivery;
  expect(signs({ DELIVERY })).toEqual(["Pays at the door", "UP"]);
  expect(signs({ DELIVERY, PAYMENT_INTENT: examplePaidTicket().PAYMENT_INTENT })).toEqual([]);
});

test("says what to make, and nothing of its price", () => {
  const choice = (
    MODIFIER_ID: number | null,
    MODIFIER_NAME: string,
    OPTION_NAME: string,
    more: Partial<LineItemSelection>,
  ) =>
    ({ MODIFIER_ID, MODIFIER_NAME, OPTION_NAME, MODIFIER_TYPE: 0, QUANTITY: 1, SEQ: 3, ...more }) as LineItemSelection;
  const SELECTIONS = [
    choice(1, "Price", "Price", { MODIFIER_TYPE: CUSTOMIZATION_TYPES.AUTOMATIC_VARIANT }),
    choice(2, "Syrup", "Vanilla", { QUANTITY: 2 }),
    choice(3, "Milk", "Oat", { SEQ: 2 }),
    choice(2, "Syrup", "Caramel", {}),
    choice(4, "Size", "Large", { SEQ: 9, MODIFIER_TYPE: CUSTOMIZATION_TYPES.VARIANT }),
    choice(null, "", "3.4 units", { SEQ: Number.MAX_VALUE, MODIFIER_TYPE: ITEM_WEIGHT_MODIFIER_TYPE }),
  ];
  const details = () => screen.getAllByText(/(Large|Oat|Caramel|Price|units)$/).map(textOf);
  draw({ QUANTITY: 2, SELECTIONS }, {});
  expect(screen.getByText("(x2) Latte")).toBeOnTheScreen();
  expect(details()).toEqual(["Size:  Large", "Milk:  Oat", "Syrup:  Vanilla (2), Caramel", "3.4 units"]);
  screen.unmount();
  draw({ SELECTIONS }, {}, { deviceSettings: { IGNORE_MODIFIER_NAMES: "1" } });
  expect(details()).toEqual(["Large", "Oat", "Vanilla (2), Caramel", "3.4 units"]);
  screen.unmount();
  draw({ SELECTIONS: undefined, NOTES: "no\x1b nuts" }, {}); // as some platforms send it
  expect(screen.getByText("Notes: no nuts")).toBeOnTheScreen();
});

test("a prompt that was answered with nothing shows all the same", () => {
  const answer = { Prompts: { FULL_NAME: "Any allergies?", SHORT_NAME: "Allergies" } };
  const PROMPT_RESPONSES = [{ ...answer, Prompt_Responses: { ID: 1, RESPONSE: "" } }];
  draw({}, {}, { ticket: { PROMPT_RESPONSES, NOTES: "" } });
  expect(screen.getByText(/^Allergies:/)).toBeOnTheScreen();
  expect(screen.queryByText(/Notes:/)).toBeNull();
});

const textOf = (part: ReactTestInstance | string): string =>
  typeof part === "string" ? part : part.children.map(textOf).join("");
