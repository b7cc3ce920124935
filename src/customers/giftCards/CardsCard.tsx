/*
 * Shows one gift card with its owner, balance and transactions, and leads on to changing or
 * reloading the balance, to the owner, and to the ticket behind a transaction. The list's record
 * is only the start: the detail is fetched on mounting, when the list hands over a new record, and
 * when a ticket is closed. These fetches are numbered, so that a late answer can't replace newer
 * news, and a balance changed here counts as newer too. The way to that change leads through the
 * pin dialog, which opens the balance dialog once it accepts.
 */
import { Component, type ComponentRef, createRef } from "react";
import { type ScrollView, StyleSheet } from "react-native";
import { checkAdmin } from "@/backoffice/employees";
import { fetchGiftCard } from "@/backoffice/giftCards";
import { request } from "@/backoffice/request";
import { wayOut } from "@/orders/ticketView/wayOut";
import type { GiftCardDetail, GiftCardLog, GiftCardRecord } from "@/records/customers";
import { locationSetting } from "@/records/settings";
import type { TicketRecord } from "@/records/tickets";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TextLink } from "@/ui/buttons/TextLink";
import { PinModal } from "@/ui/dialogs/PinModal";
import { CardTitle } from "@/ui/layout/CardTitle";
import { CardTop } from "@/ui/layout/CardTop";
import { Center } from "@/ui/layout/Center";
import { NotLoaded } from "@/ui/lists/Loading";
import { SPACE } from "@/ui/sizes";
import { DottedRow } from "@/ui/text/DottedRow";
import { TaveText } from "@/ui/text/TaveText";
import { ignore } from "@/values/ignore";
import { toDollars } from "@/values/money";
import { getFormattedPhone } from "@/values/phone";
import { scrollToEnd, scrollToTop, TicketPage } from "../cardParts";
import { PageOpener } from "../PageOpener";
import { showCardDate } from "./cardLists";
import GiftCardBalanceModal from "./GiftCardBalanceModal";
import { GiftCardLogs } from "./GiftCardLogs";
import ReloadCardModal from "./ReloadCardModal";

/**
 * The setting is compared as text: anything but "1" hides the link to the balance.
 */
const pick = ({ shop }: RootState) => ({ canUpdate: locationSetting(shop.settings, "GIFT_CARD_POS_UPDATE") === "1" });

interface Props extends ReturnType<typeof pick>, WithActions {
  /** As the list has it. For another card, make another panel. */
  card: GiftCardRecord;
  /**
   * May be null while the scroll view isn't there yet, so each use allows for that.
   */
  scrollRef?: ScrollView | null;
}

interface State {
  /**
   * Null until the first answer. It stays while the card is fetched again, so the card doesn't
   * vanish meanwhile.
   */
  detail: GiftCardDetail | null;
  /**
   * Shown only while there is no `detail`; after a later failure the card stays on the screen as
   * it was.
   */
  hasFailed: boolean;
  /** Shown in the place of the card. */
  ticket: TicketRecord | null;
}

/** A gift card: its owner, its balance, and every change of that. */
class CardsCard extends Component<Props, State> {
  override state: State = { detail: null, hasFailed: false, ticket: null };
  private readonly pin = createRef<PinModal>();
  private readonly balance = createRef<ComponentRef<typeof GiftCardBalanceModal>>();
  private readonly reload = createRef<ComponentRef<typeof ReloadCardModal>>();
  private readonly pages = createRef<PageOpener>();
  /** Only the latest news of the card counts. */
  private questions = 0;

  override componentDidMount() {
    this.props.scrollRef?.scrollTo({ y: 0, animated: false });
    this.fetchCard();
  }

  /** The list is loaded anew whenever the screen comes back: the card may have been reloaded or used meanwhile. */
  override componentDidUpdate({ card }: Props) {
    // Compares the objects, not their `ID`s: a new record of the same card is reason enough to ask
    // again. A change of state leaves the prop the same, so the fetch doesn't set off another.
    if (card !== this.props.card) this.fetchCard();
  }

  /**
   * Also serves as the retry of the failure notice, which is why it clears `hasFailed` first. A
   * rejected request becomes null.
   */
  private readonly fetchCard = async () => {
    const question = ++this.questions;
    this.setState({ hasFailed: false });
    const detail = await fetchGiftCard(this.props.card).catch(() => null);
    // If a second fetch starts before the first is answered, `questions` is 2 and the first still
    // holds 1: its answer is dropped, and so is its failure.
    if (question !== this.questions) return;
    if (detail) this.show(detail);
    else this.setState({ hasFailed: true });
  };

  private show(detail: GiftCardDetail) {
    // Oldest first, sorted on a copy. Missing logs become an empty list.
    const LOGS = [...(detail.LOGS ?? [])].sort((a, b) => a.DATE_CREATED - b.DATE_CREATED);
    // The detail wins over the list's record, which fills in the keys that the detail lacks.
    // `LOGS` has to come last, or the unsorted ones would win.
    this.setState({ detail: { ...this.props.card, ...detail, LOGS } });
  }

  /**
   * The balance dialog hands over the changed card here, and it is shown at once. Reloading the
   * list can then bring a new `card`, and with it another fetch.
   */
  private readonly takeBalance = (detail: GiftCardDetail) => {
    // Outdates a fetch that is still under way: it may have been answered before the change, and
    // would bring the old balance back.
    this.questions++;
    this.show(detail);
    this.props.actions.loadGiftCards().catch(ignore); // the list then stays as it was
  };

  /**
   * Null accepts the pin; a text refuses it and is the reason given.
   */
  private readonly checkPin = async (pin: string) =>
    (await checkAdmin(pin, ["GIFT_CARDS_EDIT_FULL", "TEAM_FULL"]))
      ? null
      : "You do not have permission to add to a gift card!";

  /**
   * Reads the state when the pin is accepted, not when the link was pressed, so a detail that came
   * in between is used.
   */
  private readonly openBalance = () => this.balance.current?.open(this.state.detail ?? this.props.card);

  /**
   * A transaction without a ticket leads nowhere. Otherwise the card stays until the opener hands
   * over the ticket, and only then does the page scroll up.
   */
  private readonly openTicket = ({ TICKET_ID }: GiftCardLog) => {
    if (!TICKET_ID) return;
    this.pages.current?.open("Ticket", request<TicketRecord>(`tickets/${TICKET_ID}`), (ticket) => {
      this.setState({ ticket });
      scrollToTop(this.props.scrollRef);
    });
  };

  /**
   * The old detail is still in the state, so the card is back at once, scrolled to its end, where
   * the transactions are. The new answer replaces it when it comes.
   */
  private readonly closeTicket = () => {
    this.setState({ ticket: null });
    this.fetchCard(); // it may have been refunded
    scrollToEnd(this.props.scrollRef);
  };

  /**
   * The search and the selection are written before the screen changes, so that they are in the
   * store when it appears. The phone goes before the name, and with neither the search is empty.
   */
  private openOwner({ PHONE, FULL_NAME, PATRON_ID }: GiftCardRecord) {
    this.props.actions.updateSlice({ patrons: { search: PHONE || FULL_NAME || "", selected: PATRON_ID } });
    wayOut()({ screen: "Loyalty" });
  }

  /**
   * A ticket goes before the card, and the card before the loading or failure notice.
   */
  override render() {
    const { detail, hasFailed, ticket } = this.state;
    if (ticket) return <TicketPage ticket={ticket} onBack={this.closeTicket} />;
    if (detail) return this.renderCard(detail);
    return (
      <Center py={140}>
        <NotLoaded loading={{ hasFailed, load: this.fetchCard }} what="The card" />
      </Center>
    );
  }

  /**
   * The dialogs belong to this view: while a ticket or the notice takes its place, they aren't
   * mounted and their refs are null.
   */
  private renderCard(card: GiftCardDetail) {
    const { canUpdate, actions } = this.props;
    const { PAN_ID, FULL_NAME, PHONE, DATE_CREATED, DATE_SCHEDULED, BALANCE, LOGS } = card;
    // With both, the name stands above the phone; a missing one leaves no blank line. With
    // neither, the text is empty and no link is drawn.
    const owner = [FULL_NAME, PHONE && getFormattedPhone(PHONE)].filter(Boolean).join("\n");
    return (
      <>
        <PinModal ref={this.pin} check={this.checkPin} onAccepted={this.openBalance} />
        <GiftCardBalanceModal ref={this.balance} updateState={this.takeBalance} />
        <ReloadCardModal ref={this.reload} />
        <PageOpener ref={this.pages} />
        <CardTop onBack={() => actions.updateSlice({ cards: { selected: null } })}>
          {canUpdate && <TextLink onPress={() => this.pin.current?.open()}>Update Balance</TextLink>}
          {/* A reload finds its card by the number. */}
          {PAN_ID ? <TextLink onPress={() => this.reload.current?.open(card)}>Reload Balance</TextLink> : null}
        </CardTop>
        <CardTitle title={PAN_ID || FULL_NAME || "Gift Card"} />
        {owner ? <TextLink onPress={() => this.openOwner(card)}>{owner}</TextLink> : null}
        <TaveText style={styles.caption}>Card details:</TaveText>
        <DottedRow label="Created" value={showCardDate(DATE_CREATED)} />
        {DATE_SCHEDULED ? <DottedRow label="Date Scheduled" value={showCardDate(DATE_SCHEDULED)} /> : null}
        <DottedRow label="Current Balance" value={toDollars(BALANCE, true)} />
        <TaveText style={styles.caption}>Transactions</TaveText>
        <GiftCardLogs logs={LOGS} onOpen={this.openTicket} />
      </>
    );
  }
}

const styles = StyleSheet.create({
  caption: { marginTop: SPACE.XXL, marginBottom: SPACE.M },
});

export default setupReduxConnection(pick)(CardsCard);
