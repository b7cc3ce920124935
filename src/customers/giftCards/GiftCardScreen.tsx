/*
 * Shows the gift cards in a sidebar beside the details of the chosen one. Whenever the screen
 * gains focus, the cards are loaded into the store's `cards` slice, which also holds the filter
 * and the search text that the action bar and the scanner write. `CardList` reads that slice,
 * filters and sorts first, then searches, and `FoundCards` splits the result into active and empty
 * cards. The class itself tracks only how the loading went.
 */
import type { DrawerScreenProps } from "@react-navigation/drawer";
import { Component, type ComponentRef, createRef, memo, useMemo } from "react";
import { useSelector } from "react-redux";
import type { GiftCardRecord } from "@/records/customers";
import type { DrawerRoutes } from "@/records/routes";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { COLORS } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { NOT_REACHED } from "@/ui/dialogs/Submission";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { Sides } from "@/ui/layout/Sides";
import { ActionBar } from "@/ui/lists/ActionBar";
import { EmptyPane } from "@/ui/lists/EmptyPane";
import type { Load } from "@/ui/lists/Loading";
import { PageContent } from "@/ui/lists/PageContent";
import { Sidebar } from "@/ui/lists/Sidebar";
import { renderCountedHeader, SideRow } from "@/ui/lists/SideRow";
import { useFuzzySearch } from "@/ui/lists/useFuzzySearch";
import { useReconnect } from "@/ui/lists/useReconnect";
import { toDollars } from "@/values/money";
import { getFormattedPhone } from "@/values/phone";
import CardFilter from "./CardFilter";
import CardsCard from "./CardsCard";
import { filterCards, sortCards, splitCards } from "./cardLists";
import { ScanModal } from "./ScanModal";

/**
 * Read only when a load fails, to decide whether an alert is needed.
 */
const pick = ({ cards }: RootState) => ({ hasCards: cards.data.length > 0 });

type Props = Pick<DrawerScreenProps<DrawerRoutes, "GiftCards">, "navigation"> & ReturnType<typeof pick> & WithActions;

const ABOUT = "View all digital and physical gift cards.";

/** Every gift card of the account, to be searched, scanned and filtered here; and the chosen one. */
class GiftCardScreen extends Component<Props, { load: Load }> {
  override state = { load: "loading" as Load };
  private readonly filter = createRef<ComponentRef<typeof CardFilter>>();
  private readonly scanner = createRef<ScanModal>();
  /**
   * Does nothing until mounting replaces it with the function that removes the focus listener.
   */
  private stopListening = () => {};

  override componentDidMount() {
    this.stopListening = this.props.navigation.addListener("focus", this.load);
  }

  override componentWillUnmount() {
    this.stopListening();
  }

  private readonly load = async () => {
    const { actions, navigation } = this.props;
    // Only a failed state goes back to "loading". After a success it stays "done" while the cards
    // are fetched again, so a return to the screen refreshes them quietly.
    if (this.state.load === "failed") this.setState({ load: "loading" });
    try {
      await actions.loadGiftCards();
      this.setState({ load: "done" });
    } catch {
      // With cards at hand, `CardList` reports "done" to the sidebar whatever happened, so the
      // alert is the one sign of the failure. It is held back when the user has gone to another
      // screen.
      this.setState({ load: "failed" });
      // The cards of an earlier visit stay, with balances that may be old.
      if (this.props.hasCards && navigation.isFocused()) showAlert("Gift Cards Not Loaded", NOT_REACHED);
    }
  };

  private readonly scan = async () => {
    const search = await this.scanner.current?.open();
    // A scan that brings no code leaves the present search as it is. A code takes the same path as
    // typed text.
    if (search) this.props.actions.updateSlice({ cards: { search } });
  };

  override render() {
    return (
      <BackgroundScreen>
        <CardFilter ref={this.filter} />
        <ScanModal ref={this.scanner} />
        <ActionBar
          textSearch
          sliceName="cards"
          placeholder={ABOUT}
          renderRightAccessory={() => (
            <>
              <SquareButton white icon="filter" label="Filter" onPress={() => this.filter.current?.open()} />
              <SquareButton white icon="barcode" label="Scan Card" onPress={this.scan} />
            </>
          )}
        />
        <Sides>
          <CardList load={this.state.load} onRetry={this.load} />
          <PageContent<GiftCardRecord>
            sliceName="cards"
            scrollEnabled
            renderElement={(card, view) => <CardsCard card={card} scrollRef={view} />}
            renderEmpty={renderIntroduction}
          />
        </Sides>
      </BackgroundScreen>
    );
  }
}

const renderIntroduction = () => (
  <EmptyPane title="Gift cards" text={ABOUT} picture={require("../../../assets/images/customers/giftCards.png")} />
);

/**
 * Unlike the search for attaching a card, this one also finds owners by name and phone, and its
 * lower threshold demands a closer match.
 */
const SEARCH = { keys: ["FULL_NAME", "PAN_ID", "PHONE"], threshold: 0.1 };

interface ListProps {
  load: Load;
  onRetry: () => void;
}

function CardList({ load, onRetry }: ListProps) {
  const { data, filter, search } = useSelector((state: RootState) => state.cards);
  // Counts the unfiltered cards, so a filter that hides them all isn't mistaken for a list that
  // was never loaded.
  const hasCards = data.length > 0;
  useReconnect(() => hasCards && load === "failed" && onRetry()); // without any, the list itself tries again
  // Independent of the search text, so typing neither sorts again nor makes a new array for the
  // search to work on.
  const cards = useMemo(() => sortCards(filterCards(data, filter)), [data, filter]);
  // A number is typed as it is printed, in groups.
  const text = /^[\d\s()-]+$/.test(search) ? search.replace(/\D/g, "") : search;
  // "(415) 555-0123" is searched as "4155550123", while text with a letter in it goes in
  // unchanged. The result and the search it answers are then passed on together, instead of the
  // text that is being typed.
  const answer = useFuzzySearch(cards, text, SEARCH);
  return (
    <FoundCards
      found={answer?.items ?? cards}
      search={answer?.search}
      load={hasCards ? "done" : load}
      onRetry={onRetry}
    />
  );
}

/** Drawn anew for an answer, not for every key. */
const FoundCards = memo(function FoundCards(props: ListProps & { found: GiftCardRecord[]; search?: string }) {
  // `memo` compares the props by identity. That works because `onRetry` is a class field, the same
  // function at each render, and `found` changes only with a new result.
  const { found, search, load, onRetry } = props;
  // The sections keep their identity as long as `found` does, even when only `load` changes.
  const sections = useMemo(() => {
    const { active, empty } = splitCards(found);
    return [
      { title: "Active Cards", data: active },
      { title: "Empty Cards", data: empty },
    ];
  }, [found]);
  // A row whose number equals the whole search stands out in the accent colour unless it is
  // selected; the check for `PAN_ID` keeps cards without a number out of that comparison. Such
  // cards show the phone number as their detail, or "-" if there is none either.
  return (
    <Sidebar<GiftCardRecord>
      sliceName="cards"
      data={sections}
      question={search}
      section
      ignoreReset
      isValidating={load === "loading"}
      onRetry={load === "failed" ? onRetry : undefined}
      renderHeader={renderCountedHeader}
      renderItem={({ FULL_NAME, PAN_ID, LAST_EIGHT, PHONE, BALANCE }, color, _, isSelected) => (
        <SideRow
          color={!isSelected && PAN_ID && PAN_ID === search ? COLORS.ACCENT : color}
          title={FULL_NAME || (PAN_ID && LAST_EIGHT) || ""}
          detail={PAN_ID || (PHONE ? getFormattedPhone(PHONE) : "-")}
          amount={toDollars(BALANCE, true)}
        />
      )}
    />
  );
});

export default setupReduxConnection(pick)(GiftCardScreen);
