import { NavigationContainer } from "@react-navigation/native";
import { act, screen } from "@testing-library/react-native";
import { answer, draw, noAnswer, pass, press } from "../../../tests/staffScreens";
import LabelsScreen from "./LabelsScreen";

jest.mock("@/backoffice/request");
jest.mock("@/platform/alert");

test("labels that did not come at the start are not said to be none, and are loaded here", async () => {
  let comeIntoView = () => {};
  const addListener = (_: string, react: () => void) => {
    comeIntoView = react;
    return () => {};
  };
  answer({ "labels/cache": noAnswer });
  draw(
    <NavigationContainer>
      <LabelsScreen navigation={{ addListener } as never} />
    </NavigationContainer>,
  );
  act(() => comeIntoView());
  await pass();
  expect(screen.queryByText("Labels (0)")).toBeNull();
  answer({ "labels/cache": { labels: [{ ID: 1, NAME: "Oat Milk", LINES: [] }] } });
  await press("Try Again");
  await screen.findByText("Labels (1)");
});
