/*
 * Creates the account under the typed name, then either claims the order or signs the customer in,
 * depending on the mode that the phone screen passed along. The two steps can fail separately, so
 * the screen remembers when the first is done.
 */
import { saveOrderPatron } from "@/backoffice/orderCustomers";
import { systemAlert } from "@/platform/alert";
import { getRestingScreen } from "../displayNavigate";
import { withSale } from "../sale";
import { InputScreen } from "./InputScreen";

/** Makes an account for a phone number that has none, and goes on with what the number was typed for. */
class DisplayNewPatronScreen extends InputScreen<"New"> {
  /**
   * When only the claim failed, the next try skips the creation and doesn't make the account a
   * second time.
   */
  private isCreated = false;

  protected override async send(name: string) {
    const { params } = this.props.route;
    // False means that createCustomer has already reported the failure, so nothing is left to say
    // here.
    if (!this.isCreated && !(await this.createCustomer(name, params.phone))) return;
    if (params.mode !== "Attach") return this.signIn(params.phone);
    await this.claim(params.ticketId, params.phone).catch((failure) =>
      this.fail("Your account is ready, but we couldn't claim this order. Please try again.", failure),
    );
  }

  private async createCustomer(name: string, PHONE: string): Promise<boolean> {
    try {
      await saveOrderPatron(name, PHONE);
      this.isCreated = true;
    } catch (failure) {
      this.fail(null, failure);
      const text = "Error attaching new patron. Please try again with a valid phone number or contact support";
      // The answer may come after the display has moved on, and a dialog would then stand over
      // another screen.
      if (this.isShown) systemAlert("Create Patron Error", text);
    }
    return this.isCreated;
  }

  protected override getWayBack() {
    // A claim belongs to a finished sale and goes back to its closing screen. A sign-in goes back
    // to the cart or the home screen, by the items there are now.
    return this.props.route.params.mode === "Attach" ? this.whileFinished("Complete") : getRestingScreen();
  }

  override render() {
    return this.renderKeyboard(
      `Welcome to ${this.props.display.initial?.location?.NAME ?? ""}`,
      "We couldn't find your phone, enter your name to create a loyalty account.",
      "Enter your full name",
    );
  }
}

export default withSale(DisplayNewPatronScreen);
