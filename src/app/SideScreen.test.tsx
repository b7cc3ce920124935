import { act } from "@testing-library/react-native";
import type { ComponentProps } from "react";
import { exampleDevices, exampleLocation } from "@/records/examples";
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
  for (const [isPermitted, screens] of [
    [false, 0],
    [true, 1],
  ] as const) {
    answer({ "permissions/employee/": isPermitted });
    await press(label);
    await submit("Enter employee pin", "2468");
    expect(navigate).toHaveBeenCalledTimes(screens);
  }
  expect(alerts()).toEqual([expect.stringContaining("You do not have permission")]);
  expect(sentTo("permissions/employee/")).toMatchObject([
    { PIN: "2468", PERMISSIONS: [permission] },
    { PIN: "2468", PERMISSIONS: [permission] },
  ]);
});
