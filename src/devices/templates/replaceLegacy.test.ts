import { exampleDevices } from "@/records/examples";
import { exampleKitchenPrinter } from "@/records/examples/devices";
import { exampleMenu } from "@/records/examples/menu";
import { type LegacyPrinter, NO_FILTERS, type PrintFilters } from "@/records/printers";
import { setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { replaceLegacy } from "./replaceLegacy";

const { front, bar } = exampleDevices;
const [coffee, ...others] = exampleMenu.categories.map(({ ID }) => ({ CATEGORY_ID: ID }));
const [product] = exampleMenu.products;
const noKiosk = { PLATFORMS: { ...NO_FILTERS.PLATFORMS, KIOSK_ENABLED: 0 } } as const;

test.each<[Partial<LegacyPrinter>, Partial<PrintFilters>[], boolean]>([
  [{}, [], false],
  [{}, [{}], true],
  [{}, [{ CATEGORIES: [coffee!] }], false],
  [{}, [{ CATEGORIES: [coffee!] }, { CATEGORIES: others }], true],
  [{}, [{ CATEGORIES: [coffee!] }, { CATEGORIES: others, ...noKiosk }], false],
  [{ CATEGORIES: `[${coffee!.CATEGORY_ID}]` }, [{ CATEGORIES: [coffee!] }], true],
  [{ CATEGORIES: `[${coffee!.CATEGORY_ID}]`, PRINT_ALL_CATEGORIES: 1 }, [{ CATEGORIES: [coffee!] }], false],
  [{}, [{ PRODUCTS: [{ PRODUCT_ID: product!.ID }] }], false],
  [{}, [{ PRODUCTS: [{ PRODUCT_ID: 99_999 }] }], true], // it is gone, and filters nothing
  [{}, [noKiosk], false],
  [{ PLATFORMS: '["POS"]' }, [noKiosk], true],
  [{}, [{ TICKET_TYPES: [{ TICKET_TYPE_ID: 1 }] }], false],
  [{ TYPES: "[1]" }, [{ TICKET_TYPES: [{ TICKET_TYPE_ID: 1 }] }], true],
  [{ TYPES: "[1,2]" }, [{ TICKET_TYPES: [{ TICKET_TYPE_ID: 1 }] }], false],
  [{ TARGET_DEVICE_ID: null }, [{ DEVICES: [{ DEVICE_ID: front.ID }] }], false],
  [{}, [{ DEVICES: [{ DEVICE_ID: front.ID }] }], true], // it prints this device's orders alone
])("templates replace a legacy printer only where they print all that it does: %j, %j", (printer, filters, result) => {
  setRunning({ store: setupStore({ menu: exampleMenu, shop: { devices: [front, bar] } }) });
  const links = filters.map((filter) => ({ TOGGLE: { ...NO_FILTERS, ...filter } }));
  expect(replaceLegacy(links, { ...exampleKitchenPrinter(1, front, "10.0.0.9"), ...printer })).toBe(result);
});
