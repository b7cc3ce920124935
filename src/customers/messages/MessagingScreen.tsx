/*
 * Shows the threads at one side and, in the pane beside them, an open thread, the form for a new
 * one, or an invitation. Which of these it is comes from the store's messaging slice, and show is
 * the way this class changes it. Drafts and running sends belong to the component instead, both
 * kept by phone number, so that several threads can be written to and sent from independently.
 */
import { Component } from "react";
import { markAllRead } from "@/backoffice/supportTexts";
import { systemAlert } from "@/platform/alert";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import type { MessagingState } from "@/store/slices/messaging";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { WHITE } from "@/ui/colors";
import { NOT_REACHED, Submission } from "@/ui/dialogs/Submission";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { Center } from "@/ui/layout/Center";
import { Sides } from "@/ui/layout/Sides";
import { ActionBar } from "@/ui/lists/ActionBar";
import { EmptyPane } from "@/ui/lists/EmptyPane";
import { RADIUS } from "@/ui/sizes";
import { MessagingCard } from "./MessagingCard";
import { NewMessageCard } from "./NewMessageCard";
import { Outbox } from "./Outbox";
import { ThreadList } from "./ThreadList";

/**
 * selected becomes a string because the texts' phone numbers are compared strictly. null is kept
 * apart, as String(null) would give "null" and open a thread of that name.
 */
const pick = ({ shop, messaging }: RootState) => ({
  texts: shop.supportTexts,
  search: messaging.search,
  selected: messaging.selected === null ? null : String(messaging.selected),
  card: messaging.card,
});

/** What the pane shows while no thread is open. */
const MESSAGING_CARDS = { NEW: "NEW" };

/** What is typed for each phone number: a text must not follow the user into another customer's thread. */
type State = { drafts: Record<string, string> };

/** Text messages with customers: their threads, and the open one. */
class MessagingScreen extends Component<ReturnType<typeof pick> & WithActions, State> {
  override state: State = { drafts: {} };
  /** The numbers that a text is on its way to. */
  private readonly sending = new Set<string>();
  private readonly outbox = new Outbox();
  private readonly marking = new Submission(this);

  private show(messaging: Partial<MessagingState>) {
    this.props.actions.updateSlice({ messaging });
  }

  /**
   * Takes a function rather than a text, so that a change made after a wait works on the draft as
   * it is then. A number without a draft starts from "".
   */
  private type(phone: string, change: (draft: string) => string) {
    this.setState(({ drafts }) => ({ drafts: { ...drafts, [phone]: change(drafts[phone] ?? "") } }));
  }

  private async sendMessage(phone: string) {
    const text = this.state.drafts[phone];
    // An empty draft isn't sent, nor a second text to a number while the first is on its way.
    // Other numbers aren't held up.
    if (!text || this.sending.has(phone)) return;
    this.sending.add(phone);
    // sending is a plain Set, whose changes React doesn't notice, so the spinner needs an explicit
    // redraw here and again at the end.
    this.forceUpdate();
    try {
      await this.outbox.send(phone, text);
      // Takes away only what was sent: if "Hi" went out and the draft now reads "Hi there", "
      // there" remains. A draft that no longer begins with the sent text is left whole.
      this.type(phone, (draft) => (draft.startsWith(text) ? draft.slice(text.length) : draft)); // the next may be begun
    } catch {
      // The draft hasn't been touched at this point, so the same text can be sent again.
      systemAlert("Internal Error", "We got an internal error");
    }
    // Reached after success and failure alike; otherwise the number would stay blocked for further
    // texts.
    this.sending.delete(phone);
    this.forceUpdate();
  }

  private readonly handleMarkAllRead = () =>
    this.marking.run({ send: markAllRead, failed: ["Not Marked as Read", NOT_REACHED] });

  override render() {
    const { texts, search, selected } = this.props;
    return (
      <BackgroundScreen>
        <ActionBar textSearch sliceName="messaging" placeholder="Search for a name or number" />
        <Sides>
          <ThreadList texts={texts} search={search} selected={selected} />
          <Center flex background={WHITE} borderRadius={RADIUS}>
            {this.renderCard()}
          </Center>
        </Sides>
      </BackgroundScreen>
    );
  }

  private renderCard() {
    const { texts, selected: phone, card } = this.props;
    // An open thread wins over card, so setting selected from the new message form is enough to
    // replace the form.
    if (phone) {
      // The key gives each number a card of its own, so nothing like the scroll position carries
      // over to another thread.
      return (
        <MessagingCard
          key={phone}
          phone={phone}
          texts={texts}
          draft={this.state.drafts[phone] ?? ""}
          isSending={this.sending.has(phone)}
          onType={(draft) => this.type(phone, () => draft)}
          onSend={() => this.sendMessage(phone)}
          onBack={() => this.show({ selected: null })}
        />
      );
    }
    if (card === MESSAGING_CARDS.NEW) {
      return (
        <NewMessageCard onStart={(selected) => this.show({ selected })} onBack={() => this.show({ card: null })} />
      );
    }
    return (
      <EmptyPane
        title="Customer Support"
        text="Send and receive messages from your patrons."
        picture={require("../../../assets/images/customers/messages.png")}
      >
        <TaveButton onPress={() => this.show({ card: MESSAGING_CARDS.NEW })}>New Message</TaveButton>
        <TaveButton alt loading={this.marking.isBusy} onPress={this.handleMarkAllRead}>
          Mark All Read
        </TaveButton>
      </EmptyPane>
    );
  }
}

export default setupReduxConnection(pick)(MessagingScreen);
