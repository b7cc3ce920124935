/*
 * Lets staff type or pick an address and saves it to a patron's profile. The component's state is
 * the entry itself, one key per field plus the coordinates of a picked suggestion, and it outlives
 * closing the dialog. `open` sets the patron, the fields write through `type`, and `save` hands a
 * copy of the entry to a Submission. Only after success does the parent receive the address and
 * the entry go blank. When a request fails without a refusal, saveAddress looks in the patron's
 * profile before it reports a failure.
 */
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { addAddress, fetchProfile } from "@/backoffice/patrons";
import { isRefusal } from "@/backoffice/transport";
import { StreetField } from "@/orders/address/StreetField";
import type { Address, Patron } from "@/records/customers";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { SheetColumn } from "@/ui/dialogs/SheetColumn";
import { NOT_REACHED, Submission } from "@/ui/dialogs/Submission";
import { TaveModal } from "@/ui/dialogs/TaveModal";
import { OwnSheet } from "@/ui/dialogs/Unsaved";
import { ModalText } from "@/ui/fields/ModalText";
import { CardTitle } from "@/ui/layout/CardTitle";
import { CardTop } from "@/ui/layout/CardTop";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

interface Props {
  onAdded: (address: Address) => void;
}

type Field = "LINE_ONE" | "LINE_TWO" | "CITY" | "STATE" | "ZIPCODE";
type Entry = Record<Field, string> & { LATITUDE: number | null; LONGITUDE: number | null };

/**
 * Spread both into the blank entry and over an edited one, so both coordinates are always cleared
 * together.
 */
const NOWHERE = { LATITUDE: null, LONGITUDE: null };
const BLANK: Entry = { LINE_ONE: "", LINE_TWO: "", CITY: "", STATE: "", ZIPCODE: "", ...NOWHERE };

/**
 * The keys also serve saveAddress as the list of fields to compare, so a field added here counts
 * in that comparison too.
 */
const LABELS: Record<Field, string> = {
  LINE_ONE: "Street Address",
  LINE_TWO: "Unit/Apt",
  CITY: "City",
  STATE: "State",
  ZIPCODE: "Zipcode",
};
/**
 * The order matters: the first one that is blank gives the button its text.
 */
const REQUIRED: Field[] = ["LINE_ONE", "CITY", "STATE", "ZIPCODE"];

/** Adds an address to those of a patron. What was typed stays until it is saved, or another patron is meant. */
export class PatronAddressModal extends Component<Props, Entry> {
  override state = BLANK;
  private readonly modal = createRef<TaveModal>();
  private readonly saving = new Submission(this);
  private patron: Patron | null = null;

  open = (patron: Patron) => {
    // On the first opening there is no earlier patron, so the IDs differ and the blank entry is
    // merely set again.
    if (patron.ID !== this.patron?.ID) this.setState(BLANK);
    this.patron = patron;
    this.modal.current?.open();
  };

  close = () => this.modal.current?.close();

  /** A suggestion's place on the map holds only for the address as it was suggested. */
  private type(field: Field, text: string) {
    // After a suggestion was picked, editing ZIPCODE sets both coordinates to null, while editing
    // LINE_TWO keeps them: another unit is still the same building. Spreading `false` adds
    // nothing.
    this.setState((entry) => ({ ...entry, [field]: text, ...(field !== "LINE_TWO" && NOWHERE) }));
  }

  private readonly save = () => {
    // An empty unit is stored as null, and saveAddress compares with null as well. The object is
    // built once, so what is sent, what is compared and what the parent receives are the same.
    const address = { ...this.state, LINE_TWO: this.state.LINE_TWO || null, NOTES: null } as Address;
    this.saving.run({
      // The patron is set by then, because `open` stores it before it shows the dialog that holds
      // the button.
      send: () => saveAddress(this.patron!, address),
      done: () => {
        this.props.onAdded(address);
        // Runs on success only; after a failure the entry stays, to be sent again.
        this.setState(BLANK);
        this.close();
      },
      failed: ["Address Not Saved", NOT_REACHED],
    });
  };

  override render() {
    return (
      <TaveModal ref={this.modal} full backdropOpacity={0.5} label="Patron Address">
        {/* A tap beside it loses nothing, so it doesn't ask. */}
        {() => <OwnSheet value={null}>{this.renderForm()}</OwnSheet>}
      </TaveModal>
    );
  }

  private renderForm() {
    // Spaces count as blank. With only the street filled in, this finds CITY, so the button is
    // disabled and reads "Enter City".
    const missing = REQUIRED.find((name) => !this.state[name].trim());
    const field = (name: Field) => ({
      hideHeader: true,
      label: LABELS[name],
      placeholder: LABELS[name],
      value: this.state[name],
      onChangeText: (text: string) => this.type(name, text),
    });
    // A picked suggestion is laid over a blank entry, not over the current one, so that no unit or
    // city of an earlier address remains where the suggestion has none.
    return (
      <KeyboardScrollView>
        <SheetColumn py={SPACE.XL}>
          <CardTop onBack={this.close} />
          <CardTitle title="Patron Address">
            <TaveButton disabled={!!missing} loading={this.saving.isBusy} onPress={this.save}>
              {missing ? `Enter ${LABELS[missing]}` : "Confirm"}
            </TaveButton>
          </CardTitle>
          <TaveText style={styles.caption}>Enter Address</TaveText>
          <StreetField {...field("LINE_ONE")} onPick={(address) => this.setState({ ...BLANK, ...address })} />
          <ModalText {...field("LINE_TWO")} />
          <View style={styles.row}>
            <ModalText {...field("CITY")} containerStyle={styles.city} />
            <ModalText {...field("STATE")} flex autoCapitalize="characters" />
            <ModalText {...field("ZIPCODE")} flex keyboardType="number-pad" />
          </View>
        </SheetColumn>
      </KeyboardScrollView>
    );
  }
}

/** Without an answer it may have been saved all the same: another try would save it twice. */
async function saveAddress(patron: Patron, address: Address): Promise<void> {
  try {
    await addAddress(patron, address);
  } catch (failure) {
    // A refusal is an answer: nothing was saved, so there is nothing to look for and the failure
    // goes on. Otherwise the profile is fetched, and if that fails too, its error is the one that
    // reaches the caller.
    const held = isRefusal(failure) ? [] : ((await fetchProfile(patron.ID)).ADDRESSES ?? []);
    // All five text fields must be exactly equal. Coordinates and notes are not compared.
    const isIt = (other: Address) => (Object.keys(LABELS) as Field[]).every((name) => other[name] === address[name]);
    // When the address is found, the function returns normally, and the caller goes on as after a
    // plain save.
    if (!held.some(isIt)) throw failure;
  }
}

const styles = StyleSheet.create({
  caption: { marginTop: SPACE.L, fontWeight: "500" },
  row: { flexDirection: "row", gap: SPACE.L },
  city: { flex: 2 },
});
