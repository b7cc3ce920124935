import { Component, createRef } from "react";
import { lookUpPatron } from "@/backoffice/patrons";
import type { LineItem } from "@/records/tickets";
import { changeLine } from "@/register/cart/changeLine";
import { getContentContainer } from "@/running";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { SheetHeader } from "@/ui/dialogs/SheetHeader";
import { TaveModal } from "@/ui/dialogs/TaveModal";
import { tellNotSent } from "@/ui/dialogs/tellNotSent";
import { maskDollars } from "@/values/masks";
import { type Found, GiftCardFields } from "./GiftCardFields";
import {
  checkForm,
  fetchPayload,
  type GiftCardForm,
  readPresets,
  startForm,
  wholePhone,
  withNumbers,
} from "./giftCardForm";

const pick = ({ shop, hardware }: RootState) => ({
  settings: shop.settings,
  pictures: shop.giftCardImages,
  connected: hardware.connected,
});

type Props = ReturnType<typeof pick> & WithActions;

interface State {
  /** The line that is being changed; null for a new sale. */
  line: LineItem | null;
  form: GiftCardForm;
  /** Whether a patron has the recipient's phone number, as far as anybody knows yet. */
  accountExists: boolean;
  /** From the first submit on, what is wrong shows. */
  isChecked: boolean;
  found: Found | null;
  isWaiting: boolean;
}

/** Puts gift cards into the cart, physical or digital ones; or changes one that is in it. */
class DigitalCardModal extends Component<Props, State> {
  override state: State = this.start(null);
  private readonly modal = createRef<TaveModal>();
  /** This opening; null while the dialog is closed. It asks once about each phone number. */
  private opening: { answers: Map<string, Promise<boolean>> } | null = null;
  /** Card numbers that wait for the dialog to come back from the camera. */
  private carried: string[] = [];

  private start(line: LineItem | null): State {
    const form = startForm(line, this.props.pictures);
    const isPreset = !form.amount || readPresets(this.props.settings).includes(form.amount);
    const customAmount = isPreset ? "" : maskDollars(String(form.amount));
    return {
      line,
      form: { ...form, customAmount },
      accountExists: true,
      isChecked: false,
      found: null,
      isWaiting: false,
    };
  }

  open = (line: LineItem | null = null) => {
    const state = this.start(line);
    this.opening = { answers: new Map() };
    this.setState({ ...state, form: { ...state.form, numbers: this.carried } }, this.verifyAccount);
    this.carried = [];
    this.modal.current?.open();
  };

  close = () => {
    this.opening = null;
    this.modal.current?.close();
  };

  private readonly change = (fields: Partial<GiftCardForm>) =>
    this.setState(({ form }) => ({ form: { ...form, ...fields } }), "phone" in fields ? this.verifyAccount : undefined);

  /** A look-up that fails counts as a number that nobody has. In an outage nobody waits for that. */
  private readonly verifyAccount = async (): Promise<boolean> => {
    const PHONE = wholePhone(this.state.form);
    const answers = this.opening?.answers;
    if (!PHONE || !answers) return true;
    if (!answers.has(PHONE))
      answers.set(
        PHONE,
        this.props.connected ? lookUpPatron({ PHONE }).then(Boolean, () => false) : Promise.resolve(false),
      );
    const accountExists = await answers.get(PHONE)!;
    if (PHONE === wholePhone(this.state.form)) this.setState({ accountExists });
    return accountExists;
  };

  private readonly listEntry = () =>
    this.setState(({ line, form }) =>
      line ? null : { form: { ...form, numbers: withNumbers(form.numbers, [form.entry]), entry: "" } },
    );

  /** The register opens the dialog again when the camera is left. */
  private readonly scan = () => {
    const { actions } = this.props;
    const { numbers, entry } = this.state.form;
    this.carried = withNumbers(numbers, [entry]);
    this.close();
    actions.sendDisplay("camera");
    actions.updateScanning(true);
    const params = { screen: "Barcode", params: { onBack: this.takeCodes } } as const;
    getContentContainer()?.navigate("Main", { screen: "Register", params });
  };

  private readonly takeCodes = (codes: string[]) => {
    if (!this.opening) this.carried = withNumbers(this.carried, codes);
    else this.setState(({ form }) => ({ form: { ...form, numbers: withNumbers(form.numbers, codes) } }));
  };

  private readonly submit = async () => {
    const { opening } = this;
    const phone = wholePhone(this.state.form);
    this.listEntry();
    this.setState({ isChecked: true, isWaiting: true });
    const isKnown = await this.verifyAccount();
    this.setState({ isWaiting: false });
    const { line, form } = this.state;
    if (!opening || opening !== this.opening || phone !== wholePhone(form)) return;
    const [field] = Object.keys(checkForm(form, this.props.settings, isKnown));
    if (field) return this.setState(({ found }) => ({ found: { field, check: (found?.check ?? 0) + 1 } }));

    // A name that was typed for a stranger's number isn't that of the patron who gets the card now.
    const lines = fetchPayload(isKnown ? { ...form, name: "" } : form);
    if (line) this.saveGiftCard(line, lines[0]!);
    else this.addGiftCardToCart(lines);
    this.close();
  };

  private addGiftCardToCart(lines: LineItem[]) {
    for (const line of lines) this.props.actions.addCartLine(line).catch(tellNotSent);
  }

  private saveGiftCard(line: LineItem, changed: LineItem) {
    changeLine({ ...line, ...changed, ID: line.ID }).catch(tellNotSent);
  }

  override render() {
    return (
      <TaveModal
        ref={this.modal}
        label="Gift Card"
        onClosed={() => {
          this.opening = null;
        }}
      >
        {() => this.renderForm()}
      </TaveModal>
    );
  }

  private renderForm() {
    const { settings, pictures } = this.props;
    const { line, form, accountExists, isChecked, found, isWaiting } = this.state;
    return (
      <>
        <SheetHeader title="Gift Card">
          <TaveButton loading={isWaiting} onPress={this.submit}>
            {line ? "Save" : "Add"}
          </TaveButton>
        </SheetHeader>
        <GiftCardFields
          form={form}
          problems={isChecked ? checkForm(form, settings, accountExists) : {}}
          found={found}
          presets={readPresets(settings)}
          pictures={pictures}
          asksName={!accountExists && wholePhone(form) !== null}
          onChange={this.change}
          onLeaveEntry={this.listEntry}
          onScan={line ? null : this.scan}
        />
      </>
    );
  }
}

export default setupReduxConnection(pick)(DigitalCardModal);
