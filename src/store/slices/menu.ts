import { officeTime } from "@/backoffice/officeTime";
import type {
  Category,
  Customization,
  CustomizationOption,
  Dashboard,
  DashboardProduct,
  MenuDiscount,
  OrderType,
  OtherPayment,
  Product,
  RuleDiscount,
  ServiceFee,
} from "@/records/menu";
import type { LineItem } from "@/records/tickets";
import {
  append,
  change,
  changerOf,
  hasId,
  merge,
  mergeOrAppend,
  replace,
  upsert,
  wholeNumber,
  without,
} from "../changeList";
import { defineSlice } from "../defineSlice";
import type { Thunk } from "../reducer";

/** What can be sold, and how. */
export interface MenuState {
  categories: Category[];
  products: Product[];
  discounts: MenuDiscount[];
  ruleDiscounts: RuleDiscount[];
  orderTypes: OrderType[];
  otherPayments: OtherPayment[];
  serviceFees: ServiceFee[];
  /** The register pages that the location put together, and what lies where on them. */
  dashboard: { data: Dashboard[]; products: DashboardProduct[] };
  /** The register is being rearranged. */
  edit: boolean;
}

const { changes, sets, merges, reducer } = defineSlice<MenuState>({
  categories: [],
  products: [],
  discounts: [],
  ruleDiscounts: [],
  orderTypes: [],
  otherPayments: [],
  serviceFees: [],
  dashboard: { data: [], products: [] },
  edit: false,
});

export const updateMenu = merges("UPDATE_MENU");
export const updateMenuEdit = sets("edit", "UPDATE_EDIT");
export const updateProducts = sets("products", "UPDATE_PRODUCTS");
export const updateOrderTypes = sets("orderTypes", "UPDATE_ORDER_TYPES");
export const updateServiceFees = sets("serviceFees", "UPDATE_SERVICE_FEES");
export const updateCategories = sets("categories", "UPDATE_CATEGORIES");
export const updateDashboardData = changes("UPDATE_DASHBOARD_DATA", ({ dashboard }, data: Dashboard[]) => ({
  dashboard: { ...dashboard, data },
}));
const layOut = changes(
  "UPDATE_DASHBOARD_PRODUCTS",
  ({ dashboard }, { items, id }: { items: DashboardProduct[]; id: number }) => {
    const others = dashboard.products.filter((item) => item.DASHBOARD_ID !== id);
    return { dashboard: { ...dashboard, products: [...others, ...items] } };
  },
);
/** Lays out one dashboard anew. */
export const updateDashboardProducts = (items: DashboardProduct[], id: number) => layOut({ items, id });

const changeProducts = changerOf((state) => state.menu.products, updateProducts);

/** Changes the fields that are given; a product that isn't held joins the menu. */
export const editProduct = changeProducts(mergeOrAppend<Product>);

/** The register that has made a product may hold it before its event comes. */
export const addProduct = (product: Product): Thunk => editProduct(product);

/** How many of a product are left. */
export const updateProductStock = changeProducts((products, id: number | string, INVENTORY: number) =>
  merge(products, { ID: wholeNumber(id), INVENTORY, DATE_INVENTORY_UPDATED: officeTime() }),
);

/** The products of a category, in their new order. */
export const sortCategory = changeProducts((products, ids: number[]) =>
  change(
    products,
    ({ ID }) => ids.includes(ID),
    (product) => ({ ...product, SEQ: ids.indexOf(product.ID) + 1 }),
  ),
);

/** Replaces a modifier group: in its own product or, when that is null, in every product that shares it. */
export const editModifier = changeProducts((products, { MODIFIED: _, ...modifier }: Customization) => {
  if (!modifier.OPTIONS) return products;
  const holds = (product: Product) =>
    (modifier.PRODUCT_ID === null || product.ID === modifier.PRODUCT_ID) &&
    !!product.CUSTOMIZATIONS?.some(hasId(modifier.ID));
  return change(products, holds, (product) => ({
    ...product,
    CUSTOMIZATIONS: replace(product.CUSTOMIZATIONS, modifier),
  }));
});

/** Changes the option in every product that offers it. */
export const editOption = changeProducts(
  (products, option: Partial<CustomizationOption> & Pick<CustomizationOption, "ID">) => {
    const holds = (modifier: Customization) => !!modifier.OPTIONS?.some(hasId(option.ID));
    const edit = (modifier: Customization) => ({ ...modifier, OPTIONS: merge(modifier.OPTIONS, option) });
    return change(
      products,
      (product) => !!product.CUSTOMIZATIONS?.some(holds),
      (product) => ({ ...product, CUSTOMIZATIONS: change(product.CUSTOMIZATIONS, holds, edit) }),
    );
  },
);

export const addCategory = changerOf((state) => state.menu.categories, updateCategories)(upsert<Category>);
export const addOrderType = changerOf((state) => state.menu.orderTypes, updateOrderTypes)(upsert<OrderType>);
/** An archived fee arrives here, too, and stays in the list with its `DATE_ARCHIVED`. */
export const upsertServiceFee = changerOf((state) => state.menu.serviceFees, updateServiceFees)(upsert<ServiceFee>);

const changeDashboards = changerOf((state) => state.menu.dashboard.data, updateDashboardData);

export const addDashboard = changeDashboards(append<Dashboard>);
export const editDashboard = changeDashboards(replace<Dashboard>);
export const removeDashboard = changeDashboards(without<Dashboard>);

/** What a line was sold as. Items that are no products have only these two fields. */
type SoldProduct = Pick<Product, "NAME" | "CUSTOMIZATIONS"> & Partial<Product>;

const CUSTOM_ITEM: SoldProduct = { NAME: "Custom Priced Item", CUSTOMIZATIONS: [] };
const GIFT_CARD: SoldProduct = { NAME: "Gift Card", CUSTOMIZATIONS: [] };
const UNKNOWN: SoldProduct = { NAME: "Product Not Found", CUSTOMIZATIONS: [] };

/** The product that a line's `OBJECT_ID` names; -1 is a custom item and -5 a gift card. */
export const fetchProduct =
  (id: number | string | null): Thunk<SoldProduct> =>
  (_, getState) => {
    if (id === -1) return CUSTOM_ITEM;
    if (id === -5) return GIFT_CARD;
    const number = wholeNumber(id ?? "");
    return getState().menu.products.find(hasId(number)) ?? UNKNOWN;
  };

/** Whether the line is taxed even under a tax-free order type. */
export const checkTaxOverride =
  (line: Pick<LineItem, "product" | "OBJECT_ID">): Thunk<boolean> =>
  (dispatch) =>
    Number((line.product ?? dispatch(fetchProduct(line.OBJECT_ID))).TAX_OVERRIDE) === 1;

export default reducer();
