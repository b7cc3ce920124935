import type { Cents } from "./common";

/** What was sold in one stretch of time. */
export interface SalesFigures {
  GROSS_SALES: Cents;
  DISCOUNTS: Cents;
  NET_SALES: Cents;
  TAXES: Cents;
  TIPS: Cents;
  FEES_COLLECTED: Cents;
  TOTAL_COLLECTED: Cents;
  REFUNDS: Cents;
  PROCESSING_FEES: Cents;
  NET_TOTAL: Cents;
}

/** What one way of paying brought. */
export interface PaymentMethodRecord {
  /** A payment type's code, or a custom type's name. */
  PAYMENT_TYPE: string;
  PAYMENT_COUNT: number;
  TOTAL_COLLECTED: Cents;
}

export interface PaymentMethods {
  /** By payment type, and by the groups "CARDS" and "GIFT_CARDS". */
  PAYMENT_METHOD_RECORDS?: Record<string, PaymentMethodRecord | undefined>;
  CUSTOM_TYPE_BREAKDOWN?: Record<string, PaymentMethodRecord>;
}

/** A day without sales may lack any part of it. */
export interface SalesSummary {
  TIMESPAN?: Partial<SalesFigures>[];
  PAYMENT_METHODS?: PaymentMethods;
}

export interface DiscountSummary {
  BREAKDOWN?: { NAME: string; AMOUNT_DISCOUNT: Cents }[];
}
