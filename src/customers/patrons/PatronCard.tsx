/*
 * Draws a patron's profile: figures on top, then boxes for details, cards, addresses, orders and
 * rewards. It starts from the patron handed in and fetches the full profile once it is mounted;
 * until that arrives, the figures and lists say they are loading and the links to the dialogs are
 * absent. What the dialogs add comes back through callbacks and is merged into the profile held in
 * state, without another fetch. A chosen order takes the place of the whole card until it is
 * closed.
 */
import { Component, type ComponentRef, createRef } from "react";
import { type ScrollView, StyleSheet, View } from "react-native";
import { fetchOrder, fetchProfile } from "@/backoffice/patrons";
import { wayOut } from "@/orders/ticketView/wayOut";
import type { Patron, PatronOrder, PatronProfile } from "@/records/customers";
import { locationSetting } from "@/records/settings";
import type { TicketRecord } from "@/records/tickets";
import { upsert } from "@/store/changeList";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { TextLink } from "@/ui/buttons/TextLink";
import { FormError } from "@/ui/fields/FormError";
import { CardTitle } from "@/ui/layout/CardTitle";
import { CardTop } from "@/ui/layout/CardTop";
import { useReconnect } from "@/ui/lists/useReconnect";
import { SPACE } from "@/ui/sizes";
import { DottedRow } from "@/ui/text/DottedRow";
import { toDollars } from "@/values/money";
import { sumOf } from "@/values/sum";
import { upperFirst } from "@/values/text";
import { Notes, scrollToEnd, scrollToTop, TicketPage } from "../cardParts";
import GiftCardModal from "../giftCards/GiftCardModal";
import { PageOpener } from "../PageOpener";
import { showPhone } from "./contact";
import { PatronAddressModal } from "./PatronAddressModal";
import PatronModal from "./PatronModal";
import { PatronOrdersModal } from "./PatronOrdersModal";
import { Addresses, Figure, Gifts, Orders, ProfileBox, Rewards, SavedCards } from "./profileParts";
import { SourceModal } from "./SourceModal";

const pick = ({ shop, layout }: RootState) => {
  // `||` makes an empty setting fall back to "points" as well, not only a missing one.
  const word = locationSetting(shop.settings, "LOYALTY_POINTS_VERBIAGE") || "points";
  return { pointsWord: upperFirst(word), landscape: layout.landscape };
};

interface Props extends ReturnType<typeof pick>, WithActions {
  /** Shown until the profile has come. For another patron, make another card. */
  patron: Patron;
  scrollRef?: ScrollView | null;
  onBack: () => void;
}

interface State {
  /**
   * With serverPatron this gives three cases: loading, loaded, and failed, which is loading false
   * while serverPatron is null.
   */
  loading: boolean;
  serverPatron: PatronProfile | null;
  /** Shown in the place of the profile. */
  order: TicketRecord | null;
}

/** All that the back office keeps about one patron, and the ways to add to it. */
class PatronCard extends Component<Props, State> {
  override state: State = { loading: true, serverPatron: null, order: null };
  private readonly editor = createRef<ComponentRef<typeof PatronModal>>();
  private readonly source = createRef<SourceModal>();
  private readonly giftCard = createRef<ComponentRef<typeof GiftCardModal>>();
  private readonly address = createRef<PatronAddressModal>();
  private readonly orders = createRef<PatronOrdersModal>();
  private readonly pages = createRef<PageOpener>();

  /**
   * The profile is fetched here and on a retry, not when the patron prop changes; that is why
   * another patron needs a new card.
   */
  override componentDidMount() {
    this.props.scrollRef?.scrollTo({ y: 0, animated: false });
    this.fetchPatron();
  }

  private readonly fetchPatron = async () => {
    const { ID } = this.props.patron;
    this.setState({ loading: true });
    // A failed request and a profile with another ID both end as null, which the card shows as not
    // loaded.
    const profile = await fetchProfile(ID).catch(() => null);
    this.setState({ loading: false, serverPatron: profile?.ID === ID ? profile : null });
  };

  /** Changes the profile as it is now: another dialog may have added to it since this one opened. */
  private change(to: (profile: PatronProfile) => Partial<PatronProfile>) {
    // While there is no profile it stays null and the change is dropped, so `to` can count on a
    // loaded one.
    this.setState(({ serverPatron }) => ({ serverPatron: serverPatron && { ...serverPatron, ...to(serverPatron) } }));
  }

  /**
   * The store is told outside the state updater, which has to stay free of side effects. Both need
   * a loaded profile, as followPatron gets the whole of it with the edited fields laid over.
   */
  private readonly takeEdit = (fields: Partial<Patron>) => {
    const { serverPatron } = this.state;
    this.change(() => fields);
    if (serverPatron) this.props.actions.followPatron({ ...serverPatron, ...fields });
  };

  /**
   * The request starts here, and its promise goes to the page opener. The order is set in the
   * callback, so the profile stays on screen until then.
   */
  private readonly openOrder = ({ UNIQUE_ID }: PatronOrder) =>
    this.pages.current?.open("Ticket", fetchOrder(UNIQUE_ID), (order) => {
      this.setState({ order });
      scrollToTop(this.props.scrollRef);
    });

  /**
   * The way back leads to the end of the card, because the order history stands among its last
   * boxes.
   */
  private readonly closeOrder = () => {
    this.setState({ order: null });
    scrollToEnd(this.props.scrollRef);
  };

  /**
   * The thread is selected before the screen changes, so the messaging screen already finds it
   * selected when it appears.
   */
  private message(phone: string) {
    this.props.actions.updateSlice({ messaging: { selected: phone } });
    wayOut()({ screen: "Messaging" });
  }

  override render() {
    const { order, serverPatron, loading } = this.state;
    // The dialogs and the page opener are not drawn while an order is shown, so their refs are
    // null then. The card itself stays mounted and keeps its profile, so going back needs no new
    // fetch.
    if (order) return <TicketPage ticket={order} onBack={this.closeOrder} />;
    const { pointsWord, onBack } = this.props;
    // The patron handed in may lack the lists of a profile, hence the fallbacks to an empty list
    // and to 0 below.
    const patron: PatronProfile = serverPatron ?? this.props.patron;
    const { FULL_NAME, PHONE, POINTS } = patron;
    const orders = patron.ORDERS ?? [];
    // Totals are in cents and cover all orders of the profile: 1250 and 750 make 2000, shown as
    // $20.00.
    const spend = sumOf(orders, ({ TOTAL }) => TOTAL);
    // Ends as "Loading", "-" or false. Only false lets the real figure through, so a loaded patron
    // without orders shows 0, while one whose profile failed shows "-" and not a misleading 0. The
    // points skip this test, as the patron handed in may already have them.
    const unknown = loading ? "Loading" : !serverPatron && "-";
    return (
      <>
        {this.renderDialogs()}
        <CardTop onBack={onBack} />
        <CardTitle title={FULL_NAME || "Unnamed Patron"}>
          {PHONE ? <TaveButton onPress={() => this.message(PHONE)}>Message</TaveButton> : null}
        </CardTitle>
        {!loading && !serverPatron && <NotRead onRetry={this.fetchPatron} />}
        <View style={styles.figures}>
          <Figure icon="sack-dollar" label="Total Spend" value={unknown || toDollars(spend, true)} />
          <Figure icon="store" label="Total Orders" value={unknown || orders.length} />
          <Figure icon="gem" label={`Loyalty ${pointsWord}`} value={POINTS ?? 0} />
        </View>
        {this.renderBoxes(patron)}
      </>
    );
  }

  /**
   * Cards and gift cards go in through `upsert`, while an address is appended as it is. Each
   * callback works on the list as it stands at that moment, starting from an empty one if the
   * profile has none.
   */
  private renderDialogs() {
    return (
      <>
        <PatronModal ref={this.editor} pointsWord={this.props.pointsWord} updatePatron={this.takeEdit} />
        <SourceModal
          ref={this.source}
          onAdded={(card) => this.change(({ CARDS }) => ({ CARDS: upsert(CARDS ?? [], card) }))}
        />
        <GiftCardModal
          ref={this.giftCard}
          onAdded={(card) => this.change(({ GIFTS }) => ({ GIFTS: upsert(GIFTS ?? [], card) }))}
        />
        <PatronAddressModal
          ref={this.address}
          onAdded={(address) => this.change(({ ADDRESSES }) => ({ ADDRESSES: [...(ADDRESSES ?? []), address] }))}
        />
        <PatronOrdersModal ref={this.orders} onSelect={this.openOrder} />
        <PageOpener ref={this.pages} />
      </>
    );
  }

  private renderBoxes(patron: PatronProfile) {
    const { pointsWord } = this.props;
    // Links use serverPatron and not the `patron` argument, which may still be the one handed in.
    // They are therefore missing both during loading and after a failure.
    const { serverPatron, loading } = this.state;
    // The links wait for the profile: a row of a list doesn't say all that a change needs.
    const link = (text: string, dialog: { current: { open(profile: PatronProfile): void } | null }) =>
      serverPatron && { text, onPress: () => dialog.current?.open(serverPatron) };
    // Entries win over everything else: with one or more, `empty` is null. Otherwise the text
    // tells apart a profile on its way, one that came with an empty list, and one that failed, so
    // "No Orders" is said only when that is known.
    const list = (entries: unknown[] | null | undefined, empty: string) => ({
      empty: entries?.length ? null : loading ? "Loading" : serverPatron ? empty : "Not loaded",
    });
    const { FULL_NAME, PHONE, EMAIL, NOTES, POINTS, LIFETIME, CARDS, GIFTS, ADDRESSES, ORDERS, REDEEMS } = patron;
    // The order history draws the first five orders; "View All" passes the whole profile on and is
    // offered only if there are orders.
    return (
      <>
        <ProfileBox title="Patron Info" link={link("Edit Patron Info", this.editor)}>
          <DottedRow label="Name" value={FULL_NAME} />
          <DottedRow label="Phone" value={showPhone(PHONE)} />
          {EMAIL ? <DottedRow label="Email" value={EMAIL} /> : null}
          <DottedRow label={`Current ${pointsWord}`} value={POINTS ?? 0} />
          <DottedRow label={`Lifetime ${pointsWord}`} value={LIFETIME ?? 0} />
          <Notes caption="Internal Patron Notes">{NOTES || "No notes"}</Notes>
        </ProfileBox>
        <ProfileBox title="Saved Cards" link={link("Add card +", this.source)} {...list(CARDS, "No Saved Cards")}>
          <SavedCards cards={CARDS ?? []} />
        </ProfileBox>
        <ProfileBox title="Gift Cards" link={link("Attach card +", this.giftCard)} {...list(GIFTS, "No Gift Cards")}>
          <Gifts cards={GIFTS ?? []} />
        </ProfileBox>
        <ProfileBox
          title="Saved Addresses"
          link={link("Add address +", this.address)}
          {...list(ADDRESSES, "No Saved Addresses")}
        >
          <Addresses addresses={ADDRESSES ?? []} />
        </ProfileBox>
        <ProfileBox
          title="Order History"
          link={ORDERS?.length ? link("View All", this.orders) : null}
          {...list(ORDERS, "No Orders")}
        >
          <Orders orders={ORDERS?.slice(0, 5) ?? []} landscape={this.props.landscape} onView={this.openOrder} />
        </ProfileBox>
        <ProfileBox title="Redeemed Rewards" {...list(REDEEMS, "No Redeemed Items")}>
          <Rewards rewards={REDEEMS ?? []} />
        </ProfileBox>
      </>
    );
  }
}

/** What the list knows of the patron stands below. */
function NotRead({ onRetry }: { onRetry: () => void }) {
  // The reason for a component of its own: a hook can't be called in the class above. It is
  // mounted only while the failure shows, so the retry is registered for just that time.
  useReconnect(onRetry);
  return (
    <View style={styles.failure}>
      <FormError error="The profile could not be loaded." />
      <TextLink inRow onPress={onRetry}>
        Try Again
      </TextLink>
    </View>
  );
}

const styles = StyleSheet.create({
  failure: { flexDirection: "row", alignItems: "baseline", gap: SPACE.L },
  figures: { flexDirection: "row", flexWrap: "wrap", gap: SPACE.L, marginTop: SPACE.L },
});

export default setupReduxConnection(pick)(PatronCard);
