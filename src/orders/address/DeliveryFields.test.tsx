/*
 * Checks the delivery fields inside a real form, with fetch replaced by requests that wait in a
 * list until a test answers them. That lets replies arrive late or out of order, as on a slow
 * line. The tests type, answer by position in the list, and then look at the screen and at the
 * form's latest values.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { TaveForm } from "@/ui/fields/TaveForm";
import { DeliveryFields } from "./DeliveryFields";
import { type DeliveryValues, deliveryValues, toDeliveryOrder } from "./deliveryForm";

/** The maps service's requests, which a test answers when and in what order it likes. */
let asked: { query: string; answer: (reply: object) => Promise<void> }[];
let values: DeliveryValues;

const ADDRESS = { LINE_ONE: "9 Old Mill Road", LINE_TWO: "4B", CITY: "Alder Bay", STATE: "WA", ZIPCODE: "98398" };

beforeEach(() => {
  // Emptied before each test, so positions count from 0.
  asked = [];
  globalThis.fetch = ((address: string) =>
    new Promise((resolve) => {
      asked.push({
        query: address.split("?")[1]!,
        // The act call lets the state updates that follow a reply finish before the test goes on.
        answer: (reply) => act(async () => resolve({ json: async () => reply } as Response)),
      });
    })) as typeof fetch;
  const start = deliveryValues({ PAY_AT_DOOR: 1, ADDRESS: { ...ADDRESS, NOTES: null, LATITUDE: 47, LONGITUDE: -122 } });
  render(
    <TaveForm values={start} onSubmit={() => {}}>
      {({ options }) => {
        // Copied out at each render, so the tests see what the form holds now.
        values = options.values;
        return <DeliveryFields options={options} />;
      }}
    </TaveForm>,
  );
});

const type = (text: string) =>
  act(async () => fireEvent.changeText(screen.getByPlaceholderText("Street address"), text));
const suggests = (description: string) => ({ predictions: [{ place_id: description, description }] });

test("a street that is typed over has no place until one is picked, and only its latest text gets suggestions", async () => {
  expect(toDeliveryOrder(values)).toMatchObject({ PAY_AT_DOOR: 1, ADDRESS: { LINE_TWO: "4B", LATITUDE: 47 } });
  // Three texts make three requests, asked[0] to asked[2]; none is answered yet.
  for (const text of ["F", "Fe", "Ferry & #"]) await type(text);
  expect(toDeliveryOrder(values)).toBeNull();
  expect(values).toMatchObject({ lineTwo: "", city: "", zipcode: "" }); // a flat there is none here
  fireEvent.changeText(screen.getByPlaceholderText("Unit/Apt"), "7");
  expect(asked[2]!.query).toBe("types=address&key=local&input=Ferry%20%26%20%23");
  await asked[2]!.answer(suggests("Ferry Landing"));
  // The reply to "F" comes after the one to the latest text and must not replace its list.
  await asked[0]!.answer(suggests("Fern Hollow"));
  expect(screen.queryByText("Fern Hollow")).toBeNull();

  fireEvent.press(screen.getByText("Ferry Landing"));
  expect(asked[3]!.query).toBe("address=Ferry%2CLanding&key=local");
  const address_components = [{ long_name: "Ferry Landing", short_name: "Ferry Ldg", types: ["route"] }];
  await asked[3]!.answer({ results: [{ geometry: { location: { lat: 1, lng: 2 } }, address_components }] });
  // The reply to "Fe" comes only after the pick, and must not open the list again.
  await asked[1]!.answer(suggests("Fern Hollow"));
  expect(screen.queryByText(/Fer/)).toBeNull();
  // Nothing of the former address stays beside the new place.
  expect(values).toMatchObject({
    lineOne: " Ferry Landing",
    lineTwo: "7",
    city: "",
    zipcode: "",
    latitude: 1,
    longitude: 2,
  });
});

test("a suggestion that can't be found says so, and fills nothing in", async () => {
  await type("Nowhere");
  await asked[0]!.answer(suggests("Nowhere Lane"));
  fireEvent.press(screen.getByText("Nowhere Lane"));
  // The lookup is the second request here; it gets a reply, but one without a place.
  await asked[1]!.answer({ results: [] });
  expect(screen.getByText(/could not be looked up/)).toBeTruthy();
  expect(toDeliveryOrder(values)).toBeNull();
});
