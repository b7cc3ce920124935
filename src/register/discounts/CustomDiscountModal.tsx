import { Component, createRef } from "react";
import { logBreadcrumb } from "@/backoffice/log";
import { fetchEmployeeDiscount } from "@/pricing/employeeDiscount";
import { DISCOUNT_TYPES } from "@/records/menu";
import type { TicketDiscount } from "@/records/tickets";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { AmountModal } from "@/ui/dialogs/AmountModal";
import { tellNotSent } from "@/ui/dialogs/tellNotSent";
import { decimalToDollars, toDollars } from "@/values/money";
import { checkAmount } from "./checkAmount";
import { DiscountPin } from "./DiscountPin";

/** Asks for a custom discount on the whole cart, or changes one. */
class CustomDiscountModal extends Component<WithActions> {
  private readonly modal = createRef<AmountModal>();
  private readonly pin = createRef<DiscountPin>();

  /** `employeeId` is who gives a new one. */
  open = (isPercent: boolean, item: TicketDiscount | null = null, employeeId: number | null = null) =>
    this.modal.current?.open({
      title: isPercent ? "Custom Percent Discount" : "Custom Price Discount",
      label: isPercent ? "Percentage Discount" : "Pre-Tax Discount Amount",
      placeholder: isPercent ? "25" : "$1.50",
      dollars: !isPercent,
      value: isPercent ? item?.NOTES?.split("%")[0] : toDollars(item?.AMOUNT, true),
      check: checkAmount(isPercent),
      submitText: item ? "Update" : "Add",
      onSubmit: (text) => {
        const build = (giver: number | null) => fetchEmployeeDiscount(describe(isPercent, text), giver);
        if (!item) return this.addDiscount(build(employeeId));
        this.pin.current?.ask((giver) => this.saveDiscount({ ...build(giver), ID: item.ID }));
      },
      remove: item ? { text: "Remove Discount", onPress: () => this.removeDiscount(item) } : undefined,
    });

  close = () => this.modal.current?.close();

  private addDiscount(discount: TicketDiscount) {
    logBreadcrumb("TICKET_CUSTOM_DISCOUNT_ADDED", { discount });
    this.props.actions.addTicketDiscount(discount).catch(tellNotSent);
  }

  private saveDiscount(discount: TicketDiscount) {
    logBreadcrumb("TICKET_CUSTOM_DISCOUNT_SAVED", { discount });
    this.props.actions.putTicketDiscount(discount).catch(tellNotSent);
  }

  private removeDiscount(discount: TicketDiscount) {
    this.props.actions.removeTicketDiscount(discount).catch(tellNotSent);
  }

  override render() {
    return (
      <>
        <AmountModal ref={this.modal} />
        <DiscountPin ref={this.pin} />
      </>
    );
  }
}

const describe = (isPercent: boolean, text: string) =>
  isPercent
    ? { ID: null, NAME: "% Custom Discount", TYPE: DISCOUNT_TYPES.ORDER_PERCENT, CONTENT: Number(text) }
    : { ID: null, NAME: "$ Custom Discount", TYPE: DISCOUNT_TYPES.ORDER_AMOUNT, CONTENT: decimalToDollars(text) };

export default setupReduxConnection(() => ({}))(CustomDiscountModal);
