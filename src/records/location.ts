import type { BillingAccount } from "./customers";
import type { DeliveryGroup, DeliveryZone, DriverRun } from "./delivery";
import type { LegacyOrder } from "./legacyOrders";
import type {
  AutoGratuityRule,
  Category,
  Dashboard,
  DashboardProduct,
  MenuDiscount,
  OrderType,
  OtherPayment,
  Product,
  Promotion,
  RedeemRule,
  RuleDiscount,
  ServiceFee,
  TaxRate,
} from "./menu";
import type { LegacyPrinter } from "./printers";
import type { DeviceSettings, LocationSettings } from "./settings";
import type { Device, Employee, Location, SupportText } from "./shop";
import type { Break, BreakOption, Shift, Timesheet, TipBucket } from "./staff";
import type { Ingredient, InventoryButton, InventoryExpiry, InventoryLogEntry, InventoryRule } from "./stock";

/** Everything the back office knows of the location, in one reply. */
export interface LocationCache {
  location: Location;
  settings: LocationSettings;
  /** Those of this device. */
  deviceSettings: DeviceSettings;
  device: Device;
  /** Every device of the location. */
  devices: Device[];

  /** The menu. */
  products: Product[];
  categories: Category[];
  orderTypes: OrderType[];
  taxRates: TaxRate[];
  discounts: MenuDiscount[];
  ruleDiscounts: RuleDiscount[];
  promotions: Promotion[];
  redeemRules: RedeemRule[];
  autoGratuityRules: AutoGratuityRule[];
  serviceFees: ServiceFee[];
  otherPayments: OtherPayment[];
  /** The register pages that the location put together, and what lies where on them. */
  dashboard: { data: Dashboard[]; products: DashboardProduct[] };
  /** Addresses of the pictures for digital gift cards. */
  giftCardImages: string[];

  /** The staff; time cards and breaks are the recent and the open ones. */
  employees: Employee[];
  timesheets: Timesheet[];
  shifts: Shift[];
  breaks: Break[];
  breakOptions: BreakOption[];
  tipBuckets: TipBucket[];

  /** The stock of products, and ingredients by their `ID`s. */
  rules: InventoryRule[];
  buttons: InventoryButton[];
  consumptions: InventoryLogEntry[];
  expires: InventoryExpiry[];
  ingredients: Record<string, Ingredient>;

  deliveryGroups: DeliveryGroup[];
  deliveryZones: DeliveryZone[];
  deliveryRuns: DriverRun[];

  /** House accounts that owe something. */
  billings: BillingAccount[];
  printers: LegacyPrinter[];
  supportTexts: SupportText[];
  textCampaigns: unknown[];

  /** Of the older ordering model. */
  tabs: LegacyOrder[];
  dailyTabs: LegacyOrder[];
  tabPayoffs: unknown[];
}
