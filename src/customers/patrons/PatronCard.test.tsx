/*
 * Draws the patron card with a faked back office and checks its two order figures against more
 * orders than its history box shows.
 */
import { screen } from "@testing-library/react-native";
import { examplePatrons } from "@/records/examples/customers";
import { answer, draw, pass } from "../../../tests/staffScreens";
import PatronCard from "./PatronCard";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

test("what a patron has spent is the sum of all their orders, also of those that the card doesn't list", async () => {
  const [ada] = examplePatrons(1);
  // Six totals from 1001 to 1006 cents make 6021, so $60.21; the first five alone would give
  // $50.15.
  const ORDERS = [1, 2, 3, 4, 5, 6].map((ID) => ({ ID, TOTAL: 1000 + ID, DATE_SENT: ID }));
  answer({ [`device/patron/${ada!.ID}`]: { ...ada, POINTS: 40, ORDERS } });
  draw(<PatronCard patron={ada!} onBack={() => {}} />);
  await pass();
  // The texts come in the order they are drawn, and a figure's value stands directly before its
  // label, hence the index minus one.
  const texts = screen.getAllByText(/./).map(({ props }) => props.children);
  for (const [label, value] of [
    ["Total Spend", "$60.21"],
    ["Total Orders", 6],
  ]) {
    expect(texts[texts.indexOf(label) - 1]).toBe(value);
  }
});
