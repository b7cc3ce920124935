/*
 * Lets staff pick a physical gift card and attach it to the patron given to `open`. Each opening
 * fetches the cards anew, and the search text narrows them, whether it was typed or came from the
 * scanner sheet. Choosing a card runs `attach`, which may ask first and then sends the change
 * through a `Submission`. The attached card goes to the parent through `onAdded`, and the sheet
 * closes.
 */
import { Component, createRef, useEffect, useRef } from "react";
import { FlatList, StyleSheet, View } from "react-native";
import { fetchGiftCards, giveGiftCard } from "@/backoffice/giftCards";
import { Nothing } from "@/orders/ticketView/Section";
import type { GiftCardRecord, Patron } from "@/records/customers";
import BarcodeScreen from "@/register/scanner/BarcodeScreen";
import { replace } from "@/store/changeList";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TextLink } from "@/ui/buttons/TextLink";
import { COLORS } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { Sheet } from "@/ui/dialogs/Sheet";
import { NOT_REACHED, Submission } from "@/ui/dialogs/Submission";
import { ModalTextInput } from "@/ui/fields/ModalTextInput";
import { type Load, NotLoaded } from "@/ui/lists/Loading";
import { useFuzzySearch } from "@/ui/lists/useFuzzySearch";
import { SPACE } from "@/ui/sizes";
import { showCardNumber, sortCards } from "./cardLists";
import { GiftCard } from "./GiftCard";

interface Props extends WithActions {
  /**
   * Gets the record that the back office returned, not the one that was tapped.
   */
  onAdded: (card: GiftCardRecord) => void;
}

interface State {
  /** The physical ones, in the order shown. */
  cards: GiftCardRecord[];
  /**
   * Tells an empty list that was loaded from one that is still loading or has failed: "No Cards"
   * can show only once this is "done".
   */
  load: Load;
  /**
   * Shared by the text field and the scanner, so a scanned code can be corrected by hand.
   */
  search: string;
}

const TITLE = "Attach Gift Card to Patron";
/**
 * Cards are matched by their whole number or its last eight digits, not by the owner's name,
 * although the rows show that name.
 */
const SEARCH = { keys: ["PAN_ID", "LAST_EIGHT"], threshold: 0.3 };

/** Gives a physical gift card to a patron. */
class GiftCardModal extends Component<Props, State> {
  override state: State = { cards: [], load: "loading", search: "" };
  private readonly sheet = createRef<Sheet>();
  private readonly scanner = createRef<Sheet>();
  private readonly confirm = createRef<ConfirmModal>();
  /**
   * While it is busy, `renderCards` puts the waiting view in place of the list, so no second card
   * can be chosen before the first is settled.
   */
  private readonly attaching = new Submission(this);
  /**
   * Set by `open` before the sheet shows anything, which is why `attach` can rely on it.
   */
  private patron: Patron | null = null;

  open = (patron: Patron) => {
    this.patron = patron;
    // A submission left from an earlier opening is given up before this patron's starts.
    this.attaching.abandon();
    this.sheet.current?.open();
    this.loadCards();
  };

  close = () => this.sheet.current?.close();

  /** At each opening: whose a card is decides whether anybody is asked. */
  private readonly loadCards = async () => {
    // Emptied first, so that no card can be tapped while its owner is known only from an earlier
    // visit.
    this.setState({ cards: [], load: "loading" });
    try {
      const cards = await fetchGiftCards();
      // Cards without a `PAN_ID` are dropped here; the list relies on the number for its label and
      // its search.
      this.setState({ cards: sortCards(cards.filter(({ PAN_ID }) => PAN_ID)), load: "done" });
    } catch {
      // The waiting view then offers `loadCards` again.
      this.setState({ load: "failed" });
    }
  };

  private readonly scan = () => {
    this.props.actions.sendDisplay("camera");
    this.scanner.current?.open();
  };

  /**
   * Three cases, in this order: a card this patron already has only brings up a message; a card of
   * somebody else needs a "yes"; a card without an owner is sent at once. The first check must
   * come before the second, or the patron's own card would be announced as another's.
   */
  private readonly attach = async (card: GiftCardRecord) => {
    // Read before any waiting, so the request goes to the patron for whom the card was tapped.
    const { ACCOUNT_ID } = this.patron!;
    if (card.ACCOUNT_ID === ACCOUNT_ID) {
      return showAlert("Already Attached", "This gift card is already attached to this patron.");
    }
    if (card.ACCOUNT_ID && !(await this.confirm.current?.open())) return;
    this.attaching.run({
      send: async () => {
        // If this rejects, neither the parent nor the list hears of a new owner, and the failure
        // message shows instead.
        const attached = await giveGiftCard(card, ACCOUNT_ID);
        this.props.onAdded(attached);
        this.setState(({ cards }) => ({ cards: replace(cards, attached) }));
      },
      done: this.close,
      failed: ["Gift Card Not Attached", NOT_REACHED],
    });
  };

  override render() {
    return (
      <Sheet ref={this.sheet} anchor="center" width={600} animated={false} label={TITLE} style={styles.sheet}>
        {() => this.renderCards()}
      </Sheet>
    );
  }

  private renderCards() {
    const { cards, load, search } = this.state;
    return (
      <>
        <ConfirmModal
          ref={this.confirm}
          title="Add Gift Card to Patron"
          message="This gift card is already attached to another patron. Are you sure you would like to attach it to this patron?"
        />
        {/* As a screen it would lie under the dialogs that led here. */}
        <Sheet ref={this.scanner} label="Scan Card">
          <BarcodeScreen
            route={{ params: { onScan: (code) => this.setState({ search: code }) } }}
            navigation={{ goBack: () => this.scanner.current?.close() }}
          />
        </Sheet>
        <ModalTextInput
          label={TITLE}
          placeholder="Search by last 8 digits"
          autoCorrect={false}
          containerStyle={styles.field}
          actionButton={
            <TextLink inRow onPress={this.scan}>
              Scan Card
            </TextLink>
          }
          value={search}
          onChangeText={(text) => this.setState({ search: text })}
        />
        {load === "done" && !this.attaching.isBusy ? (
          <CardChoice cards={cards} search={search} onChoose={this.attach} />
        ) : (
          <View style={[styles.list, styles.waiting]}>
            <NotLoaded loading={{ hasFailed: load === "failed", load: this.loadCards }} what="The cards" />
          </View>
        )}
      </>
    );
  }
}

/**
 * The list is drawn only after loading, so it has no need of `load`.
 */
interface ChoiceProps extends Omit<State, "load"> {
  onChoose: (card: GiftCardRecord) => void;
}

function CardChoice({ cards, search, onChoose }: ChoiceProps) {
  // Spaces and hyphens are taken out, so "1234-5678" is searched as "12345678". When the search
  // gives no answer, all the cards are shown.
  const found = useFuzzySearch(cards, search.replace(/[\s-]/g, ""), SEARCH)?.items ?? cards;
  const list = useRef<FlatList<GiftCardRecord>>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the best of other cards stands at the top
  useEffect(() => list.current?.scrollToOffset({ offset: 0, animated: false }), [found]);
  return (
    <FlatList
      ref={list}
      data={found}
      keyExtractor={({ ID }) => String(ID)}
      renderItem={({ item }) => (
        <GiftCard
          label={showCardNumber(item.PAN_ID ?? "")}
          ownerName={item.FULL_NAME}
          balance={item.BALANCE}
          onPress={() => onChoose(item)}
        />
      )}
      ItemSeparatorComponent={Line}
      ListEmptyComponent={<Nothing>No Cards</Nothing>}
      keyboardShouldPersistTaps="always"
      windowSize={3}
      style={styles.list}
    />
  );
}

const Line = () => <View style={styles.line} />;

/**
 * List and waiting view share the height of 300, so the sheet keeps its size when one replaces the
 * other.
 */
const styles = StyleSheet.create({
  sheet: { padding: SPACE.XXL },
  field: { marginTop: 0 },
  list: { height: 300, marginTop: SPACE.L },
  waiting: { justifyContent: "center" },
  line: { height: 1, backgroundColor: COLORS.BORDER },
});

export default setupReduxConnection(() => ({}))(GiftCardModal);
