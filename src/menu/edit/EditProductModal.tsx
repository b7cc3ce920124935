/*
 * Edits a product in a form, with its modifier groups below. Two kinds of change are kept apart:
 * form fields are compared with their values at the opening through `OwnChanges`, while group
 * edits are collected as a list of `GroupChange`. That list is applied to the product on display
 * at once, and again at saving to the groups that `saveProduct` passes in, so edits from other
 * devices are kept. `open` has to come first, since it sets up the comparison, the list and the
 * form.
 */
import type { FormikProps } from "formik";
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { object, string } from "yup";
import { wayOut } from "@/orders/ticketView/wayOut";
import { hasSizes } from "@/pricing/products";
import type { Customization, CustomizationOption, Product } from "@/records/menu";
import { change, hasId, merge } from "@/store/changeList";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import type { HeldForm } from "@/store/slices/heldForm";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { Inputs } from "@/ui/dialogs/Inputs";
import { SheetHeader } from "@/ui/dialogs/SheetHeader";
import { Submission } from "@/ui/dialogs/Submission";
import { TaveModal } from "@/ui/dialogs/TaveModal";
import { Unsaved } from "@/ui/dialogs/Unsaved";
import { toChoices } from "@/ui/fields/choices";
import { TOO_MUCH } from "@/ui/fields/isBarcode";
import { ModalDropdown } from "@/ui/fields/ModalDropdown";
import { OwnChanges } from "@/ui/fields/OwnChanges";
import { TaveForm } from "@/ui/fields/TaveForm";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { Reveal } from "@/ui/layout/Reveal";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { decimalToDollars, isTooMuch, readAmount, toDollars } from "@/values/money";
import { fieldStyles } from "../fields/bound";
import { descriptionRule, LONGEST_DESCRIPTION } from "../fields/description";
import { takeHeldEntries } from "../fields/heldForm";
import { ModalTextField } from "../fields/ModalTextField";
import { ProductImageSelector } from "../fields/ProductImageSelector";
import { ON_REGISTER, type Toggle, Toggles } from "../fields/Toggles";
import { logoFields } from "../logoFields";
import { ModifierGroup } from "./ModifierGroup";
import { type ChangedOption, MOBILE_ORDERING, ModifierModal } from "./ModifierModal";

const pick = ({ menu }: RootState) => ({ categories: menu.categories });

type Props = ReturnType<typeof pick> & WithActions;

interface State {
  /** As it was at the opening, with the changes made to its groups since. */
  product: Product | null;
  /** Each opening has a form of its own. */
  opening: number;
  /** What was entered before the app ended, and comes back. */
  regained?: Partial<Values>;
  /**
   * Reported by the picture field; it blocks "Save Product", which would otherwise leave out a
   * picture still on its way.
   */
  isUploading: boolean;
}

/**
 * Feeds both the form and the comparison, so a field nobody touched compares as equal. The price
 * is turned into text here, as its field edits text.
 */
const valuesOf = (product: Product) => ({
  name: product.NAME,
  category: product.CATEGORY_ID,
  description: product.DESCRIPTION,
  price: toDollars(product.PRICE),
  enabled: product.ENABLED,
  kiosk: product.KIOSK_ENABLED,
  click: product.ONE_CLICK,
  thirdParty: product.THIRD_PARTY_ENABLED,
  pos: product.POS_ENABLED,
  logo: product.LOGO,
});

type Values = ReturnType<typeof valuesOf>;

/** In one modifier group, which another device may change meanwhile. */
interface GroupChange {
  id: number | undefined;
  fields?: Partial<Customization>;
  /**
   * Carries the ID and just what was changed: `PRICE: 30` merged into an option that was switched
   * off meanwhile leaves its `ENABLED` at 0.
   */
  option?: Pick<CustomizationOption, "ID"> & Partial<CustomizationOption>;
}

/**
 * Changes nothing in place: it makes new groups, so the same change can be applied to the product
 * on display and later to fresh groups.
 */
const applyChange = (groups: Customization[], { id, fields, option }: GroupChange) =>
  change(groups, hasId(id), (group): Customization => {
    const OPTIONS = option ? merge(group.OPTIONS, option) : group.OPTIONS;
    // `OPTIONS` comes after `fields`, so the merged options win. `MODIFIED` marks the group as one
    // that has to be saved.
    return { ...group, ...fields, OPTIONS, MODIFIED: 1 };
  });

interface Entries {
  changed: Partial<Values>;
  groupChanges: GroupChange[];
}

/** What the back office calls the fields that go as they are. */
const KEYS = {
  name: "NAME",
  category: "CATEGORY_ID",
  description: "DESCRIPTION",
  enabled: "ENABLED",
  kiosk: "KIOSK_ENABLED",
  click: "ONE_CLICK",
  thirdParty: "THIRD_PARTY_ENABLED",
  pos: "POS_ENABLED",
} satisfies Record<Exclude<keyof Values, "price" | "logo">, keyof Product>;

/** Changes a product of the menu, and its modifier groups. Nothing is sent before "Save Product". */
class EditProductModal extends Component<Props, State> {
  private readonly modal = createRef<TaveModal>();
  private readonly optionEditor = createRef<ModifierModal>();
  private readonly saving = new Submission(this);
  /**
   * Set by `open`. The form, and with it `save`, exists only once `product` is set, which happens
   * there too.
   */
  private changes!: OwnChanges<Values>;
  /**
   * Not part of the state; a change to it shows because `changeGroup` sets the product right
   * after.
   */
  private groupChanges: GroupChange[] = [];

  override state: State = { product: null, opening: 0, isUploading: false };

  open = (product: Product) => {
    // Comes first because a finished submission calls `close`, which would shut the new opening if
    // the former one still got that far.
    this.saving.abandon();
    // Compares with the product as given, without the regained entries. If they were included,
    // `save` would see no difference and not send them.
    this.changes = new OwnChanges(valuesOf(product));
    const held = takeHeldEntries<Entries>(product.ID);
    this.groupChanges = held?.groupChanges ?? [];
    // Serves as the form's key: a new number mounts a new form, so nothing typed in the former
    // opening lingers, even for the same product.
    const opening = this.state.opening + 1;
    // Regained group changes are applied right here, while regained fields go to the form. Without
    // held entries `regained` becomes undefined, which clears those of an earlier opening.
    this.setState({ product: this.withChanges(product), opening, regained: held?.changed });
    this.modal.current?.open();
  };

  close = () => this.modal.current?.close();

  private withChanges(product: Product, changes = this.groupChanges): Product {
    // With no changes, `reduce` gives back `CUSTOMIZATIONS` itself.
    return { ...product, CUSTOMIZATIONS: changes.reduce(applyChange, product.CUSTOMIZATIONS) };
  }

  private changeGroup(change: GroupChange) {
    this.groupChanges = [...this.groupChanges, change];
    // Applies just the new change, as the product in the state already has the earlier ones.
    this.setState({ product: this.withChanges(this.state.product!, [change]) });
  }

  /**
   * Records the outcome, not a flip. A group that was on is recorded as `ENABLED: 0`; if another
   * device has switched it off by the time of saving, it stays off instead of coming on again.
   */
  private readonly toggleGroup = ({ ID, ENABLED }: Customization) =>
    this.changeGroup({ id: ID, fields: { ENABLED: ENABLED ? 0 : 1 } });

  private readonly editOption = (option: CustomizationOption) => this.optionEditor.current?.open(option);

  /**
   * The group's ID only says where the option belongs, so it is taken out before the rest is
   * merged into the option.
   */
  private readonly updateModifier = ({ CUSTOMIZATION_ID, ...option }: ChangedOption) =>
    this.changeGroup({ id: CUSTOMIZATION_ID, option });

  /**
   * Gathers what has to outlast the app, or null if nothing was changed. The product in the state
   * differs from the opened one only in its groups, so its fields still serve for the comparison,
   * and entries regained once are held again.
   */
  private hold(entered: Values): HeldForm | null {
    const { groupChanges } = this;
    const product = this.state.product!;
    const changed = new OwnChanges(valuesOf(product)).of(entered);
    const isChanged = groupChanges.length > 0 || Object.keys(changed).length > 0;
    return isChanged ? { id: product.ID, entries: { changed, groupChanges } satisfies Entries } : null;
  }

  private readonly editStock = () => {
    this.props.actions.updateSlice({ inventoryLog: { selected: this.state.product!.ID } });
    wayOut()({ screen: "Inventory" });
  };

  private readonly save = (entered: Values) => {
    const product = this.state.product!;
    const { ID, NAME } = product;
    // Price and logo need converting, the others only a new name by `KEYS`. With the name
    // "Ristretto" and the price "2.50" entered, `fields` has `NAME: "Ristretto"` and `PRICE: 250`.
    // An unchanged price, or one of a product with sizes, adds no `PRICE`.
    const { price, logo, ...changed } = this.changes.of(entered);
    const fields = {
      ...Object.fromEntries(Object.entries(changed).map(([name, value]) => [KEYS[name as keyof typeof KEYS], value])),
      ...(price !== undefined && !hasSizes(product) && { PRICE: decimalToDollars(price) }),
      ...logoFields(logo),
    };
    const { groupChanges } = this;
    // Replays the edits in the order they were made, so the later of two edits to the same option
    // wins.
    const changeGroups = (groups: Customization[]) => groupChanges.reduce(applyChange, groups);
    return this.saving.run({
      // Without group edits no function is passed, and the groups are left alone.
      send: () => this.props.actions.saveProduct(ID, fields, groupChanges.length ? changeGroups : undefined),
      done: this.close,
      failed: ["Product Not Saved", `Not all changes to ${NAME} could be saved. Please try again.`],
    });
  };

  override render() {
    // Regained entries are spread over the product's values and so belong to the form's starting
    // point. The form can't tell them from saved values, which is why `Unsaved` is told of them
    // separately, as it is of group edits.
    const { product, opening, regained, isUploading } = this.state;
    return (
      <TaveModal ref={this.modal} label="Edit Product">
        {() =>
          product && (
            <TaveForm
              key={opening}
              flex
              values={{ ...valuesOf(product), ...regained }}
              schema={rules}
              onSubmit={this.save}
            >
              {({ options, handleSubmit }) => (
                <>
                  <Unsaved when={this.groupChanges.length > 0 || regained !== undefined} />
                  <SheetHeader title="Edit Product">
                    {product.INVENTORY != null && (
                      <TaveButton alt onPress={this.editStock}>
                        Edit Stock
                      </TaveButton>
                    )}
                    <TaveButton loading={this.saving.isBusy} disabled={isUploading} onPress={handleSubmit}>
                      Save Product
                    </TaveButton>
                  </SheetHeader>
                  <KeyboardScrollView contentContainerStyle={styles.form}>
                    <Inputs isSending={this.saving.isBusy}>
                      {this.renderFields(product, options)}
                      {this.renderGroups(product)}
                    </Inputs>
                  </KeyboardScrollView>
                  <ModifierModal ref={this.optionEditor} updateModifier={this.updateModifier} />
                </>
              )}
            </TaveForm>
          )
        }
      </TaveModal>
    );
  }

  private renderFields(product: Product, options: FormikProps<Values>) {
    // `submitCount` grows with each attempt to save. As the key of `Reveal` it mounts a new one
    // each time, so a repeated failure is brought into view again. Only one is rendered: an error
    // in the name goes before those further down.
    const { values, errors, submitCount } = options;
    // Stops at 0 when the text is too long; a missing description counts as empty.
    const remaining = Math.max(0, LONGEST_DESCRIPTION + 1 - (values.description?.length ?? 0));
    return (
      <>
        <View style={fieldStyles.pair}>
          <ModalTextField flex options={options} name="name" label="Product Name" placeholder="Coffee" />
          <ModalDropdown
            flex
            options={options}
            name="category"
            label="Category"
            placeholder="Coffee"
            data={toChoices(this.props.categories)}
          />
        </View>
        {errors.name && <Reveal key={submitCount} />}
        <ModalTextField
          multiline
          options={options}
          name="description"
          label={`Product Description (${remaining} characters remaining)`}
          placeholder="(Optional) Enter a product description."
        />
        {hasSizes(product) ? (
          <TaveText style={styles.note}>Price: each size has its own. Edit them among the modifiers below.</TaveText>
        ) : (
          <ModalTextField options={options} name="price" label="Price" keyboardType="decimal-pad" />
        )}
        {!errors.name && (errors.description || errors.price) && <Reveal key={submitCount} />}
        <ProductImageSelector
          options={options}
          name="logo"
          hold={() => this.hold(values)}
          onUploading={(isUploading) => this.setState({ isUploading })}
        />
        <TaveText role="heading" style={styles.caption}>
          Settings
        </TaveText>
        <Toggles options={options} rows={settings} />
      </>
    );
  }

  /**
   * The groups come from the product in the state, which has the unsaved edits, so a pressed
   * switch shows its new position at once.
   */
  private renderGroups(product: Product) {
    if (!product.CUSTOMIZATIONS?.length) return null;
    return (
      <>
        <TaveText role="heading" style={[styles.caption, styles.afterToggles]}>
          Edit modifiers
        </TaveText>
        {product.CUSTOMIZATIONS.map((group) => (
          <ModifierGroup
            key={group.ID}
            product={product}
            group={group}
            onToggle={this.toggleGroup}
            onPressOption={this.editOption}
          />
        ))}
      </>
    );
  }
}

/**
 * The price is checked even if its field is hidden for a product with sizes; the text made by
 * `valuesOf` then has to pass. `limit` is for numbers that are far too big, such as a scanned
 * barcode.
 */
const rules = object({
  name: string().trim().required("Name is required"),
  price: string()
    .trim()
    .required("Price is required")
    .test("limit", TOO_MUCH, (text) => !isTooMuch(decimalToDollars(text)))
    .test("amount", "Price must be an amount, such as 2.50", (text) => readAmount(text) !== null),
  description: descriptionRule,
});

/**
 * Each row starts with the name of a form value, which `KEYS` translates at saving: "kiosk" ends
 * up as `KIOSK_ENABLED`.
 */
const settings: Toggle[] = [
  MOBILE_ORDERING,
  ["kiosk", "Kiosk ordering", "When enabled, this product will be available for ordering on the tavero kiosks."],
  ["click", "One tap add to cart", "For a faster checkout, product will add to the cart without any other taps."],
  [
    "thirdParty",
    "Third Party ordering",
    "When enabled, this product will be available for ordering on Third Party platforms.",
  ],
  ON_REGISTER,
];

const styles = StyleSheet.create({
  form: { paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL },
  caption: { marginTop: SPACE.XXL, marginBottom: SPACE.L, fontSize: 26 },
  note: { marginTop: SPACE.XL, fontSize: 18, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
  afterToggles: { marginTop: SPACE.S },
});

export default setupReduxConnection(pick)(EditProductModal);
