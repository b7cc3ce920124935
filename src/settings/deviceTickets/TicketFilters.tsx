/*
 * Puts together the four filters that decide which tickets this device shows: by category,
 * product, device and order type. The records come from the store in one selection, and each
 * filter gets those that its stored ids may name. Reading and saving the ids is left to
 * `TicketFilter`; only the sources and texts differ here.
 */
import { useMemo } from "react";
import { shallowEqual, useSelector } from "react-redux";
import { type Category, type OrderType, type Product, typesInUse } from "@/records/menu";
import { DEVICE_TYPES, type Device } from "@/records/shop";
import type { RootState } from "@/store/reducer";
import { TicketFilter } from "./TicketFilter";

/**
 * Returns a new object at each call, so it needs `shallowEqual` beside it: by identity, every
 * change in the store would look like a change here.
 */
const pick = ({ menu: { categories, products, orderTypes }, shop: { devices } }: RootState) => ({
  categories,
  products,
  devices,
  orderTypes,
});

/** What this device's kitchen screen shows, and rings for. */
export function TicketFilters() {
  const { categories, products, devices, orderTypes } = useSelector(pick, shallowEqual);
  // `sort` works in place, so it gets a copy; the array itself belongs to the store. The memo
  // spares sorting again until the products change.
  const byName = useMemo(() => [...products].sort((a, b) => collator.compare(a.NAME, b.NAME)), [products]);
  return (
    <>
      {renderTicketCategories(categories)}
      {renderTicketProducts(byName)}
      {renderTicketDevices(devices)}
      {renderTicketTypes(orderTypes)}
    </>
  );
}

/**
 * One collator for all comparisons, as creating one for each pair would be costly on a long
 * product list.
 */
const collator = new Intl.Collator();

const renderTicketCategories = (categories: Category[]) => (
  <TicketFilter
    iKey="TICKET_CATEGORIES"
    title="DISPLAY TICKETS - BY CATEGORY"
    description="Select the menu categories you want this device to display. Only the categories selected will show."
    all="All Categories"
    label="Select Category(s)"
    records={categories}
  />
);

const renderTicketProducts = (products: Product[]) => (
  <TicketFilter
    iKey="TICKET_PRODUCTS"
    title="DISPLAY TICKETS - BY PRODUCTS"
    description="Select the products you want to override and show even if there is a category filter active."
    all="All Products"
    label="Select Products(s)"
    searchPlaceholder="Search products"
    records={products}
  />
);

/**
 * All devices are passed as records but only registers as offered. The id of another kind of
 * device that is already stored therefore still shows its name and can be removed, but can't be
 * added.
 */
const renderTicketDevices = (devices: Device[]) => (
  <TicketFilter
    iKey="TICKET_DEVICES"
    title="DISPLAY TICKETS - BY DEVICE"
    description="Select the devices you want to receive orders from inside your shop. Only orders from the devices selected will show."
    all="All Devices"
    label="Select Devices(s)"
    records={devices}
    offered={devices.filter(({ TYPE }) => TYPE === DEVICE_TYPES.REGISTER)}
  />
);

/**
 * `typesInUse` narrows what can be named and added. The stored ids of other types aren't dropped
 * by this; they stay in the setting when it is next changed.
 */
const renderTicketTypes = (types: OrderType[]) => (
  <TicketFilter
    iKey="TICKET_TYPES"
    title="DISPLAY TICKETS - BY TYPE"
    description="Select the order types you want to receive orders from. Only orders from the platforms selected will show."
    all="All Types"
    label="Select Types(s)"
    records={typesInUse(types)}
  />
);
