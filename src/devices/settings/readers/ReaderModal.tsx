/*
 * Edits one reader record, or creates one when the dialog has no item. A new WIFI reader goes to
 * the back office with its pairing code, while a Bluetooth one is first connected through the SDK
 * and then posted with what the SDK gave back. Saving, removing and repairing all end in addState
 * or updateState, by which the page's list learns the result. The schema, the fields and the
 * request follow from whether there is an item, and from the type and mode in the form.
 */
import type { FormikProps } from "formik";
import { createRef } from "react";
import { StyleSheet, View } from "react-native";
import { mixed, number, object, string } from "yup";
import { deleteReader, patchReader, postReader, type ReaderFields } from "@/backoffice/readers";
import { systemAlert } from "@/platform/alert";
import type { BluetoothReader, ReaderSdk } from "@/platform/contracts";
import type { CardReader } from "@/records/readers";
import { hasId } from "@/store/changeList";
import { confirmAlert } from "@/store/confirmAlert";
import type { WithActions } from "@/store/setupReduxConnection";
import type { ShopState } from "@/store/slices/shop";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { toChoices } from "@/ui/fields/choices";
import { FormError } from "@/ui/fields/FormError";
import { ModalSelector } from "@/ui/fields/ModalSelector";
import { ModalText } from "@/ui/fields/ModalText";
import { SPACE } from "@/ui/sizes";
import { FormDialog } from "../FormDialog";
import { notDeleted } from "../failures";
import { activeRegisters, NO_TOP_MARGIN, RemoveButton } from "../fields";
import { NearbyReaders, ReaderRow } from "./NearbyReaders";
import { CODE_FIELD, notPaired } from "./pairingCode";
import { ReaderPingModal } from "./ReaderPingModal";
import { ReaderRepairModal } from "./ReaderRepairModal";

interface Props extends WithActions {
  shop: ShopState;
  updatePercent: number | null;
  /** As they are by now. */
  records: CardReader[];
  sdk: ReaderSdk;
  addState: (reader: CardReader) => void;
  /** Without a record: it is removed. */
  updateState: (id: number, reader?: CardReader) => void;
}

interface Values {
  type: CardReader["TYPE"];
  /**
   * Not only the two modes on offer: a new Bluetooth reader gets CHIPPER.
   */
  mode: CardReader["MODE"];
  label: string;
  token: string;
  device: number | undefined;
  cartItemDisplay: "ITEM_ONLY" | "ITEM_MODIFIER";
  /** No field shows it. */
  codePushToken: string | null;
  /** The chosen one of those in reach. */
  reader: BluetoothReader | null;
}

const NO_DEVICE = "Device is required in front facing mode";
/**
 * The device is checked in POS mode too, where its field is hidden. The start value or an earlier
 * choice has to satisfy it then.
 */
const ofEvery = object({
  label: string().required("Label is required"),
  device: number().typeError(NO_DEVICE).required(NO_DEVICE),
});
/**
 * Asks for proof of pairing on top: a code for WIFI, a chosen reader otherwise. A saved record
 * can't be held to this, as its form starts with an empty token and no reader, and has no field
 * for either.
 */
const ofNew = ofEvery.shape({
  reader: mixed().when("type", ([type], reader) =>
    type === "WIFI" ? reader.nullable() : reader.required("Reader has to be setup"),
  ),
  token: string().when("type", ([type], token) =>
    type === "WIFI" ? token.required("Pairing code is required") : token,
  ),
});

/**
 * Turns a map of values to labels into choices, in the order written: { WIFI: "Wifi" } gives [{
 * label: "Wifi", value: "WIFI" }].
 */
const chips = (labels: Record<string, string>) => Object.entries(labels).map(([value, label]) => ({ label, value }));
const types = chips({ WIFI: "Wifi", BLUETOOTH: "Bluetooth" });
const modes = chips({ POS: "Point of Sale", FRONT: "Front Facing Display" });
const displays = chips({ ITEM_ONLY: "Item Only", ITEM_MODIFIER: "Item w/ Modifiers" });

/** Pairs a card reader, changes its record, or removes it. */
export class ReaderModal extends FormDialog<Props, CardReader, Values> {
  private readonly repair = createRef<ReaderRepairModal>();
  private readonly log = createRef<ReaderPingModal>();
  private readonly nearby = createRef<NearbyReaders>();
  /**
   * The last connection that succeeded, with the very object that was chosen for it, so that a
   * second attempt to save can use it again.
   */
  private connection?: { chosen: BluetoothReader; reader: BluetoothReader };

  protected readonly title = "Reader Settings";

  protected override schema = () => (this.state.item ? ofEvery : ofNew);

  /**
   * The button stays off until something has changed and the schema is met.
   */
  protected override frame = ({ dirty, isValid }: FormikProps<Values>) => ({ buttonDisabled: !dirty || !isValid });

  /**
   * Also the state that the form is reset to after a repair. Without a record, the type is WIFI in
   * FRONT mode, hosted by this device.
   */
  protected startValues(reader: CardReader | null): Values {
    return {
      type: reader?.TYPE ?? "WIFI",
      mode: reader?.MODE ?? "FRONT",
      label: reader?.NAME ?? "",
      token: "",
      device: reader?.TARGET_DEVICE_ID ?? this.props.shop.device?.ID,
      cartItemDisplay: reader?.SETTINGS?.CART_ITEM_DISPLAY ?? "ITEM_ONLY",
      codePushToken: reader?.SETTINGS?.CODE_PUSH_TOKEN ?? null,
      reader: null,
    };
  }

  protected submit(values: Values) {
    const { item } = this.state;
    return item ? this.saveReader(item.ID, values) : this.createReader(values);
  }

  private createReader(values: Values) {
    const send = async () => {
      // Null for a WIFI reader, which has nothing to connect here. The connection comes before the
      // post because the record is sent with the reader as the SDK returned it.
      const READER = values.reader && (await this.connect(values.reader));
      this.props.addState(await postReader({ ...fieldsOf(values), READER }));
    };
    // The two steps fail differently: an SDK failure tells its own message, and the rest goes to
    // the common handler for pairing.
    const failed = (failure: unknown) => (failure instanceof NotConnected ? failure.tell() : notPaired(failure));
    return this.saving.run({ send, done: this.close, failed });
  }

  /** A reader installs the update that it needs before it answers. */
  private async connect(chosen: BluetoothReader): Promise<BluetoothReader> {
    // Refused once by the back office, it is still connected, and takes no second connection.
    if (this.connection?.chosen === chosen) return this.connection.reader;
    const { sdk, shop, actions } = this.props;
    // A rejection is turned into the same shape as a result with an error, so one check below
    // covers both. When the result names no reader, the chosen one stands in for it.
    const { reader = chosen, error } = await sdk
      .connectBluetoothReader(chosen, shop.location?.STRIPE_LOCATION_ID ?? "")
      .catch((failure) => ({ reader: undefined, error: failure }));
    // Runs before the error is looked at, since a progress left over from a failed update would
    // keep the list of readers hidden.
    actions.updateUpdatePercent(null);
    if (error) throw new NotConnected(String(error.code ?? error));
    actions.updateReaderBattery(reader.batteryLevel ?? null);
    // Reached only without an error, so a failed connection is tried afresh next time. The check
    // above is by identity: another object for the same reader connects again.
    this.connection = { chosen, reader };
    return reader;
  }

  private saveReader(id: number, values: Values) {
    // Looks the record up in the records of the store by its ID, not in the dialog's item, which
    // can be older than the last change.
    const fields = fieldsOf(this.overNow(this.props.records.find(hasId(id)), values));
    return this.saving.run({
      // The list is updated within the sending, before the dialog closes.
      send: () => patchReader(id, fields).then((reader) => this.props.updateState(id, reader)),
      done: this.close,
      failed: notPaired,
    });
  }

  private readonly archiveReader = async () => {
    // The button that calls this is drawn only for an item, so there is one.
    const { ID } = this.state.item!;
    // A rejected confirmation counts as a no, and nothing is deleted.
    if (!(await confirmAlert("Remove Reader?", "Are you sure you want to remove this reader?").catch(() => false)))
      return;
    await this.removing.run({
      send: () => deleteReader(ID).then(() => this.props.updateState(ID)),
      done: this.close,
      failed: notDeleted("the reader"),
    });
  };

  /**
   * The fields follow the type and mode. A new Bluetooth reader, being CHIPPER, gets a label and a
   * host device but neither mode nor display. WIFI in POS mode gets label and mode only, and in
   * FRONT mode all four.
   */
  protected renderFields(options: FormikProps<Values>) {
    const { item } = this.state;
    const { type, mode } = options.values;
    const hosts = toChoices(activeRegisters(this.props.shop.devices));
    return (
      <>
        {item ? this.renderRecord(item, options) : this.renderPairing(options)}
        <ModalText
          options={options}
          name="label"
          label="Reader Label"
          placeholder="Ex. Kitchen Printer 1"
          autoCorrect={false}
        />
        {type === "WIFI" && <ModalSelector options={options} name="mode" label="Reader Mode" data={modes} />}
        {mode === "FRONT" && (
          <ModalSelector options={options} name="cartItemDisplay" label="Cart Line Item Display Mode" data={displays} />
        )}
        {mode !== "POS" && <ModalSelector options={options} name="device" label="Reader Host Device" data={hosts} />}
      </>
    );
  }

  private renderPairing(options: FormikProps<Values>) {
    const { sdk, updatePercent, actions } = this.props;
    const { values, setValues, setFieldValue } = options;
    // Type, mode and reader change in one call, as they depend on each other: a mode left from the
    // other type might have no selector to correct it, and a reader chosen earlier would be sent
    // along with a WIFI record.
    const choose = (type: string) => {
      const isWifi = type === "WIFI";
      setValues({ ...values, type: isWifi ? "WIFI" : "BLUETOOTH", mode: isWifi ? "FRONT" : "CHIPPER", reader: null });
      if (!isWifi) this.nearby.current?.search(); // it is shown already: once more
    };
    return (
      <>
        <ModalSelector
          label="Reader Type"
          data={types}
          value={values.type}
          onChange={choose}
          containerStyle={NO_TOP_MARGIN}
        />
        {values.type === "WIFI" ? (
          <ModalText options={options} name="token" label="Pairing Code" {...CODE_FIELD} />
        ) : (
          <>
            <NearbyReaders
              ref={this.nearby}
              {...{ sdk, updatePercent }}
              onSearching={actions.updatePairing}
              chosen={values.reader}
              onChoose={(reader) => setFieldValue("reader", reader)}
            />
            <FormError name="reader" options={options} />
          </>
        )}
      </>
    );
  }

  private renderRecord(reader: CardReader, { resetForm }: FormikProps<Values>) {
    // The list is updated in any case, but the form only if it still shows that record, as the
    // answer may come after another one was opened.
    const takeRepaired = (repaired: CardReader) => {
      this.props.updateState(repaired.ID, repaired);
      if (this.state.item?.ID !== repaired.ID) return;
      this.setState({ item: repaired });
      // Makes the repaired record the new starting point. Edits not yet saved are dropped, and the
      // save button is off again.
      resetForm({ values: this.startValues(repaired) });
    };
    return (
      <>
        <RemoveButton loading={this.removing.isBusy} onPress={this.archiveReader}>
          Remove Reader
        </RemoveButton>
        {reader.TYPE === "BLUETOOTH" ? (
          <ReaderRow title={reader.SERIAL_NUMBER} text={reader.DEVICE_TYPE} />
        ) : (
          <View style={styles.buttons}>
            <TaveButton alt flex onPress={() => this.repair.current?.open(reader)}>
              Repair Reader - {reader.SERIAL_NUMBER}
            </TaveButton>
            <TaveButton alt flex onPress={() => this.log.current?.open(reader)}>
              Connection Log
            </TaveButton>
          </View>
        )}
        <ReaderRepairModal ref={this.repair} updateState={takeRepaired} />
        <ReaderPingModal ref={this.log} />
      </>
    );
  }
}

/**
 * Marks a failure of the SDK's connection, to tell it from one of the back office. Its message is
 * the error's code where there is one.
 */
class NotConnected extends Error {
  /**
   * Underscores and case are dropped before comparing, so
   * READER_SOFTWARE_UPDATE_FAILED_BATTERY_LOW and readerSoftwareUpdateFailedBatteryLow both lead
   * to the battery message.
   */
  tell(): undefined {
    // The SDK's versions write their codes in two ways.
    if (this.message.replaceAll("_", "").toLowerCase() === "readersoftwareupdatefailedbatterylow") {
      systemAlert("Battery Low", "Please charge batter before we can pair it");
    } else systemAlert("Connection Error", `There was an error connecting to the reader: ${this.message}`);
  }
}

/**
 * Call it with values that passed the schema: only that makes sure of a device. The chosen reader
 * isn't included, and is added by the creation alone.
 */
const fieldsOf = (values: Values): ReaderFields => ({
  NAME: values.label,
  MODE: values.mode,
  CODE: values.token,
  TYPE: values.type,
  TARGET_DEVICE_ID: values.device!,
  SETTINGS: { CART_ITEM_DISPLAY: values.cartItemDisplay, CODE_PUSH_TOKEN: values.codePushToken },
});

const styles = StyleSheet.create({ buttons: { flexDirection: "row", gap: SPACE.L } });
