/*
 * Collects an amount, notes and an optional receipt photo for one cash movement, and sends them to
 * a drawer or to a store bank, depending on which prop was given. The caller starts it with open,
 * which sets the direction and, for a correction, the event to change. The submitted form goes
 * through submitEvent, which turns the amount into a signed number and hands the writing to book.
 * A correction first reads the event again, so that the entry is laid over its current state and
 * not over the one shown.
 */
import { createRef } from "react";
import type { CashDrawer, CashDrawerEvent, StoreBank } from "@/records/staff";
import type { CashEventBody } from "@/store/actions/staff/cash";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { OwnChanges } from "@/ui/fields/OwnChanges";
import { decimalToDollars } from "@/values/money";
import { CameraModal, type Photo } from "../../photos/CameraModal";
import { CashDialog, MoneyField, NotesField, startText } from "./CashDialog";

/** Whose cash it is: one of the two. */
interface Props {
  drawer?: Pick<CashDrawer, "ID">;
  bankInstance?: Pick<StoreBank, "ID">;
}

interface State {
  isPayin: boolean;
  /** The one being corrected. */
  event: CashDrawerEvent | null;
  picture: Photo | null;
}

type Entry = Pick<CashEventBody, "AMOUNT" | "NOTES">;
/**
 * Missing notes become an empty string, so that an event without notes compares as equal to a
 * notes field left blank.
 */
const entryOf = ({ AMOUNT, NOTES }: CashDrawerEvent): Entry => ({ AMOUNT, NOTES: NOTES ?? "" });

/** A receipt's photo travels inside the request. */
const RECEIPT = { compress: 0.5, base64: true };

/** Records cash that goes into a drawer or a bank, or out of it, other than by a sale. */
export class EventModal extends CashDialog<Props, State> {
  private readonly camera = createRef<CameraModal>();
  /** Of the event that is corrected. */
  private changes = new OwnChanges<Entry>({ AMOUNT: 0, NOTES: "" });

  /**
   * The direction is kept apart from the event, because the sign of the amount is taken from
   * isPayin and not from what is typed.
   */
  override state: State = { isPayin: false, event: null, picture: null };

  open = (isPayin = false, event: CashDrawerEvent | null = null) => {
    // The base for comparison has to be the event as it was shown when the dialog opened. A new
    // event leaves the old base in place, which does no harm, since submitEvent consults it just
    // for corrections.
    if (event) this.changes = new OwnChanges(entryOf(event));
    this.show({ isPayin, event, picture: null });
  };

  /**
   * Resolves to null when no photo was taken, which leaves the button enabled for another try.
   */
  private readonly takePhoto = async () => this.setState({ picture: await this.camera.current!.open() });

  private readonly submitEvent = ({ amount, notes }: { amount: string; notes: string }, pin: string | null) => {
    const { drawer, bankInstance, actions } = this.props;
    const { isPayin, event, picture } = this.state;
    // The sign is dropped first, so a minus in the field can't turn a pay-out into a pay-in. With
    // 500 from the field, a pay-in is stored as 500 and a pay-out as -500.
    const cents = Math.abs(decimalToDollars(amount));
    // Subtracting from 0 keeps a zero pay-out at plain 0, where a unary minus would make it -0.
    const entered = { AMOUNT: isPayin ? cents : 0 - cents, NOTES: notes };
    const write = async () => {
      const body = {
        ...(event ? await this.correct(event, entered) : entered),
        PICTURE: picture && { base64: picture.base64 },
        EMPLOYEE_PIN: pin,
      };
      // The event goes along as null for a new entry. Without a drawer the bank must be there, as
      // the assertion relies on the caller passing one of the two.
      if (drawer) await actions.saveDrawerEvent(drawer.ID, event, body);
      else await actions.saveBankEvent(bankInstance!.ID, event, body);
    };
    return this.book(write, `An error occurred recording this ${isPayin ? "pay-in" : "pay-out"}.`);
  };

  /** No event tells of a correction: what another register has corrected meanwhile has to be read, to stay. */
  private async correct(shown: CashDrawerEvent, entered: Entry): Promise<Entry> {
    const { drawer, bankInstance, actions } = this.props;
    const events = drawer
      ? actions.loadCashDrawer(drawer.ID).then(({ PAYINS }) => PAYINS)
      : actions.loadStoreBank(bankInstance!.ID).then(({ payins }) => payins);
    // A failed load, or a list in which the event is not found, falls back to the event as shown,
    // so the correction still goes out.
    const now = (await events.catch(() => null))?.find(({ ID }) => ID === shown.ID) ?? shown;
    return this.changes.layOver(entryOf(now), entered);
  }

  protected override title = () => (this.state.isPayin ? "Pay In" : "Pay Out");

  protected override renderBody() {
    const { event, picture } = this.state;
    return this.renderForm({
      values: { amount: startText(event?.AMOUNT), notes: event?.NOTES ?? "" },
      required: { amount: "Amount is required" },
      renderFields: (options) => (
        <>
          <MoneyField autoFocus label="Enter Amount" name="amount" options={options} />
          <NotesField options={options} />
        </>
      ),
      extraButton: (
        <TaveButton flex alt={!picture} disabled={picture !== null} onPress={this.takePhoto}>
          {picture ? "Photo Taken" : "Take Photo"}
        </TaveButton>
      ),
      onSubmit: this.submitEvent,
    });
  }

  protected override renderDialogs() {
    return <CameraModal ref={this.camera} title="Photo of the Receipt" format={RECEIPT} />;
  }
}
