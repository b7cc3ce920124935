/*
 * Shows the discounts offered with a product as tiles and reports each tap to the owner of the
 * line. Which tiles are active is worked out from `payloadDiscounts` at each drawing, so the owner
 * has to pass the changed list back for a tap to show. Taking a discount off happens at once,
 * while putting one on first goes through `DiscountPin`, which hands over the employee to record.
 */
import { Component, createRef } from "react";
import { fetchLineItemDiscount, isPercentage } from "@/pricing/lines";
import type { ProductDiscount as Preset } from "@/records/menu";
import type { LineItemDiscount } from "@/records/tickets";
import { toDollars } from "@/values/money";
import { DiscountPin } from "../discounts/DiscountPin";
import { SectionTitle } from "../products/SectionTitle";
import { ChoiceTile, TwoColumns } from "./ChoiceTile";

interface Props {
  /** Those that the product offers. */
  productDiscounts: Preset[];
  /** Those that the line has. */
  payloadDiscounts: LineItemDiscount[];
  addDiscount: (discount: LineItemDiscount) => void;
  removeDiscount: (preset: Preset) => void;
}

/** The discounts that a product offers, to put on its line and take off again. */
export class ProductDiscounts extends Component<Props> {
  private readonly pin = createRef<DiscountPin>();

  /**
   * The preset's own `ID` is replaced by its `DISCOUNT_ID` before the conversion. The name, the
   * empty note and the employee come after the spread so that they win over whatever the
   * conversion returns.
   */
  private readonly addProductDiscount = (preset: Preset) =>
    this.pin.current?.ask((employeeId) => {
      if (!this.pin.current) return; // closed before the PIN was accepted: the dialog may hold another line by now
      this.props.addDiscount({
        ...fetchLineItemDiscount({ discount: { ...preset, ID: preset.DISCOUNT_ID } }),
        NAME: preset.NAME,
        NOTES: "",
        EMPLOYEE_ID: employeeId,
      });
    });

  override render() {
    const { productDiscounts, payloadDiscounts, removeDiscount } = this.props;
    return (
      <>
        <DiscountPin ref={this.pin} />
        <SectionTitle>Product Discounts</SectionTitle>
        <TwoColumns>
          {productDiscounts.map((preset) => {
            // Compared by `DISCOUNT_ID` and not by object, because the line holds converted copies
            // and never the preset itself.
            const active = payloadDiscounts.some(({ DISCOUNT_ID }) => DISCOUNT_ID === preset.DISCOUNT_ID);
            return (
              <ProductDiscount
                key={preset.DISCOUNT_ID}
                productDiscount={preset}
                active={active}
                onPress={() => (active ? removeDiscount(preset) : this.addProductDiscount(preset))}
              />
            );
          })}
        </TwoColumns>
      </>
    );
  }
}

interface TileProps {
  productDiscount: Preset;
  active: boolean;
  onPress: () => void;
}

/**
 * Only an `ENABLED` of exactly 0 draws the veil; a preset without that value looks normal.
 */
const ProductDiscount = ({ productDiscount: { NAME, TYPE, CONTENT, ENABLED }, active, onPress }: TileProps) => (
  <ChoiceTile
    name={NAME}
    amount={isPercentage(TYPE) ? `${CONTENT}%` : toDollars(CONTENT, true)}
    active={active}
    onPress={onPress}
    veil={ENABLED === 0 && "Disabled"}
  />
);
