/*
 * Leads through product information, pricing and logo, checks each step against its own rules, and
 * then creates the product from all the values together. Creating can stop halfway, so a progress
 * object goes with each attempt and outlives a failure; the next press of the button hands it over
 * again. Whether it holds an id decides both the message after a failure and the notice that
 * covers the wizard.
 */
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { mixed, object, string } from "yup";
import { isRefusal } from "@/backoffice/transport";
import type { ProductProgress } from "@/store/actions/menu/products";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { COLORS } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { type Message, Submission } from "@/ui/dialogs/Submission";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { descriptionRule } from "../fields/description";
import { takeHeldEntries } from "../fields/heldForm";
import { PricingPage } from "./PricingPage";
import { ProductInfoPage } from "./ProductInfoPage";
import { ProductLogoPage } from "./ProductLogoPage";
import { defaultProductImage, PRICING, type ProductValues, toProductPlan } from "./productValues";
import { WizardModal, type WizardStep } from "./WizardModal";

const pick = ({ menu, shop }: RootState) => ({ categories: menu.categories, taxRates: shop.taxRates });

type Props = ReturnType<typeof pick> & WithActions;

/** Makes a new product in three steps. */
class CreateProductModal extends Component<Props, { isUploading: boolean }> {
  private readonly wizard = createRef<WizardModal<ProductValues>>();
  private readonly creating = new Submission(this);
  /**
   * Nothing here writes the id; createProduct fills it in on the object it is given. The same
   * object must therefore be passed again after a failure, and a fresh one is made only when a run
   * is done.
   */
  private progress: ProductProgress = {};

  override state = { isUploading: false };

  /**
   * Entries held under "new" are those that the logo page put aside while a picture was being
   * chosen. Opening with them lets the user carry on where they were.
   */
  open = () => this.wizard.current?.open(takeHeldEntries("new"));

  private readonly submitProduct = (values: ProductValues) =>
    this.creating.run({
      // Values are turned into a plan at each press, so corrections made after a failure are sent
      // too.
      send: () => this.props.actions.createProduct(toProductPlan(values), this.progress),
      // False is no failure: the product is there, but something that was entered didn't make it.
      // The progress is cleared all the same, so a further press would begin another product, and
      // the alert sends the user to the back office instead.
      done: (isWhole) => {
        this.progress = {};
        // The notice depends on progress, which is not in the state, so replacing it doesn't
        // redraw anything by itself.
        this.forceUpdate();
        if (!isWhole) showAlert("Product Not Finished", `${values.name} ${LACKING}`);
      },
      // Reads progress only now, after the attempt, when it tells how far createProduct came.
      failed: (failure) => explain(values.name, this.progress, failure),
    });

  /**
   * Built anew at each render, so the category list follows the store. The rules and first values
   * further down are constants of the module, which are ready by the time a render runs.
   */
  private steps(): WizardStep<ProductValues>[] {
    const { categories, actions } = this.props;
    return [
      {
        id: 0,
        name: "Product Information",
        render: (form) => <ProductInfoPage options={form} categories={categories} />,
        schema: infoRules,
        initialValues: infoValues,
      },
      {
        id: 1,
        name: "Pricing",
        render: (form) => <PricingPage options={form} />,
        schema: pricingRules,
        initialValues: { ...pricingValues, tax: actions.fetchDefaultTaxRates().map(({ ID }) => ID) },
      },
      {
        id: 2,
        name: "Logo",
        // While a picture is uploading, the wizard is disabled through isUploading, so that the
        // product isn't sent before its logo is known.
        render: (form) => (
          <ProductLogoPage options={form} onUploading={(isUploading) => this.setState({ isUploading })} />
        ),
        schema: logoRules,
        initialValues: { logo: defaultProductImage },
      },
    ];
  }

  override render() {
    const { isBusy } = this.creating;
    return (
      <WizardModal
        ref={this.wizard}
        title="New Product"
        steps={this.steps()}
        onSubmit={this.submitProduct}
        isBusy={isBusy}
        isDisabled={this.state.isUploading}
        notice={this.progress.id !== undefined && <Unfinished />}
      />
    );
  }
}

/**
 * Switches are the numbers 0 and 1, not booleans. A new product starts out on sale in all four
 * channels, with its special traits off.
 */
const infoValues: Partial<ProductValues> = {
  name: "",
  category: null,
  description: undefined,
  mobile: 1,
  kiosk: 1,
  pos: 1,
  third: 1,
  oneClick: 0,
  alcoholic: 0,
  autoComplete: 0,
  advancedEnabled: 0,
  advancedTime: null,
};
const pricingValues: Partial<ProductValues> = { price: "", variant: null, type: PRICING.FIXED, weightPrice: null };

/**
 * The number of days is checked only while advancedEnabled is on: "14" passes and "1.5" is
 * refused. With the switch off, leftover text there can't block the step.
 */
const infoRules = object({
  name: string().trim().required("Please input a name for your product"),
  category: mixed().required("Please select a valid category"),
  description: descriptionRule,
  advancedTime: string()
    .nullable()
    .when("advancedEnabled", ([isOn], days) => (isOn ? days.matches(/^\d+$/, "Please enter a number of days") : days)),
});

/** A field that only some kinds of pricing ask for. */
const neededFor = (types: number[], message: string) =>
  mixed()
    .nullable()
    .when("type", ([type], field) => (types.includes(type) ? field.required(message) : field));

/**
 * The chosen type decides what else is required. Weight pricing needs both price and weightPrice,
 * sized pricing needs only the variant, and fixed or variable pricing only the price.
 */
const pricingRules = object({
  type: mixed().required("Please select a pricing type."),
  price: neededFor([PRICING.FIXED, PRICING.VARIABLE, PRICING.WEIGHT], "Please enter product pricing information."),
  variant: neededFor([PRICING.SIZED], "Please select a sizing preset."),
  weightPrice: neededFor([PRICING.WEIGHT], "Please enter a weight pricing information."),
});

const logoRules = object({ logo: string().required("Please select a logo") });

const LACKING =
  "is on the menu, but not with all that you entered. Please finish it at the back office before you sell it.";

/**
 * Words the failure by what is known. An id proves that the product exists, so this is tested
 * first, whatever went wrong later; a refusal without an id means that it wasn't made; with
 * neither, the outcome is open.
 */
function explain(name: string, { id }: ProductProgress, failure: unknown): Message {
  if (id !== undefined) {
    return [
      "Product Not Finished",
      `${name} was created, but may lack its sizes or taxes. Press "Create" to finish it.`,
    ];
  }
  if (isRefusal(failure)) return ["Product Not Created", `${name} was refused. Please check it and try again.`];
  // Without an answer the product may or may not exist, so the text promises neither and asks for
  // another press.
  return ["No Answer", `${name} may exist already. Press "Create" again: it will not be made twice.`];
}

/** What was sent can't be taken back from here. */
const Unfinished = () => (
  <View style={styles.unfinished}>
    <TaveText style={styles.text}>The product exists, but is not finished</TaveText>
    <TaveText style={[styles.text, styles.small]}>Press "Create" to give it its sizes and taxes.</TaveText>
  </View>
);

const styles = StyleSheet.create({
  unfinished: { flex: 1, justifyContent: "center", gap: SPACE.S },
  text: { textAlign: "center" },
  small: { fontSize: 18, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
});

export default setupReduxConnection(pick)(CreateProductModal);
