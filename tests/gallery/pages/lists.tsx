/*
 * Shows a searchable list of patrons beside the details of one, fed by a fetch that answers from
 * memory. Loading the module replaces the global fetch and puts a support text into the store,
 * both before the screen renders. The action bar, the sidebar and the page content are joined by
 * the slice they name, not by props passed between them.
 */
import { NavigationContainer } from "@react-navigation/native";
import { createStackNavigator } from "@react-navigation/stack";
import type { Patron } from "@/records/customers";
import { setupStore } from "@/store/setupStore";
import { updateSupportTexts } from "@/store/slices/shop";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { Row } from "@/ui/layout/Row";
import { stackOptions } from "@/ui/layout/stackOptions";
import { ActionBar } from "@/ui/lists/ActionBar";
import { PageContent } from "@/ui/lists/PageContent";
import { Sidebar } from "@/ui/lists/Sidebar";
import { TaveText } from "@/ui/text/TaveText";

const names = ["Ada Byron", "Grace Hopper", "Katherine Johnson", "Mary Jackson", "Radia Perlman", "Karen Jones"];

// A back office with 5,000 patrons, 25 to a page.
globalThis.fetch = async (url, options) => {
  // The last part of the path is the cursor, and only lower IDs are returned: 4976 gives 4975 down
  // to 4951. A part that is not a number becomes NaN, which compares false with each ID and gives
  // an empty page.
  const cursor = Number(String(url).split("/").pop());
  // A missing body or SEARCH becomes an empty text, which each name includes, so nothing is
  // filtered out.
  const search = JSON.parse(String(options?.body ?? "{}")).SEARCH?.toLowerCase() ?? "";
  // IDs run down from 5000 to 1, so the order already suits the cursor. Names repeat by remainder:
  // 5000 % 6 is 2, which gives Katherine Johnson.
  const patrons = Array.from({ length: 5000 }, (_, index) => ({ ID: 5000 - index, PHONE: "15555550123" }))
    .map((patron) => ({ ...patron, FULL_NAME: names[patron.ID % names.length] }))
    .filter(({ ID, FULL_NAME }) => ID < cursor && FULL_NAME?.toLowerCase().includes(search));
  await new Promise((resolve) => setTimeout(resolve, 100));
  return new Response(JSON.stringify({ success: true, data: patrons.slice(0, 25) }), {
    headers: { "Content-Type": "application/json" },
  });
};

const unread = {
  ID: 1,
  PHONE: "15555550123",
  NAME: null,
  CONTENT: "Open today?",
  DATE_CREATED: 0,
  DATE_CLOSED: null,
} as const;
setupStore().dispatch(updateSupportTexts([{ ...unread, USER_TEXT: 1 }]));

/**
 * The three sliceName values must stay the same, or the search, the list and the details would
 * work on different slices.
 */
const Patrons = () => (
  <BackgroundScreen>
    <ActionBar
      sliceName="patrons"
      placeholder="Search for a patron name or number"
      renderRightAccessory={() => <SquareButton icon="filter" white onPress={() => {}} />}
    />
    <Row flex>
      <Sidebar<Patron>
        sliceName="patrons"
        route="patrons"
        header="Patrons"
        renderItem={({ FULL_NAME, ID }, color) => (
          <TaveText style={{ color, fontSize: 18 }}>{`${FULL_NAME} ${ID}`}</TaveText>
        )}
      />
      <PageContent<Patron>
        sliceName="patrons"
        scrollEnabled
        renderElement={({ FULL_NAME }) => <TaveText style={{ fontSize: 36 }}>{FULL_NAME}</TaveText>}
        renderEmpty={() => <TaveText>Choose a patron</TaveText>}
      />
    </Row>
  </BackgroundScreen>
);

const Stack = createStackNavigator();

/** A screen with a long list and its details. */
export default function Lists() {
  return (
    <NavigationContainer>
      <Stack.Navigator screenOptions={stackOptions}>
        <Stack.Screen name="Patrons" component={Patrons} />
      </Stack.Navigator>
    </NavigationContainer>
  );
}
