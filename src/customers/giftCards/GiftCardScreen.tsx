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
import { Row } from "@/ui/layout/Row";
import { ActionBar } from "@/ui/lists/ActionBar";
import { EmptyPane } from "@/ui/lists/EmptyPane";
import { PageContent } from "@/ui/lists/PageContent";
import { Sidebar } from "@/ui/lists/Sidebar";
import { renderCountedHeader, SideRow } from "@/ui/lists/SideRow";
import { useFuzzySearch } from "@/ui/lists/useFuzzySearch";
import { toDollars } from "@/values/money";
import { getFormattedPhone } from "@/values/phone";
import CardFilter from "./CardFilter";
import CardsCard from "./CardsCard";
import { filterCards, hasBalance, sortCards } from "./cardLists";
import { ScanModal } from "./ScanModal";

type Props = Pick<DrawerScreenProps<DrawerRoutes, "GiftCards">, "navigation"> & WithActions;

const ABOUT = "View all digital and physical gift cards.";

/** Every gift card of the account, to be searched, scanned and filtered here; and the chosen one. */
class GiftCardScreen extends Component<Props, { isLoading: boolean }> {
  override state = { isLoading: true };
  private readonly filter = createRef<ComponentRef<typeof CardFilter>>();
  private readonly scanner = createRef<ScanModal>();
  private stopListening = () => {};

  override componentDidMount() {
    this.stopListening = this.props.navigation.addListener("focus", this.load);
  }

  override componentWillUnmount() {
    this.stopListening();
  }

  private readonly load = async () => {
    const { actions, navigation } = this.props;
    await actions
      .loadGiftCards()
      .catch(() => navigation.isFocused() && showAlert("Gift Cards Not Loaded", NOT_REACHED));
    this.setState({ isLoading: false });
  };

  private readonly scan = async () => {
    const search = await this.scanner.current?.open();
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
          keyboardType="number-pad"
          renderRightAccessory={() => (
            <>
              <SquareButton white icon="filter" label="Filter" onPress={() => this.filter.current?.open()} />
              <SquareButton white icon="barcode" label="Scan Card" onPress={this.scan} />
            </>
          )}
        />
        <Row flex>
          <CardList isLoading={this.state.isLoading} />
          <PageContent<GiftCardRecord>
            sliceName="cards"
            scrollEnabled
            renderElement={(card, view) => <CardsCard card={card} scrollRef={view} />}
            renderEmpty={renderIntroduction}
          />
        </Row>
      </BackgroundScreen>
    );
  }
}

const renderIntroduction = () => (
  <EmptyPane title="Gift cards" text={ABOUT} picture={require("../../../assets/images/customers/giftCards.png")} />
);

const SEARCH = { keys: ["FULL_NAME", "PAN_ID", "PHONE"], threshold: 0.1, ignoreLocation: true };

function CardList({ isLoading }: { isLoading: boolean }) {
  const { data, filter, search } = useSelector((state: RootState) => state.cards);
  const cards = useMemo(() => sortCards(filterCards(data, filter)), [data, filter]);
  // A number is typed as it is printed, in groups.
  const text = /^[\d\s()-]+$/.test(search) ? search.replace(/\D/g, "") : search;
  const answer = useFuzzySearch(cards, text, SEARCH);
  const isWaiting = isLoading && data.length === 0;
  return <FoundCards found={answer?.items ?? cards} search={answer?.search} isWaiting={isWaiting} />;
}

/** Drawn anew for an answer, not for every key. */
const FoundCards = memo(function FoundCards(props: { found: GiftCardRecord[]; search?: string; isWaiting: boolean }) {
  const { found, search, isWaiting } = props;
  const sections = useMemo(
    () => [
      { title: "Active Cards", data: found.filter(hasBalance) },
      { title: "Empty Cards", data: found.filter((card) => !hasBalance(card)) },
    ],
    [found],
  );
  return (
    <Sidebar<GiftCardRecord>
      sliceName="cards"
      data={sections}
      section
      ignoreReset
      isValidating={isWaiting}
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

export default setupReduxConnection(() => ({}))(GiftCardScreen);
