import { lruMemoize } from "@reduxjs/toolkit";
import type { FlashListRef } from "@shopify/flash-list";
import { createRef, type ReactElement, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { findGiftCards, giveGiftCard } from "@/backoffice/giftCards";
import { logBreadcrumb } from "@/backoffice/log";
import { showCardNumber } from "@/customers/giftCards/cardLists";
import type { GiftCardRecord } from "@/records/customers";
import { deviceSetting, locationSetting } from "@/records/settings";
import { getGiftCardBalance } from "@/store/actions/checkout/giftCards";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { ModalTextInput } from "@/ui/fields/ModalTextInput";
import { Spinner } from "@/ui/layout/Spinner";
import { useIsUpright } from "@/ui/layout/windowShape";
import { NotLoaded } from "@/ui/lists/Loading";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { CheckoutStep, STEP_WIDTH, type StepProps } from "../CheckoutStep";
import { GiftCardList, isPatronCard } from "../GiftCardList";
import { ListNote } from "../listParts";
import { Waiting } from "../TippingStep";
import { TopLink } from "../TopLink";

interface State {
  /** Those that the last search has found, page after page. */
  cards: GiftCardRecord[];
  search: string;
  /** The search that the cards answer. */
  found: string;
  /** What is typed hasn't been answered yet. */
  loading: boolean;
  endReached: boolean;
  /** What the back office didn't answer. */
  failed: "search" | "page" | null;
  /** The chosen card is being given to the customer. */
  isAttaching: boolean;
}

/** At most one search starts in this time. */
const PERIOD = 1000;

/** Asks which gift card pays: it is found by its number, by a scan, or among the customer's own. */
export class GiftCardStep extends CheckoutStep<State> {
  private readonly list = createRef<FlashListRef<GiftCardRecord>>();
  private readonly questionModal = createRef<ConfirmModal>();
  private readonly messageModal = createRef<ConfirmModal>();
  private timer: ReturnType<typeof setInterval> | undefined;
  /** The search that was sent last. Replies to others don't count. */
  private latest = { search: "", isAnswered: false, isPaging: false };
  private isChoosing = false;
  override state: State = {
    cards: [],
    search: "",
    found: "",
    loading: true,
    endReached: false,
    failed: null,
    isAttaching: false,
  };

  override componentDidMount() {
    this.load();
    this.timer = setInterval(this.fetchGiftCards, PERIOD);
  }

  override componentWillUnmount() {
    super.componentWillUnmount();
    clearInterval(this.timer);
  }

  override goBack() {
    logBreadcrumb("GO_BACK_GIFT");
    this.props.actions.updateCheckoutStep("PAYMENT");
  }

  // ---------------------------------------------------------------------------------------------------- finding a card

  private readonly search = (search: string) => {
    if (this.list.current?.getAbsoluteLastScrollOffset()) this.list.current.scrollToOffset({ offset: 0 });
    this.setState({ search, loading: search !== this.latest.search || !this.latest.isAnswered });
  };

  private readonly scan = () => {
    const { navigation, actions } = this.props;
    actions.sendDisplay("camera");
    navigation.navigate("Barcode", { onScan: this.search });
  };

  private readonly fetchGiftCards = () => {
    if (this.state.search !== this.latest.search) this.load(this.state.search);
  };

  private async load(search?: string) {
    const asked = { search: search ?? "", isAnswered: false, isPaging: false };
    this.latest = asked;
    this.setState({ loading: true, failed: null });
    const page = await findGiftCards(search).catch(() => null);
    if (this.latest !== asked) return;
    asked.isAnswered = true;
    this.setState((state) => ({
      ...state,
      ...(page ? { cards: page.data, found: asked.search, endReached: !page.hasMore } : { failed: "search" }),
      loading: state.search !== asked.search,
    }));
  }

  private readonly loadMore = async () => {
    const { latest } = this;
    const { cards, loading, endReached, failed } = this.state;
    if (loading || endReached || latest.isPaging || failed === "search") return;
    latest.isPaging = true;
    this.setState({ failed: null });
    const page = await findGiftCards(latest.search, cards.at(-1)).catch(() => null);
    latest.isPaging = false;
    if (this.latest !== latest) return;
    if (page) this.setState({ cards: [...cards, ...page.data], endReached: !page.hasMore });
    else this.setState({ failed: "page" });
  };

  // ------------------------------------------------------------------------------------------------------ choosing one

  private readonly choose = async (card: GiftCardRecord) => {
    if (this.isChoosing) return;
    this.isChoosing = true;
    await this.pay(card);
    this.isChoosing = false;
  };

  private async pay(card: GiftCardRecord) {
    const name = [card.FULL_NAME, card.PAN_ID && showCardNumber(card.PAN_ID)].filter(Boolean).join(" - ");
    if (!(await this.ask("Confirm Gift Card", `Are you sure you want to use the following card: ${name}`))) return;

    const { checkout, ticket, shop, actions } = this.props;
    const holder = isPatronCard(card, checkout.patron) ? checkout.patron?.ACCOUNT_ID : card.PAN_ID;
    if (getGiftCardBalance(card, ticket.sources) <= 0) {
      return this.tell("No Remaining Balance", "Please select another gift card.");
    }
    if (!holder) return this.tell("Link the Card's Owner", "Please link its patron to pay with a digital gift card.");
    if (!(await this.offerToAttach(card)) || this.isLeft) return;
    actions.takeGiftCard(card, holder);
    if (locationSetting(shop.settings, "GIFT_CARD_TIPPING") === "0") actions.processSource();
    else actions.updateCheckoutStep("TIP");
  }

  /** False when that was wanted, and failed. */
  private async offerToAttach(card: GiftCardRecord): Promise<boolean> {
    const { checkout, shop } = this.props;
    const account = checkout.patron?.ACCOUNT_ID;
    if (!account || card.ACCOUNT_ID || locationSetting(shop.settings, "PROMPT_GIFT_CARD_ATTACH") !== "1") return true;
    const question = "Would you like to attach this gift card to this patron?";
    if (!(await this.ask("Add Gift Card to Patron", question))) return true;
    this.setState({ isAttaching: true });
    const attached = await giveGiftCard(card, account).catch(() => null);
    this.setState({ isAttaching: false });
    if (attached)
      this.setState(({ cards }) => ({ cards: cards.map((held) => (held.ID === card.ID ? attached : held)) }));
    else this.tell("Gift Card Not Attached", "The card could not be attached to this patron. Please choose it again.");
    return attached !== null;
  }

  private ask = (title: string, message: string) => this.questionModal.current?.open(title, message);
  private tell = (title: string, message: string) => void this.messageModal.current?.open(title, message);

  // ----------------------------------------------------------------------------------------------------------- drawing

  override renderTopMiddleAccessory() {
    return <Turned wide={this.renderSearch()} upright={super.renderTopMiddleAccessory()} />;
  }

  private renderSearch() {
    const { search, loading } = this.state;
    return (
      <View style={styles.search}>
        {/* Who knows the number can spend the card. */}
        <UntilLock end={() => this.search("")} />
        <View style={styles.number}>
          <ModalTextInput
            autoFocus
            hideHeader
            label="Card number"
            placeholder="Search by last 8 digits"
            autoComplete="off"
            value={search}
            onChangeText={this.search}
            textInputStyle={styles.field}
            rightAccessory={
              loading ? (
                <Spinner color={COLORS.ACCENT} />
              ) : (
                <Icon name="search" size={20} color={COLORS.TEXT_DARK_GRAY} />
              )
            }
          />
        </View>
        <TopLink onPress={this.scan}>Scan Card</TopLink>
      </View>
    );
  }

  override renderBody() {
    const { checkout, ticket } = this.props;
    const { search, found, failed, isAttaching } = this.state;
    const cards = this.listCards(this.state.cards, checkout.patron, this.props.shop);
    return (
      <View style={styles.body}>
        <ConfirmModal ref={this.questionModal} />
        <ConfirmModal ref={this.messageModal} alert />
        <Turned upright={this.renderSearch()} />
        {failed === "search" && (
          <NotLoaded loading={{ hasFailed: true, load: () => this.load(search) }} what="The gift cards" />
        )}
        {isAttaching ? (
          <Waiting />
        ) : (
          <GiftCardList
            ref={this.list}
            cards={cards}
            question={found}
            patron={checkout.patron}
            sources={ticket.sources}
            match={cards.some(({ PAN_ID }) => PAN_ID === search) ? search : null}
            onChoose={this.choose}
            onEndReached={this.loadMore}
            footer={this.chooseFooter(cards)}
          />
        )}
        {!checkout.patron && (
          <TaveButton alt onPress={() => this.openPatronModal(true)} containerStyle={styles.link}>
            Link Patron to Search Digital Gift Cards
          </TaveButton>
        )}
      </View>
    );
  }

  /** The customer's own cards come first. Pages may overlap. */
  private readonly listCards = lruMemoize(
    (found: GiftCardRecord[], patron: StepProps["checkout"]["patron"], shop: StepProps["shop"]) => {
      const hidesOthers = patron && deviceSetting(shop.deviceSettings, "FILTER_PATRON_GIFT_CARDS") === "1";
      const others = hidesOthers ? found.filter(({ PATRON_ID }) => !PATRON_ID || PATRON_ID === patron.ID) : found;
      // A card keeps its first place, with the balance that was read last.
      return [...new Map([...(patron?.GIFT_CARDS ?? []), ...others].map((card) => [card.ID, card])).values()];
    },
  );

  private readonly footers = {
    waiting: <ListNote />,
    empty: <ListNote>No Cards Found</ListNote>,
    failed: <NotLoaded loading={{ hasFailed: true, load: this.loadMore }} what="More cards" />,
  };

  private chooseFooter(cards: GiftCardRecord[]): ReactElement | null {
    const { loading, endReached, failed } = this.state;
    if (failed) return failed === "page" ? this.footers.failed : null;
    if (!endReached || (loading && cards.length === 0)) return this.footers.waiting;
    return cards.length === 0 ? this.footers.empty : null;
  }
}

/** Upright, the top bar has no room for the search: it stands above the list. */
const Turned = ({ wide, upright }: { wide?: ReactNode; upright: ReactNode }) => (useIsUpright() ? upright : wide);

const styles = StyleSheet.create({
  search: {
    width: 456,
    maxWidth: "100%",
    flexDirection: "row",
    flexWrap: "wrap", // upright, there is room for the number alone
    alignItems: "center",
    justifyContent: "center",
    columnGap: SPACE.L,
    marginBottom: SPACE.S,
  },
  number: { flexGrow: 1, flexBasis: 200 },
  field: { height: 60, marginTop: 0, paddingVertical: 0, paddingHorizontal: SPACE.L },
  body: { flex: 1, ...STEP_WIDTH, marginTop: SPACE.L },
  link: { marginTop: SPACE.L },
});
