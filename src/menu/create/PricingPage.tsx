/*
 * Shows the price fields that suit the chosen kind of pricing, and the tax settings below them. It
 * keeps no state: the fields get the wizard's form and a value name, and a new type in the form
 * changes which of them are drawn.
 */
import { StyleSheet, View } from "react-native";
import { CUSTOMIZATION_TYPES } from "@/records/menu";
import { ModalDropdown } from "@/ui/fields/ModalDropdown";
import { ModalToggle } from "@/ui/fields/ModalToggle";
import { fieldStyles } from "../fields/bound";
import { ModalTextField } from "../fields/ModalTextField";
import { PresetDropdown } from "../fields/PresetDropdown";
import { TaxRateDropdown } from "../fields/TaxRateDropdown";
import { PRICING, type ProductValues } from "./productValues";
import type { WizardForm } from "./WizardModal";

/**
 * The values are those that the pricing rules of the wizard test, so a kind added here needs its
 * rule there and its field below.
 */
const pricingTypes = [
  { value: PRICING.FIXED, label: "Fixed Pricing" },
  { value: PRICING.SIZED, label: "Sized Pricing" },
  { value: PRICING.VARIABLE, label: "Variable Pricing" },
  { value: PRICING.WEIGHT, label: "Weight Pricing" },
];

/** What a new product costs, and how it is taxed. */
export function PricingPage({ options }: { options: WizardForm<ProductValues> }) {
  const { type } = options.values;
  // Fixed, variable and weight pricing share the value "price" and differ only in label and
  // placeholder. Weight pricing adds "weightPrice" beside it, so its row has three fields; sized
  // pricing has no amount and takes a preset instead.
  const money = (name: string, label: string, placeholder: string) => (
    <ModalTextField flex dollars options={options} name={name} label={label} placeholder={placeholder} />
  );
  return (
    <>
      <View style={fieldStyles.pair}>
        <ModalDropdown flex options={options} name="type" label="Product Pricing" data={pricingTypes} />
        {type === PRICING.FIXED && money("price", "Product Price", "$1.50")}
        {type === PRICING.SIZED && (
          <PresetDropdown flex options={options} name="variant" type={CUSTOMIZATION_TYPES.VARIANT} />
        )}
        {(type === PRICING.VARIABLE || type === PRICING.WEIGHT) && money("price", "Base Price", "2.50")}
        {type === PRICING.WEIGHT && money("weightPrice", "Price Per Unit Weight", "0.10")}
      </View>
      <View style={fieldStyles.divider} />
      <TaxRateDropdown options={options} name="tax" containerStyle={styles.taxes} />
      <ModalToggle
        options={options}
        name="taxDisabled"
        label="Disable tax"
        description="When enabled, this product will not be taxed at checkout."
        containerStyle={fieldStyles.field}
      />
    </>
  );
}

const styles = StyleSheet.create({ taxes: { marginTop: 0 } });
