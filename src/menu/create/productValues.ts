import { defaultProductImages } from "@/backoffice/constants";
import type { Flag } from "@/records/common";
import type { ProductPlan } from "@/store/actions/menu/products";
import { decimalToDollars } from "@/values/money";
import { logoFields } from "../logoFields";

export const PRICING = { FIXED: 0, SIZED: 1, VARIABLE: 2, WEIGHT: 3 } as const;

/** The last of the default pictures isn't offered here. */
export const presetImages = defaultProductImages.slice(0, -1);
export const defaultProductImage = presetImages[0]!;

/** What is entered for a new product. Amounts are the texts of their fields. */
export interface ProductValues {
  name: string;
  category: number | null;
  description?: string;
  mobile: Flag;
  kiosk: Flag;
  pos: Flag;
  third: Flag;
  oneClick: Flag;
  alcoholic: Flag;
  autoComplete: Flag;
  advancedEnabled: Flag;
  advancedTime: string | null;
  /** One of `PRICING`. */
  type: number;
  price: string;
  /** The `ID` of a size preset. */
  variant: number | null;
  weightPrice: string | null;
  tax: number[];
  taxDisabled?: Flag;
  logo: string;
  color?: string;
}

/** What the back office gets of them. */
export const toProductPlan = (values: ProductValues): ProductPlan => ({
  product: {
    NAME: values.name,
    ...logoFields(values.logo || defaultProductImage),
    ENABLED: values.mobile,
    KIOSK_ENABLED: values.kiosk,
    POS_ENABLED: values.pos ? undefined : 0, // registers sell it unless they are told not to
    DESCRIPTION: values.description,
    CATEGORY_ID: Number(values.category),
    PRICE: values.type === PRICING.SIZED ? 0 : decimalToDollars(values.price), // a price typed before is out of sight
    ICON_COLOR: values.color,
    THIRD_PARTY_ENABLED: values.third,
    TAX_DISABLED: values.taxDisabled,
    AUTO_COMPLETE: values.autoComplete,
    ADVANCED_TIME: (values.advancedEnabled && values.advancedTime) || null,
    ALCOHOLIC: values.alcoholic,
    VARIABLE: values.type === PRICING.VARIABLE,
    ONE_CLICK: values.oneClick,
    WEIGHT_UNIT_COST:
      values.type === PRICING.WEIGHT && values.weightPrice ? decimalToDollars(values.weightPrice) : null,
  },
  preset: values.type === PRICING.SIZED ? values.variant : null,
  taxRates: values.tax,
});
