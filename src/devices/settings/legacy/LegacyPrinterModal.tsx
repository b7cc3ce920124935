/*
 * Edits or deletes one legacy printer in a dialog built on FormDialog. The record keeps its
 * filters as texts, so startValues turns them into lists for the form and fieldsOf turns them back
 * for the request. A save first reads the location again, brings the form's values together with
 * the printer as the store then holds it, and sends its own fields in one request. Once a request
 * has succeeded the dialog closes, and only then comes the question about templates or the word
 * about a restart. Options common to all printers are shown here but can't be changed.
 */
import type { FormikProps } from "formik";
import { type ReactNode, useRef } from "react";
import { StyleSheet, View } from "react-native";
import type { LegacyPrinter } from "@/records/printers";
import { getStore } from "@/running";
import { hasId } from "@/store/changeList";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import type { Chosen } from "@/ui/fields/ChoiceList";
import { toChoices } from "@/ui/fields/choices";
import { Dropdown } from "@/ui/fields/Dropdown";
import { MaskedInput, type MaskedInputProps } from "@/ui/fields/MaskedInput";
import { RADIUS, SPACE, TOUCH } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { parseFilter } from "@/values/filter";
import { askAboutTemplates } from "../askAboutTwins";
import { FormDialog } from "../FormDialog";
import { notDeleted, notSaved } from "../failures";
import { ADDRESS_FIELD, NONE, PrinterItem } from "../fields";
import { FormBlock, TicketFilter } from "../TicketFilter";
import { tellRestart } from "../tellRestart";
import type { LegacyProps } from "./LegacyPrinters";
import { OptionRows } from "./OptionRows";
import { OWN_OPTIONS, ownFieldsOf, SHOWN_GLOBAL_OPTIONS } from "./options";

/**
 * These fields are text in the record and lists in the form. The Filter type and both conversions
 * follow from this list, while ownFieldsOf names the same four by itself. PLATFORMS has no control
 * in the form and is carried through from the record to the request.
 */
const FILTERS = ["PLATFORMS", "MODIFIERS", "TYPES", "CATEGORIES"] as const;
type Filter = (typeof FILTERS)[number];

/** The record's own fields, with its filters as lists. */
type Values = Partial<Omit<LegacyPrinter, Filter>> & Record<Filter, Chosen>;

/**
 * Builds an object with one entry for each filter. The cast is needed because Object.fromEntries
 * loses the names of the keys.
 */
const eachFilter = <Value,>(make: (filter: Filter) => Value) =>
  Object.fromEntries(FILTERS.map((filter) => [filter, make(filter)])) as Record<Filter, Value>;

/**
 * What is sent for the form's values. The filters are spread after the values, so their texts
 * replace the lists: [77,5] goes out as text, and an empty list as a pair of brackets, not as an
 * asterisk. The address loses the blanks around it.
 */
const fieldsOf = (values: Values) => ({
  ...values,
  ...eachFilter((filter) => JSON.stringify(values[filter])),
  IP_ADDRESS: values.IP_ADDRESS?.trim(),
});

/** What one legacy printer prints, and for whom. */
export class LegacyPrinterModal extends FormDialog<LegacyProps, LegacyPrinter, Values> {
  protected readonly title = "Printer Instance Settings";

  /**
   * Only the printer's own fields enter the form, so the global options can't slip into the
   * request. The lists come last and replace the filter texts of the same names.
   */
  protected startValues(printer: LegacyPrinter): Values {
    return { ...ownFieldsOf(printer), ...eachFilter((filter) => parseFilter(printer[filter])) };
  }

  /**
   * The order matters: the store must be read after the location has arrived, or the form's values
   * would be compared with an old record. If either request fails, the dialog stays open, as only
   * done closes it.
   */
  protected submit(values: Values) {
    const printer = this.state.item!;
    const { readLocation, changeLegacyPrinter } = this.props.actions;
    return this.saving.run({
      send: async () => {
        await readLocation(); // no event tells what another device has changed
        // Looked up anew by ID, since the item in the state is the printer as it was when the
        // editor opened. The result is undefined if the list no longer holds it.
        const now = getStore()!.getState().hardware.printers.find(hasId(printer.ID));
        // Merging comes before the conversion, while the filters are still lists on the form's
        // side.
        const fields = fieldsOf(this.overNow(now, values));
        await changeLegacyPrinter(printer.ID, { ...fields, DATE_UPDATED: Date.now() });
      },
      done: () => {
        this.close();
        // Two registers are passed on, the host before the edit and the host chosen now. They are
        // the same unless the printer was moved.
        askAboutTemplates(values.IP_ADDRESS!, [printer.DEVICE_ID, values.DEVICE_ID!]);
      },
      failed: notSaved("the printer"),
    });
  }

  /**
   * An arrow function, so that it keeps its this when the button calls it. The host is taken from
   * the item before the request, because the restart notice needs it after the dialog has closed.
   */
  remove = () => {
    const { ID, DEVICE_ID } = this.state.item!;
    return this.removing.run({
      send: () => this.props.actions.deleteLegacyPrinter(ID),
      done: () => {
        this.close();
        tellRestart(DEVICE_ID);
      },
      failed: notDeleted("the printer"),
    });
  };

  /**
   * A function and not a fixed object, so that the button's busy state is read each time the frame
   * is asked for.
   */
  protected override frame = () => ({
    extraButtons: (
      <TaveButton remove loading={this.removing.isBusy} onPress={this.remove} containerStyle={styles.delete}>
        Delete
      </TaveButton>
    ),
  });

  /**
   * The first switch shows the reverse of the stored flag: DISABLED true means that Enable Printer
   * is off. The rows at the end read from the opened item and get no onChange, which makes them
   * read-only.
   */
  protected renderFields({ values, setFieldValue }: FormikProps<Values>) {
    const devices = toChoices(this.props.devices);
    // Makes the change handler for one field. The void drops whatever setFieldValue returns.
    const set = (name: keyof Values) => (value: unknown) => void setFieldValue(name, value);
    return (
      <>
        <View style={styles.identity}>
          <TextLine
            caption="Printer Name:"
            placeholder="Ex. Kitchen Printer 1"
            value={values.NAME}
            onChangeText={set("NAME")}
          />
          <TextLine
            caption="IP Address:"
            placeholder="192.168.1.50"
            {...ADDRESS_FIELD}
            value={values.IP_ADDRESS}
            onChangeText={set("IP_ADDRESS")}
          />
          <Line caption="Host Device">
            <Dropdown
              items={devices}
              value={values.DEVICE_ID}
              onChange={set("DEVICE_ID")}
              placeholder="Host Device"
              style={styles.wide}
            />
          </Line>
        </View>
        <PrinterItem
          label="Enable Printer"
          description="Allow this printer to receive and print tickets."
          value={!values.DISABLED}
          onChange={() => setFieldValue("DISABLED", !values.DISABLED)}
        />
        <OptionRows options={OWN_OPTIONS} values={values} onChange={setFieldValue} />
        <FormBlock
          title="Print tickets - by device"
          description="Select the device you want to print from. Only the orders from this device will print."
        >
          <Dropdown
            items={[NONE, ...devices]}
            value={values.TARGET_DEVICE_ID}
            onChange={set("TARGET_DEVICE_ID")}
            placeholder="Select Device"
          />
        </FormBlock>
        <TicketFilter by="category" chosen={values.CATEGORIES} onChange={set("CATEGORIES")} />
        <TicketFilter by="modifier" chosen={values.MODIFIERS} onChange={set("MODIFIERS")} />
        <TicketFilter by="order type" chosen={values.TYPES} onChange={set("TYPES")} />
        <FormBlock
          title="Global Settings"
          description="Please change these settings in the global printer settings screen as they are applied to all printer instances"
        >
          <OptionRows options={SHOWN_GLOBAL_OPTIONS} values={this.state.item!} />
        </FormBlock>
      </>
    );
  }
}

const Line = ({ caption, children }: { caption: string; children: ReactNode }) => (
  <View style={styles.line}>
    <TaveText style={styles.caption}>{caption}</TaveText>
    {children}
  </View>
);

/**
 * A captioned input with a pencil that puts the cursor into it. The caption doubles as the
 * accessible name, by which the tests find the field. The style comes after the caller's props and
 * so can't be replaced by them.
 */
function TextLine({ caption, ...props }: { caption: string } & MaskedInputProps) {
  const input = useRef<MaskedInput>(null);
  return (
    <Line caption={caption}>
      <MaskedInput ref={input} aria-label={caption} {...props} style={styles.input} />
      <Icon
        name="pencil"
        label={`Edit ${caption}`}
        size={18}
        color={COLORS.ACCENT}
        width={TOUCH}
        height={TOUCH}
        onTouch={() => input.current?.focus()}
      />
    </Line>
  );
}

const styles = StyleSheet.create({
  delete: { marginRight: SPACE.L },
  identity: {
    gap: SPACE.M,
    marginBottom: SPACE.XXL,
    padding: SPACE.XL,
    borderRadius: RADIUS,
    backgroundColor: COLORS.BACKGROUND,
  },
  line: { flexDirection: "row", alignItems: "center" },
  caption: { width: 160, fontSize: 18 },
  input: { flex: 1, minWidth: 0, height: TOUCH, paddingHorizontal: SPACE.L, fontSize: 18 },
  wide: { flex: 1 },
});
