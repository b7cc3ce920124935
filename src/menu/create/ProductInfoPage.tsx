/*
 * Draws the first step of the wizard: name, category and description, then the switches for where
 * the product is sold and how it behaves. Entries and errors live in the wizard's form, which is
 * handed to each field. After a refused step, Reveal elements are placed beside the fields at
 * fault, the topmost pair taking precedence.
 */
import { StyleSheet, View } from "react-native";
import type { Category } from "@/records/menu";
import { toChoices } from "@/ui/fields/choices";
import { ModalDropdown } from "@/ui/fields/ModalDropdown";
import { Reveal } from "@/ui/layout/Reveal";
import { fieldStyles } from "../fields/bound";
import { ModalTextField } from "../fields/ModalTextField";
import { ON_REGISTER, type Toggle, Toggles } from "../fields/Toggles";
import type { ProductValues } from "./productValues";
import type { WizardForm } from "./WizardModal";

interface Props {
  options: WizardForm<ProductValues>;
  categories: Category[];
}

/** What a new product is called, and where it is sold. */
export function ProductInfoPage({ options, categories }: Props) {
  // refusals serves as the key of each Reveal. When it changes, React drops the old element and
  // mounts a new one, so a second refusal over the same field takes effect again instead of
  // leaving the mounted one as it is.
  const { errors, refusals, values } = options;
  // Name and category share a row and so share one Reveal. While either is wrong, those further
  // down are held back: with both name and description at fault, only the upper one is drawn.
  const isNameless = "name" in errors || "category" in errors;
  return (
    <>
      <View style={fieldStyles.pair}>
        <ModalTextField flex options={options} name="name" label="Product Name" placeholder="Mocha Iced Coffee" />
        <ModalDropdown
          flex
          options={options}
          name="category"
          label="Product Category"
          placeholder="Select Category"
          data={toChoices(categories)}
        />
      </View>
      {isNameless && <Reveal key={refusals} />}
      <ModalTextField
        options={options}
        name="description"
        label="Product Description"
        placeholder="Our world renowned classic mocha coffee, made with coffee and mocha!"
      />
      {!isNameless && "description" in errors && <Reveal key={refusals} />}
      <View style={fieldStyles.divider} />
      <Toggles options={options} rows={channels} />
      <View style={[fieldStyles.divider, styles.afterToggles]} />
      <Toggles options={options} rows={traits} />
      {values.advancedEnabled === 1 && (
        <ModalTextField
          options={options}
          name="advancedTime"
          label="Days in Advanced Notice"
          description="How many days in advance must notice be given to order this product"
          keyboardType="number-pad"
          containerStyle={styles.afterToggles}
        />
      )}
      {!isNameless && "advancedTime" in errors && <Reveal key={refusals} />}
    </>
  );
}

/**
 * Each row gives the name of the form value, the label and the explanation. The names must match
 * those in the form's first values, where these switches start at 1.
 */
const channels: Toggle[] = [
  ["mobile", "Mobile Enabled", "Allow customers to order this product on the mobile ordering app and website."],
  ["kiosk", "Kiosk Enabled", "Allow customers to order this product on kiosks."],
  ON_REGISTER,
  ["third", "Third Party Enabled", "Allow this product to appear on third party order websites."],
];

/**
 * The last of these also governs the page: at 1 it brings up the field for the days of notice, and
 * the wizard's rules check that field only then.
 */
const traits: Toggle[] = [
  [
    "oneClick",
    "One Click",
    "Clicking on this item on the POS will add it directly to the ticket without opening the modifiers screen.",
  ],
  ["alcoholic", "Is Alcohol", "This product contains alcohol."],
  [
    "autoComplete",
    "Auto Complete Product",
    "The product will be automatically completed on purchase. This setting only applies to orders placed on the register.",
  ],
  ["advancedEnabled", "Require Advanced Notice", "Require advanced notice for this product when ordering."],
];

// A switch's row brings its own room below.
const styles = StyleSheet.create({ afterToggles: { marginTop: 0 } });
