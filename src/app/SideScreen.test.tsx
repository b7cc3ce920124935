import { act } from "@testing-library/react-native";
import type { ComponentProps } from "react";
import { exampleDevices, exampleLocation } from "@/records/examples";
import { setRunning } from "@/running";
import { updateShop } from "@/store/slices/shop";
import { alerts, answer, draw, press, sentTo, submit } from "../../tests/staffScreens";
import SideScreen from "./SideScreen";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

test.each([
  ["Settings", "SETTINGS_PAGE_FULL"],
  ["Supply Chain", "SUPPLY_CHAIN_FULL"],
])("%s opens only for an employee who may see it", async (label, permission) => {
  const navigate = jest.fn();
  const props = {
    navigation: { navigate, closeDrawer() {} },
    state: { index: 0, routes: [{ name: "Register" }], history: [], default: "open" },
  } as unknown as ComponentProps<typeof SideScreen>;
  const store = draw(<SideScreen {...props} />);
  const settings = { SUPPLY_CHAIN_WHITELISTED: "1", PIN_PROTECT_POS_SETTINGS: "1", PIN_PROTECT_SUPPLY_CHAIN: "1" };
  act(() => void store.dispatch(updateShop({ location: exampleLocation, device: exampleDevices.front, settings })));
  let name = "Cart";
  setRunning({ contentContainer: { getCurrentRoute: () => ({ name }) } as never });
  const allowLate = () => {
    name = "Checkout"; // a customer pays by then
    return true;
  };
  for (const [answered, screens] of [
    [false, 0],
    [true, 1],
    [allowLate, 1],
  ] as const) {
    answer({ "permissions/employee/": answered });
    await press(label);
    await submit("Enter employee pin", "2468");
    expect(navigate).toHaveBeenCalledTimes(screens);
  }
  expect(alerts()).toEqual([expect.stringContaining("You do not have permission")]);
  const sent = { PIN: "2468", PERMISSIONS: [permission] };
  expect(sentTo("permissions/employee/")).toMatchObject([sent, sent, sent]);
});
