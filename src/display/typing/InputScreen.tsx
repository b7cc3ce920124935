import { Component } from "react";
import { StyleSheet, View } from "react-native";
import { type ClaimReply, claimTicket } from "@/backoffice/claims";
import { logConsole } from "@/backoffice/log";
import { sendReceiptTo } from "@/backoffice/orders";
import { explainReceiptFailure } from "@/orders/ticketView/receiptFailure";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { type DisplayRoute, displayNavigate, getRestingScreen, isOver } from "../displayNavigate";
import { CornerLink, Page, texts } from "../parts";
import { finishedTicketOf, NOT_SENT, type RouteProps, SUCCESS_MS } from "../sale";
import { EntryLine, type Phase } from "./EntryLine";
import { Keyboard } from "./Keyboard";

interface State {
  text: string;
  phase: Phase;
  failure: string | null;
}

/**
 * The base of the screens on which the customer types something and sends it. The register goes on meanwhile: once it
 * has moved the display, nothing that was begun here moves it again.
 */
export abstract class InputScreen<Screen extends DisplayRoute> extends Component<RouteProps<Screen>, State> {
  override state: State = { text: "", phase: "typing", failure: null };
  /** The sale that was finished when the screen opened: the cashier may begin the next one at any time. */
  protected readonly finished = finishedTicketOf(this.props.display);
  protected isShown = true;
  /** Not in the state, which changes too late for the second of two quick taps. */
  private isBusy = false;
  private move?: ReturnType<typeof setTimeout>;
  private claimed?: { phone: string; reply: ClaimReply };

  /** What "Next" does. It ends in `succeed`, in `fail`, or on another screen. */
  protected abstract send(text: string): Promise<void>;
  /** Where a customer goes who gives it up. */
  protected abstract getWayBack(): DisplayRoute;

  protected cancel() {
    displayNavigate(this.getWayBack());
  }

  override componentWillUnmount() {
    this.isShown = false;
    clearTimeout(this.move);
  }

  protected readonly edit = (edit: (text: string) => string) => {
    if (!this.isBusy) this.setState(({ text }) => ({ text: edit(text), failure: null }));
  };

  private readonly next = () => {
    if (this.isBusy) return;
    this.isBusy = true;
    this.setState({ phase: "sending", failure: null });
    this.send(this.state.text);
  };

  /** Gives the keys back, with what was typed. */
  protected fail(message: string | null, cause?: unknown): void {
    if (cause) logConsole("The display's request failed", cause);
    this.isBusy = false;
    this.setState({ phase: "typing", failure: message });
  }

  /** Shows the check mark for a moment. Where it goes then is chosen then. */
  private succeed(choose: () => DisplayRoute): void {
    if (!this.isShown) return;
    this.setState({ phase: "done" });
    this.move = setTimeout(() => displayNavigate(choose()), SUCCESS_MS);
  }

  /** The register has gone on from the sale that was finished. */
  private get isOutdated() {
    return finishedTicketOf(this.props.display)?.UNIQUE_ID !== this.finished?.UNIQUE_ID;
  }

  /** That screen while the register still holds the finished sale, else whatever it has gone on to. */
  protected whileFinished(screen: DisplayRoute): DisplayRoute {
    return this.isOutdated ? getRestingScreen() : screen;
  }

  // ------------------------------------------------------------------------------------------------- what can be sent

  /** Has the register attach the customer with this phone. */
  protected async signIn(phone: string): Promise<void> {
    if (!this.isShown) return; // it may be serving somebody else by now
    if (isOver(this.props.checkout)) {
      this.props.actions.confirmDisplay("ping", "pong"); // it may have gone on, and the word of that got lost
      return this.fail(STILL_BUSY);
    }
    if (await this.props.actions.confirmSignIn(phone)) this.succeed(getRestingScreen);
    else this.fail(NOT_SENT);
  }

  /** Gives them the points of a ticket, and tells the register. Of the two, only what has failed is repeated. */
  protected async claim(ticketId: number, phone: string): Promise<void> {
    if (this.claimed?.phone !== phone) this.claimed = { phone, reply: await claimTicket(ticketId, phone) };
    const { ACCOUNT, POINTS, POINTS_EARNED } = this.claimed.reply;
    const claim = { ACCOUNT_ID: ACCOUNT.ID, ACCOUNT_NAME: ACCOUNT.FULL_NAME, POINTS, POINTS_EARNED };
    if (!(await this.props.actions.confirmClaim(ticketId, claim))) return this.fail(NOT_SENT);
    if (this.isShown) displayNavigate("Complete", { checkmark: true });
  }

  protected async sendReceipt(to: { PHONE: string } | { EMAIL: string }): Promise<void> {
    if (!this.finished) return this.fail("This order has no receipt to send.");
    try {
      await sendReceiptTo(this.finished, to);
      this.succeed(() => this.whileFinished("Complete"));
    } catch (failure) {
      this.fail(explainReceiptFailure(failure, to), failure);
    }
  }

  // ---------------------------------------------------------------------------------------------------------- drawing

  protected renderEntry(placeholder: string, text = this.state.text, isReady?: boolean) {
    const { phase, failure } = this.state;
    return (
      <EntryLine
        {...{ text, placeholder, phase, isReady, failure }}
        onNext={this.next}
        onCancel={() => this.cancel()}
      />
    );
  }

  /** A whole screen for a text of letters. */
  protected renderKeyboard(title: string, explanation: string, placeholder: string) {
    return (
      <Page style={styles.page}>
        {/* "Cancel" stands in the line only while that is empty, and an address may have been filled in. */}
        {this.state.text !== "" && <CornerLink onPress={() => this.cancel()}>Back</CornerLink>}
        <View style={styles.head}>
          <TaveText role="heading" numberOfLines={1} style={texts.title}>
            {title}
          </TaveText>
          <TaveText style={texts.note}>{explanation}</TaveText>
        </View>
        {this.renderEntry(placeholder)}
        <Keyboard onEdit={this.edit} />
      </Page>
    );
  }
}

/** Until the cashier begins the next order, the register takes no customer. */
const STILL_BUSY = "The last order isn't over. Please try again soon.";

const styles = StyleSheet.create({
  page: { paddingTop: SPACE.XL },
  head: { flexGrow: 1, justifyContent: "center", gap: SPACE.S, paddingBottom: SPACE.L },
});
