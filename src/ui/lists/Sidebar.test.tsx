/*
 * Draws the search bar, the side list and the detail pane together over a real store, with only
 * the back office's `request` and the navigation hooks replaced. The three parts share the
 * `patrons` slice, so each step acts on one of them and checks what another shows. The first test
 * goes through picking, searching and resetting; the second lets loading fail and then reports the
 * connection as back.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { TextInput } from "react-native";
import { Provider } from "react-redux";
import { request } from "@/backoffice/request";
import type { Patron } from "@/records/customers";
import { updateSlice } from "@/store/reducer";
import { setupStore } from "@/store/setupStore";
import { updateSocketConnected } from "@/store/slices/hardware";
import { WHITE } from "../colors";
import { TaveText } from "../text/TaveText";
import { ActionBar } from "./ActionBar";
import { PageContent } from "./PageContent";
import { Sidebar } from "./Sidebar";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
// A screen that is in view from the start.
jest.mock("@react-navigation/native", () => ({
  useNavigation: () => {},
  // Runs the effect on mounting and its cleanup on unmounting, as gaining and losing focus would.
  // React is required in here because Jest lifts the mock above the imports.
  useFocusEffect: (effect: () => void) => jest.requireActual("react").useEffect(effect, [effect]),
}));

/**
 * The row draws its name in the colour it is given, which lets a test see which row is selected.
 */
const Patrons = () => (
  <>
    <ActionBar sliceName="patrons" placeholder="Search for a patron" />
    <Sidebar<Patron>
      sliceName="patrons"
      route="patrons"
      renderItem={({ FULL_NAME }, color) => <TaveText style={{ color }}>{FULL_NAME}</TaveText>}
    />
    <PageContent<Patron>
      sliceName="patrons"
      scrollEnabled
      renderElement={({ FULL_NAME }) => <TextInput aria-label="Notes" defaultValue={`About ${FULL_NAME}`} />}
      renderEmpty={() => <TaveText>Nobody</TaveText>}
    />
  </>
);

/** What scrolls the record. */
function findPane() {
  // Climbs from the notes field to the nearest native scroll view, or ends with null where there
  // is none.
  let view = screen.getByLabelText("Notes").parent;
  while (view && String(view.type) !== "RCTScrollView") view = view.parent;
  return view;
}

test("a list is searched, emptied and picked from", async () => {
  const patrons = ["Ada", "Grace"].map((FULL_NAME, index) => ({ ID: 2 - index, FULL_NAME }));
  // Only this path answers with the two patrons. The search asks for another one and gets an empty
  // list.
  jest.mocked(request).mockImplementation(async (path) => (path === "patrons/100000000" ? patrons : []) as never);
  const store = setupStore();
  render(
    <Provider store={store}>
      <Patrons />
    </Provider>,
  );

  fireEvent.press(await screen.findByText("Ada"));
  // Kept from before the second pick, to show that both the field and the scroll view are mounted
  // anew and not reused.
  const [notes, pane] = [screen.getByLabelText("Notes"), findPane()];
  fireEvent.press(screen.getByText("Grace"));
  expect(screen.getByLabelText("Notes")).not.toBe(notes); // nothing typed about one may stay for the other
  expect(findPane()).not.toBe(pane); // nor how far it was scrolled
  expect(screen.getByText("Grace")).toHaveStyle({ color: WHITE });

  const bar = screen.getByPlaceholderText("Search for a patron");
  fireEvent.changeText(bar, "Zoe");
  // Without `textSearch`, typing changes only the bar's own text; submitting is what puts it into
  // the slice.
  fireEvent(bar, "submitEditing");
  await screen.findByText("No Results");
  screen.getByText("Nobody");
  fireEvent.changeText(bar, "Zoe B"); // never searched for
  fireEvent.press(screen.getByText("Reset Search"));
  await screen.findByText("Ada");
  expect(bar).toHaveDisplayValue("");
  // The search left the selected ID in the slice, so Grace's record opens again once the list
  // holds her.
  expect(screen.getByLabelText("Notes")).toHaveDisplayValue("About Grace");

  await act(async () => store.dispatch(updateSlice({ patrons: { search: "Ada" } }))); // another screen leads here
  expect(bar).toHaveDisplayValue("Ada");
});

test("a list that an outage kept from loading comes by itself once the connection is back", async () => {
  const store = setupStore();
  jest.mocked(request).mockRejectedValue(new Error("offline"));
  render(
    <Provider store={store}>
      <Patrons />
    </Provider>,
  );
  await screen.findByText("Try Again");
  // The new answer must be in place before the connection is reported, since that report sets off
  // the next load.
  jest
    .mocked(request)
    .mockImplementation(async (path) => (path.endsWith("/100000000") ? [{ ID: 1, FULL_NAME: "Ada" }] : []) as never);
  act(() => void store.dispatch(updateSocketConnected(true)));
  await screen.findByText("Ada");
});
