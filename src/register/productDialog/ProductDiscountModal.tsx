/*
 * Asks for a custom amount in an `AmountModal` and turns the answer into a discount for one line.
 * The type passed to `open` settles the wording, the check and how the text is read; the callback
 * given there keeps that type and the employee until the amount is submitted. The finished
 * discount goes to `updateProduct`, and nothing is stored here.
 */
import { Component, createRef } from "react";
import { fetchLineItemDiscount } from "@/pricing/lines";
import type { LineItemDiscount } from "@/records/tickets";
import { AmountModal } from "@/ui/dialogs/AmountModal";
import { decimalToDollars, toDollars } from "@/values/money";
import { readNumber } from "@/values/readNumber";

/** What is typed for a custom discount of one line: dollars or a whole percentage. */
export const PRODUCT_DISCOUNT_TYPE = { PRICE_DISCOUNT: 0, PERCENT_DISCOUNT: 1 } as const;

interface Question {
  type: (typeof PRODUCT_DISCOUNT_TYPE)[keyof typeof PRODUCT_DISCOUNT_TYPE];
  /** Who gives it. */
  employeeId?: number | null;
}

/** Asks for a custom discount of one line. */
export class ProductDiscountModal extends Component<{ updateProduct: (discount: LineItemDiscount) => void }> {
  private readonly modal = createRef<AmountModal>();

  /**
   * The employee must be known before this is called, since the amount sheet doesn't ask for one;
   * without one the discount carries null.
   */
  open = ({ type, employeeId = null }: Question) => {
    const isPercent = type === PRODUCT_DISCOUNT_TYPE.PERCENT_DISCOUNT;
    const check = isPercent
      ? (text: string) => !Number.isInteger(readNumber(text)) && "Enter a whole percentage, such as 25."
      : (text: string) => !text && "Enter an amount.";
    this.modal.current?.open({
      title: isPercent ? "Custom Percent Discount" : "Custom Price Discount",
      label: "Discount Amount",
      placeholder: isPercent ? "25" : "$1.50",
      dollars: !isPercent,
      check,
      onSubmit: (text) => {
        // A typed 25 gives a `CONTENT` of 25 and the note "25%" in percent mode.
        const CONTENT = isPercent ? Number(text) : decimalToDollars(text);
        this.props.updateProduct({
          ...fetchLineItemDiscount({ discount: { ID: null, TYPE: type, CONTENT } }),
          NAME: isPercent ? "% Custom Product Discount" : "$ Custom Product Discount",
          NOTES: isPercent ? `${CONTENT}%` : toDollars(CONTENT, true),
          EMPLOYEE_ID: employeeId,
        });
      },
    });
  };

  close = () => this.modal.current?.close();

  override render() {
    return <AmountModal ref={this.modal} />;
  }
}
