import { act, screen } from "@testing-library/react-native";
import { MINUTE } from "@/records/common";
import { noteOutage } from "@/store/actions/session/readLocation";
import { updateSocketConnected } from "@/store/slices/hardware";
import { answer, draw, pass } from "../../../tests/staffScreens";
import DeliveryScreen from "./DeliveryScreen";

jest.mock("@/backoffice/request");
jest.mock("@/platform/alert");
jest.mock("@react-navigation/native", () => ({ useNavigation: () => {}, useFocusEffect: () => {} }));

const navigation = { isFocused: () => true, addListener: () => () => {} } as never;

test("a driver who began while the line was down is there soon after it is back", async () => {
  const store = draw(<DeliveryScreen navigation={navigation} />);
  const theo = { ID: 3, EMPLOYEE_ID: 7, FULL_NAME: "Theo", DATE_START: Date.now(), DATE_END: null, DELIVERY: 1 };
  answer({ "partner/cache?FORCE_FULL=true": { timesheets: [theo] } });
  act(() => {
    for (const isDown of [true, false]) store.dispatch(noteOutage(isDown));
    store.dispatch(updateSocketConnected(true));
  });
  await pass(MINUTE);
  screen.getByText("Theo");
});
