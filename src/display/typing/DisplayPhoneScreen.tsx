/*
 * Takes a phone number on a keypad and uses it in one of three ways, by the mode of its route:
 * "Receipt" sends the receipt there, "Attach" claims the points of a ticket, and any other mode
 * signs the customer in. The last two first look the number up, and one without an account goes on
 * to the "New" screen. The same keys also take the code that ends the display's mode, which works
 * through the cancel button.
 */
import { StyleSheet, View } from "react-native";
import { DISPLAY_UNPAIR_CODE } from "@/backoffice/constants";
import { lookUpPatron } from "@/backoffice/patrons";
import { refusalCode } from "@/backoffice/transport";
import { Keypad } from "@/checkout/Keypad";
import { COLORS, PALE_ACCENT } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { ignore } from "@/values/ignore";
import { getFormattedPhone, isValidPhone } from "@/values/phone";
import { displayNavigate, getRestingScreen } from "../displayNavigate";
import { MARGIN, Page, texts } from "../parts";
import { type RouteProps, withSale } from "../sale";
import { InputScreen } from "./InputScreen";

/** Takes a phone number: to sign in, for a receipt, or for the points of a sale. Staff end the display's mode here. */
class DisplayPhoneScreen extends InputScreen<"Phone"> {
  /** The number that has turned out to have an account. */
  private known?: string;

  constructor(props: RouteProps<"Phone">) {
    super(props);
    // The leading digit that formatPhone adds is taken off again: "12025550123" is shown as
    // "2025550123". Without a number on the ticket the entry starts empty.
    if (props.route.params.mode === "Receipt") this.state.text = this.finished?.PHONE?.slice(1) ?? "";
  }

  protected override send(digits: string) {
    const PHONE = formatPhone(digits);
    return this.props.route.params.mode === "Receipt" ? this.sendReceipt({ PHONE }) : this.checkPatron(PHONE);
  }

  /**
   * Looks the number up, then claims or signs in. A number found once is kept in known, so a retry
   * after a failed claim goes straight to the second step, while a changed number is looked up
   * anew.
   */
  private async checkPatron(PHONE: string) {
    const { params } = this.props.route;
    try {
      if (this.known !== PHONE && !(await lookUpPatron({ PHONE }))) return this.signUp(PHONE);
      // Set before the next call, because the catch reads it to tell which of the two steps
      // failed.
      this.known = PHONE;
      await (params.mode === "Attach" ? this.claim(params.ticketId, PHONE) : this.signIn(PHONE));
    } catch (failure) {
      // The back office can also refuse the number with this code instead of finding nothing. Both
      // lead to a new account.
      if (refusalCode(failure) === "ACCOUNT_INVALID") return this.signUp(PHONE);
      const what = this.known === PHONE ? "claim this order" : "look up your number";
      this.fail(`We couldn't ${what}. Please try again.`, failure);
    }
  }

  private signUp(phone: string) {
    const { params } = this.props.route;
    // The lookup takes time, and a customer whose screen has been replaced meanwhile must not be
    // pulled to "New". Attaching keeps its ticketId through the spread, while a sign-in gets the
    // resting screen of this moment as its mode.
    if (this.isShown)
      displayNavigate("New", params.mode === "Attach" ? { ...params, phone } : { mode: getRestingScreen(), phone });
  }

  protected override getWayBack() {
    const { mode } = this.props.route.params;
    // From the cart the way back depends on whether there are still items. The other modes follow
    // a payment and lead to the screen they were opened from.
    return mode === "Cart" ? getRestingScreen() : this.whileFinished(mode === "Attach" ? "Complete" : "Receipt");
  }

  protected override cancel() {
    // The code counts only when it is the whole entry. With anything else typed, this is an
    // ordinary cancel.
    if (this.state.text !== DISPLAY_UNPAIR_CODE) return super.cancel();
    this.props.actions.leaveDisplay().catch(ignore); // it could not be saved: the user has been told
  }

  override render() {
    const digits = this.state.text;
    // The code never counts as ready, even if it would pass for a valid phone number, so it isn't
    // offered for sending as one.
    const isReady = digits !== DISPLAY_UNPAIR_CODE && isValidPhone(digits);
    return (
      <Page style={styles.page}>
        <View style={styles.about}>
          <Icon name="gift" size={52} color={COLORS.ACCENT} style={styles.gift} />
          <TaveText role="heading" style={[texts.title, styles.left]}>
            Sign in for rewards
          </TaveText>
          <TaveText style={[texts.note, styles.consent]}>
            By entering your phone number and clicking next, you are giving us permission to send you text message order
            updates.
          </TaveText>
        </View>
        <View style={styles.pad}>
          {this.renderEntry("Enter phone number", digits.length > 4 ? getFormattedPhone(digits) : digits, isReady)}
          <Keypad takesZero hasBackspace value={digits} onChange={(typed) => this.edit(() => typed)} />
        </View>
      </Page>
    );
  }
}

/**
 * Puts the country's 1 in front unless it was typed: "2025550123" becomes "12025550123", and the
 * latter stays as it is. The lookup, the claim and the receipt all get this form, and known is
 * compared in it.
 */
const formatPhone = (digits: string) => (digits.length === 11 && digits.startsWith("1") ? digits : `1${digits}`);

const GIFT = 112;
const PAD = 520;

/**
 * Text and keys stand side by side from 320 + 48 + 520 = 888 points of room, which with the page's
 * margins of 48 makes a window 984 wide, before any safe area. Below that the keys wrap under the
 * text.
 */
const styles = StyleSheet.create({
  // On an upright tablet the keys stand below, as wide as what is said of them.
  page: {
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    alignContent: "center",
    justifyContent: "center",
    gap: MARGIN,
  },
  about: { flexGrow: 1, flexBasis: 320, maxWidth: PAD, gap: SPACE.L },
  gift: { width: GIFT, height: GIFT, marginBottom: SPACE.S, borderRadius: GIFT / 2, backgroundColor: PALE_ACCENT },
  left: { textAlign: "left" },
  consent: { maxWidth: 480, fontSize: 22, lineHeight: 32, textAlign: "left" },
  pad: { width: PAD, maxWidth: "100%" },
});

export default withSale(DisplayPhoneScreen);
