/*
 * Lets the cashier name a sale or attach a patron to it, on two tabs of one dialog. A typed
 * contact is looked up and, if nobody has it, leads on to the sign-up form; a patron can also be
 * picked from the list that searches as one types. Each change first asks whether the sale still
 * takes one, and requests run through `ask`, which shows the spinner and any error. Attaching and
 * naming both end in checkFire, which closes the dialog. A new scan or a change of sale clears the
 * input and closes it as well.
 */
import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { logBreadcrumb } from "@/backoffice/log";
import type { Patron } from "@/records/customers";
import { locationSetting } from "@/records/settings";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { TaveroButton } from "@/ui/buttons/TaveroButton";
import { FullTabModal } from "@/ui/dialogs/FullTabModal";
import { focusSoon } from "@/ui/fields/focusSoon";
import { ModalTextInput } from "@/ui/fields/ModalTextInput";
import { RADIUS, SPACE } from "@/ui/sizes";
import CustomerModal from "./CustomerModal";
import { NO_CONTACT, readContact, showPhone } from "./contact";
import { PatronCardModal } from "./PatronCardModal";
import { PatronList } from "./PatronList";

const pick = ({ checkout, ticket, hardware, register, shop }: RootState) => ({
  patron: checkout.patron,
  name: ticket.name,
  sources: ticket.sources,
  sale: register.sale,
  scanData: hardware.scanData,
  connected: hardware.connected,
  opensOnPatron: locationSetting(shop.settings, "NAME_MODAL_DEFAULT") === "0",
});

interface Props extends ReturnType<typeof pick>, WithActions {
  /** Offers the rewards of a patron whom the cashier has attached. */
  checkRewards?: () => void;
}

interface State {
  nameInput: string;
  /** Digits only, while it looks like a phone number. */
  patronInput: string;
  /** The back office is being asked about a customer. */
  isAsking: boolean;
}

const PATRON_TAB = 0;
const NAME_TAB = 1;
const TABS = [
  { label: "Attach Patron", value: PATRON_TAB },
  { label: "Enter Name", value: NAME_TAB },
];

/**
 * Three digits may still start anything, from four on it is taken for a phone number: "415" is
 * not, "4155" is, and "4155a" is not.
 */
const isPhoneLike = (text: string) => /^\d{4,}$/.test(text);

/** Gives the sale a name or a patron, and takes a patron off it again. */
class PatronCheckoutModal extends Component<Props, State> {
  override state: State = { nameInput: "", patronInput: "", isAsking: false };
  private readonly modal = createRef<FullTabModal>();
  private readonly field = createRef<ModalTextInput>();
  private readonly customer = createRef<ComponentRef<typeof CustomerModal>>();
  private readonly profile = createRef<PatronCardModal>();

  /**
   * A scan counts only if it differs from the one in the previous props, so a redraw doesn't
   * handle it twice. The state set here can't cause a loop, because in the update that follows
   * scan and sale equal the previous ones.
   */
  override componentDidUpdate({ sale, scanData }: Props) {
    const isScanned = this.props.scanData && this.props.scanData !== scanData;
    if (isScanned) this.props.actions.handlePatronScan();
    if (!isScanned && this.props.sale === sale) return;
    this.setState({ patronInput: "", isAsking: false });
    this.close();
  }

  /**
   * The caller can force the patron tab; otherwise the setting chooses. The name field starts from
   * the ticket's current name each time, so an edit that wasn't saved is dropped.
   */
  open = (onPatronTab = false) => {
    this.modal.current?.setTab(onPatronTab || this.props.opensOnPatron ? PATRON_TAB : NAME_TAB);
    this.setState({ nameInput: this.props.name ?? "" });
    this.modal.current?.open();
    focusSoon(this.field, 250);
  };

  close = () => this.modal.current?.close();

  /**
   * One ref serves the fields of both tabs. Only one tab is drawn at a time, so the message lands
   * on the field that is visible.
   */
  private readonly setError = (message: string) => this.field.current?.setError(message);

  /** Says so when the sale is too far along. */
  private isOpenToChange() {
    const isOpen = this.props.actions.takesCustomer();
    if (!isOpen) this.setError("This sale is being paid. Its customer can't be changed now.");
    return isOpen;
  }

  /**
   * A rejection of `work` ends as a message on the field, so the last line runs either way and the
   * spinner can't stay on.
   */
  private async ask(work: () => Promise<unknown>) {
    this.field.current?.clearError();
    this.setState({ isAsking: true });
    await work().catch(() => this.setError("Error fetching account from server."));
    this.setState({ isAsking: false });
  }

  private readonly savePatron = () => {
    const { connected, actions } = this.props;
    const { patronInput, isAsking } = this.state;
    logBreadcrumb("SAVE_PATRON", patronInput);
    const contact = readContact(patronInput);
    if (!contact) return this.setError(NO_CONTACT);
    if (!this.isOpenToChange()) return;
    // Offline nobody can be looked up, so the contact is written to the ticket alone and no patron
    // is attached. A contact without PHONE came from an e-mail address, which is stored through
    // its own action.
    if (!connected) {
      actions.patchTicket(contact);
      if (!contact.PHONE) actions.updateTicketEmail(patronInput.trim());
      return this.close();
    }
    // The keyboard can submit again although the button shows its spinner; the second request is
    // dropped here.
    if (isAsking) return;
    this.ask(async () => {
      // The sign-up form opens only if the field still holds the text that was asked about,
      // because that form reads the field itself and would otherwise sign up a contact nobody has
      // looked for.
      const outcome = await actions.attachByContact(contact);
      if (outcome === "attached") this.finishAttaching();
      else if (outcome === "unknown" && this.state.patronInput === patronInput) this.customer.current?.open();
    });
  };

  private readonly attachPatron = (row: Patron) => {
    logBreadcrumb("ATTACH_PATRON", row);
    if (!this.isOpenToChange()) return;
    // If attachListed gives a falsy result, the dialog stays open and no rewards are offered.
    this.ask(async () => (await this.props.actions.attachListed(row)) && this.finishAttaching());
  };

  /**
   * `sale` is remembered now and compared half a second later, so rewards are not offered on a
   * sale that has begun in between. By then the dialog has been told to close.
   */
  private finishAttaching() {
    const { sale } = this.props;
    this.setState({ patronInput: "" });
    this.checkFire();
    setTimeout(() => this.props.sale === sale && this.props.checkRewards?.(), 500);
  }

  private checkFire() {
    this.props.actions.fireNamedTicket();
    this.close();
  }

  private readonly unlinkPatron = () => {
    const { patron, name, sources, actions } = this.props;
    logBreadcrumb("UNLINK_PATRON", { patron, name, sources });
    if (!this.isOpenToChange()) return;
    // A ticket name equal to the patron's is taken to have come from the patron and goes with
    // them. With patron "Ada", a ticket named "Ada" loses its name and the name field is emptied,
    // while "Table 4" stays in both places.
    const keepsName = name !== patron?.FULL_NAME;
    this.setState(({ nameInput }) => ({ patronInput: "", nameInput: keepsName ? nameInput : "" }));
    actions.detachCustomer({ keepsName });
  };

  /**
   * The profile opens only after completePatron has delivered; if it rejects, `ask` shows the
   * error and nothing opens.
   */
  private readonly viewPatron = () =>
    this.ask(async () => {
      const patron = await this.props.actions.completePatron();
      this.profile.current?.open(patron);
    });

  /**
   * An empty name, or one of spaces only, is stored as null and so takes the name off the ticket.
   */
  private readonly saveName = () => {
    const { nameInput } = this.state;
    logBreadcrumb("SAVE_NAME", nameInput);
    if (!this.isOpenToChange()) return;
    this.props.actions.patchTicket({ NAME: nameInput.trim() || null });
    this.checkFire();
  };

  /**
   * The key gives each tab its own input. Without it React could reuse one for both, and an error
   * shown on one tab could turn up on the other.
   */
  override render() {
    return (
      <FullTabModal ref={this.modal} tabs={TABS} onTabChange={() => focusSoon(this.field, 0)}>
        {(tab) => (
          <View key={tab} style={styles.tab}>
            {tab === NAME_TAB ? this.renderName() : this.renderPatron()}
          </View>
        )}
      </FullTabModal>
    );
  }

  private renderName() {
    return (
      <View style={styles.row}>
        <ModalTextInput
          ref={this.field}
          {...field}
          label="Ticket name"
          placeholder="Enter a name for the ticket"
          autoCapitalize="words"
          value={this.state.nameInput}
          onChangeText={(nameInput) => this.setState({ nameInput })}
          onSubmitEditing={this.saveName}
        />
        <TaveButton onPress={this.saveName} containerStyle={styles.button}>
          Enter
        </TaveButton>
      </View>
    );
  }

  /**
   * With a patron attached, the field is disabled and describes them in its placeholder, and the
   * button removes them. Without one, the same button attaches, and it stays disabled until the
   * text looks like a phone number or reads as a contact. The list of matches shows as soon as
   * anything is typed.
   */
  private renderPatron() {
    const { patron } = this.props;
    const { patronInput, isAsking } = this.state;
    const isPhone = isPhoneLike(patronInput);
    return (
      <>
        <PatronCardModal ref={this.profile} />
        <CustomerModal
          ref={this.customer}
          fetchPhone={() => this.state.patronInput}
          closeModal={() => {
            // The sign-up form does the attaching itself, so only the input and this dialog are
            // left to clear up.
            this.setState({ patronInput: "" });
            this.close();
          }}
        />
        <View style={styles.row}>
          <ModalTextInput
            ref={this.field}
            {...field}
            label="Phone, email or name"
            autoCapitalize="none"
            disabled={patron !== null}
            placeholder={patron ? describe(patron) : "Enter phone, email or name to search"}
            type={isPhone ? "phone" : undefined}
            value={patron ? "" : patronInput}
            onChangeText={(text) => {
              this.field.current?.clearError();
              // isPhone describes the text before this keystroke. With "4155" in the field,
              // "4155-5" is stored as "41555" and a letter is dropped. Once it is deleted down to
              // "415", letters are accepted again.
              this.setState({ patronInput: isPhone ? text.replace(/\D/g, "") : text });
            }}
            onSubmitEditing={this.savePatron}
          />
          <TaveButton
            loading={isAsking && !patron}
            disabled={!patron && !isPhone && !readContact(patronInput)}
            onPress={patron ? this.unlinkPatron : this.savePatron}
            containerStyle={styles.button}
          >
            {patron ? "Remove" : "Enter"}
          </TaveButton>
        </View>
        {patron ? (
          <View style={[styles.row, styles.choices]}>
            <TaveroButton remove onPress={this.unlinkPatron} containerStyle={styles.choice}>
              Unlink Patron
            </TaveroButton>
            <TaveroButton loading={isAsking} onPress={this.viewPatron} containerStyle={styles.choice}>
              View Patron
            </TaveroButton>
          </View>
        ) : (
          patronInput !== "" && <PatronList search={patronInput} onPress={this.attachPatron} />
        )}
      </>
    );
  }
}

/** Without the country's digit. */
const describe = ({ FULL_NAME, PHONE }: Patron) =>
  `${FULL_NAME || "Unnamed Patron"} - ${showPhone(PHONE).replace(/^1 /, "")}`;

const styles = StyleSheet.create({
  tab: { flex: 1, paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL },
  row: { flexDirection: "row", alignItems: "flex-start", gap: SPACE.L },
  box: { height: 68, marginTop: 0 },
  button: { height: 68, minWidth: 160, paddingHorizontal: SPACE.XL },
  choices: { marginTop: SPACE.XL },
  choice: { flex: 1, borderRadius: RADIUS },
});

/**
 * Shared by the inputs of both tabs. It reads styles.box while the module loads, so it has to
 * stand below the styles; the class above may refer to it because it does so only when rendering.
 */
const field = { flex: true, hideHeader: true, autoCorrect: false, blurOnSubmit: false, textInputStyle: styles.box };

export default setupReduxConnection(pick)(PatronCheckoutModal);
