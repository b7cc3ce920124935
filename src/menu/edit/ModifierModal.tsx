/*
 * Edits the name, price and availability of one option in a dialog. A parent calls open, the
 * option goes into state, and valuesOf turns it into form values. On saving, the entries are
 * compared with those same values, and the differences go to the parent, which has to apply them,
 * as the record isn't changed here.
 */
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { object, string } from "yup";
import type { CustomizationOption } from "@/records/menu";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { TabModal } from "@/ui/dialogs/TabModal";
import { OwnChanges } from "@/ui/fields/OwnChanges";
import { TaveForm } from "@/ui/fields/TaveForm";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { decimalToDollars, toDollars } from "@/values/money";
import { fieldStyles } from "../fields/bound";
import { ModalTextField } from "../fields/ModalTextField";
import { type Toggle, Toggles } from "../fields/Toggles";

/**
 * The two IDs are required, so that the receiver can find the option and its group; any other
 * field that is absent was left alone.
 */
export type ChangedOption = Pick<CustomizationOption, "ID" | "CUSTOMIZATION_ID"> & Partial<CustomizationOption>;

interface Props {
  /** Gets only what was changed. */
  updateModifier: (option: ChangedOption) => void;
}

interface State {
  modifier: CustomizationOption | null;
}

/**
 * The sign is dropped here, so save has to restore it from the option's own PRICE.
 */
const valuesOf = ({ NAME, PRICE, ENABLED }: CustomizationOption) => ({
  name: NAME,
  price: toDollars(Math.abs(PRICE)),
  enabled: ENABLED,
});

type Values = ReturnType<typeof valuesOf>;

/** Changes one option of a modifier group, and hands it back to the product editor. */
export class ModifierModal extends Component<Props, State> {
  private readonly modal = createRef<TabModal>();

  /**
   * Null until the first open. Saving doesn't reset it, so the last option stays here.
   */
  override state: State = { modifier: null };

  open = (modifier: CustomizationOption) => {
    this.setState({ modifier });
    this.modal.current?.open();
  };

  private readonly save = (entered: Values) => {
    // Can't be null: the form that calls save is drawn only once an option is set.
    const option = this.state.modifier!;
    const { ID, CUSTOMIZATION_ID } = option;
    // An untouched field is expected as undefined. The checks below test for just that, not for
    // falsiness, so a switch that was turned off is still sent.
    const { name, price, enabled } = new OwnChanges(valuesOf(option)).of(entered);
    // With a PRICE of -150 the field starts from 150; if the new entry converts to 200, PRICE goes
    // out as -200. Subtracting from 0 turns an entry of zero into 0 rather than -0.
    const cents = decimalToDollars(price);
    this.props.updateModifier({
      ID,
      CUSTOMIZATION_ID,
      ...(name !== undefined && { NAME: name }),
      // The field takes no minus: a deduction stays one.
      ...(price !== undefined && { PRICE: option.PRICE < 0 ? 0 - cents : cents }),
      ...(enabled !== undefined && { ENABLED: enabled }),
    });
    this.modal.current?.close();
  };

  override render() {
    const { modifier } = this.state;
    return (
      <TabModal ref={this.modal} tabs={tabs} height={450}>
        {() => modifier && this.renderForm(modifier)}
      </TabModal>
    );
  }

  /**
   * The key gives each option its own form; otherwise entries for one could carry over to the
   * next.
   */
  private renderForm(option: CustomizationOption) {
    return (
      <TaveForm key={option.ID} flex values={valuesOf(option)} schema={rules} onSubmit={this.save}>
        {({ options, handleSubmit }) => (
          <KeyboardScrollView contentContainerStyle={styles.form}>
            <View style={[fieldStyles.pair, styles.fields]}>
              <ModalTextField
                flex
                options={options}
                name="name"
                label="Modifier Name"
                placeholder="Modifier Name HAHA"
              />
              <ModalTextField flex dollars options={options} name="price" label="Modifier Price" placeholder="$0.00" />
            </View>
            {option.PRICE < 0 && <TaveText style={styles.note}>This price is taken off the product.</TaveText>}
            <Toggles options={options} rows={[MOBILE_ORDERING]} />
            <View style={styles.rest}>
              <TaveButton onPress={handleSubmit} containerStyle={styles.button}>
                Save
              </TaveButton>
            </View>
          </KeyboardScrollView>
        )}
      </TaveForm>
    );
  }
}

const tabs = [{ label: "Edit modifier", value: 0 }];

/**
 * A name of nothing but spaces is trimmed to an empty string and so fails as missing.
 */
const rules = object({
  name: string().trim().required("Name is required"),
  price: string().required("Price is required"),
});

/**
 * The first entry must match the key that valuesOf gives the form.
 */
export const MOBILE_ORDERING: Toggle = [
  "enabled",
  "Mobile ordering",
  "When enabled, this product will be available for website & app ordering.",
];

const styles = StyleSheet.create({
  form: { flexGrow: 1, paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL },
  fields: { marginTop: -SPACE.L, marginBottom: SPACE.XL },
  note: { marginTop: -SPACE.L, marginBottom: SPACE.M, fontSize: 14, fontWeight: "400", textAlign: "right" },
  rest: { flex: 1, alignItems: "center", justifyContent: "center" },
  button: { minWidth: 200 },
});
