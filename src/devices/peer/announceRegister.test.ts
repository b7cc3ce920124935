import { exampleDevices } from "@/records/examples";
import { setupStore } from "@/store/setupStore";
import { updateShop } from "@/store/slices/shop";
import { announceRegister } from "./announceRegister";

const mockCalls: string[] = [];
let mockChange: (state: string) => void;
jest.mock("@/platform/localNetwork", () => ({
  publishZeroconfService: (name: string, port: number) => mockCalls.push(`${name}:${port}`),
  unpublishZeroconfService: (name: string) => mockCalls.push(`not ${name}`),
}));
jest.mock("@/platform/appState", () => ({
  appState: {
    current: () => "active",
    onChange(listener: typeof mockChange) {
      mockChange = listener;
      return () => {};
    },
  },
}));

test("a register with a companion announces itself, and anew when the app comes back", async () => {
  jest.useFakeTimers();
  const { dispatch } = setupStore();
  const device = { ...exampleDevices.front, ID: 3, NAME: "Front_Bar" };
  dispatch(updateShop({ device, deviceSettings: {} }));
  announceRegister();
  expect(mockCalls).toEqual([]);

  dispatch(updateShop({ deviceSettings: { CARD_READER_V2: "1" } }));
  announceRegister();
  for (const state of ["active", "background", "active"]) mockChange(state);
  await jest.advanceTimersByTimeAsync(1500);
  expect(mockCalls).toEqual(["3-FrontBar:12398", "not 3-FrontBar", "3-FrontBar:12398"]);
});
