/*
 * Edits a patron's name, points and notes in a dialog that its owner opens through a ref.
 * Submitting gathers what has changed, asks for an employee pin if the location protects points,
 * and passes the result to store. Changed points are first compared with a freshly loaded profile,
 * and a difference stops the save. Once the back office has accepted a change, it is copied to the
 * patrons slice and to the owner.
 */
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { UserPinModal } from "@/access/UserPinModal";
import { changePatron, fetchProfile } from "@/backoffice/patrons";
import { refusalCode } from "@/backoffice/transport";
import type { Patron, PatronChange } from "@/records/customers";
import { locationSetting } from "@/records/settings";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { FormButtons } from "@/ui/buttons/FormButtons";
import { FormModal } from "@/ui/dialogs/FormModal";
import { NOT_REACHED, Submission } from "@/ui/dialogs/Submission";
import { ModalText } from "@/ui/fields/ModalText";
import { OwnChanges } from "@/ui/fields/OwnChanges";
import { SPACE } from "@/ui/sizes";

const pick = ({ shop }: RootState) => ({ guardsPoints: locationSetting(shop.settings, "PIN_PROTECT_POINTS") === "1" });

interface Props extends ReturnType<typeof pick>, WithActions {
  /** What the location calls its points. */
  pointsWord: string;
  /** Gets the fields that the back office has changed. */
  updatePatron: (fields: Partial<Patron>) => void;
}

interface State {
  /**
   * The patron that the typed points are measured against. It is replaced when the back office
   * turns out to hold another sum.
   */
  patron: Patron | null;
  name: string;
  points: string;
  notes: string;
}

/** Changes a patron's name, points and notes. */
class PatronModal extends Component<Props, State> {
  override state: State = { patron: null, name: "", points: "", notes: "" };
  private readonly modal = createRef<FormModal>();
  private readonly pin = createRef<UserPinModal>();
  private readonly pointsField = createRef<ModalText>();
  private readonly saving = new Submission(this);
  /**
   * Holds the name and notes as they were at opening, so each opening needs a new one.
   */
  private changes = new OwnChanges<PatronChange>({});

  open = (patron: Patron) => {
    this.saving.abandon();
    // Missing notes become "" here just as in the state below; otherwise untouched notes would
    // differ from their starting value.
    this.changes = new OwnChanges<PatronChange>({ FULL_NAME: patron.FULL_NAME, NOTES: patron.NOTES ?? "" });
    this.setState({ patron, name: patron.FULL_NAME, points: String(patron.POINTS ?? 0), notes: patron.NOTES ?? "" });
    this.modal.current?.open();
  };

  close = () => this.modal.current?.close();

  private readonly submit = () => {
    const { patron, name, points, notes } = this.state;
    if (!patron) return;
    // What is untouched isn't sent: since the profile was loaded, the patron may have earned points or got other notes.
    const change = this.changes.layOver({}, { FULL_NAME: name, NOTES: notes });
    // Unchanged points need neither the pin nor the check against the back office. The text is
    // built as in open, so missing points equal "0".
    if (points === String(patron.POINTS ?? 0)) return this.store(patron, change);
    // Up to nine digits pass, without sign or decimal point. An empty field passes too and counts
    // as 0 in the sum below.
    if (!/^\d{0,9}$/.test(points)) return this.pointsField.current?.setError("Enter a whole number");

    // The lifetime sum moves by the same difference as the points. With 200 in LIFETIME and 40
    // points, typing 60 gives 200 + 60 - 40 = 220, and typing 10 gives 170.
    const LIFETIME = (patron.LIFETIME ?? 0) + Number(points) - (patron.POINTS ?? 0);
    // Keeps the patron and the change as they were at submitting, since the pin dialog may call it
    // later.
    const store = () => this.store(patron, { ...change, POINTS: points, LIFETIME });
    if (!this.props.guardsPoints) return store();
    this.pin.current?.open(
      store,
      ["PATRONS_FULL", "MARKETING_FULL"],
      "You do not have permission to edit patron points.",
    );
  };

  /** They are sent as a sum, and the profile may have been open for long: what was earned since would be gone. */
  private async checkPoints(patron: Patron) {
    const { POINTS, LIFETIME } = await fetchProfile(patron.ID);
    if ((POINTS ?? 0) === (patron.POINTS ?? 0)) return;
    // The fresh sum becomes the new basis, and the field shows it. If 40 was loaded, 60 typed and
    // 90 found, the field turns to "90" and the next submit compares with 90. The typed name and
    // notes stay.
    this.setState({ patron: { ...patron, POINTS, LIFETIME }, points: String(POINTS ?? 0) });
    // Throwing keeps changePatron from being reached. The code lets the failure handler tell this
    // case from a failed request.
    throw { success: false, error: POINTS_CHANGED };
  }

  private store(patron: Patron, change: PatronChange) {
    const { ID } = patron;
    const { POINTS, ...rest } = change;
    // The request takes the points as typed text, while the local copies get a number. Without a
    // change of points the key is left out, so that the local sum isn't overwritten with
    // undefined.
    const fields = { ...rest, ...(POINTS !== undefined && { POINTS: Number(POINTS) }) };
    this.saving.run({
      send: async () => {
        // This has to come before changePatron, which would replace the sum that is compared here.
        if (POINTS !== undefined) await this.checkPoints(patron);
        await changePatron(ID, change);
        // The local copies change only after the back office has accepted, so a failed save leaves
        // them as they were.
        this.props.actions.updatePayloadSlice("patrons", { ID, ...fields });
        this.props.updatePatron(fields);
      },
      done: this.close,
      failed: (failure) =>
        refusalCode(failure) === POINTS_CHANGED
          ? ["Patron Not Saved", "Points were earned or spent meanwhile. Please check the new number."]
          : ["Patron Not Saved", NOT_REACHED],
    });
  }

  override render() {
    return (
      <FormModal ref={this.modal} title="Edit Patron Info">
        {() => this.renderForm()}
      </FormModal>
    );
  }

  private renderForm() {
    const { name, points, notes } = this.state;
    return (
      <>
        <UserPinModal ref={this.pin} />
        <View style={styles.row}>
          <ModalText
            label="Full Name"
            placeholder="Enter full name"
            autoCapitalize="words"
            containerStyle={styles.name}
            value={name}
            onChangeText={(text) => this.setState({ name: text })}
          />
          <ModalText
            ref={this.pointsField}
            flex
            label={this.props.pointsWord}
            placeholder="500"
            keyboardType="number-pad"
            value={points}
            onChangeText={(text) => {
              // The error belongs to the earlier text, so it goes as soon as something else is
              // typed.
              this.pointsField.current?.clearError();
              this.setState({ points: text });
            }}
          />
        </View>
        <ModalText
          multiline
          numberOfLines={3}
          label="Internal Patron Notes"
          placeholder="Add notes about this patron"
          value={notes}
          onChangeText={(text) => this.setState({ notes: text })}
        />
        <FormButtons submitText="Save" loading={this.saving.isBusy} onSubmit={this.submit} onCancel={this.close} />
      </>
    );
  }
}

/**
 * Standing below the class is fine, as it is read only when a save runs, after the module has
 * loaded.
 */
const POINTS_CHANGED = "POINTS_CHANGED";

const styles = StyleSheet.create({ row: { flexDirection: "row", gap: SPACE.L }, name: { flex: 2 } });

export default setupReduxConnection(pick)(PatronModal);
