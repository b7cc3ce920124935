/*
 * Draws the frame that the steps of a payment share and leaves its parts open to be overridden. No
 * amount is kept here: each render asks `actions` for the figures, so a change in the store shows
 * at the next render. Links at the top open dialogs through refs, and those dialogs or the links'
 * own handlers change the sale by way of `actions`. A step goes on by changing the step in the
 * store, upon which the checkout screen mounts another component in its place.
 */
import type { NativeStackScreenProps } from "@react-navigation/native-stack";
import { Component, type ComponentRef, createRef, type ReactNode } from "react";
import { StyleSheet, View, type ViewStyle } from "react-native";
import { logBreadcrumb } from "@/backoffice/log";
import PatronCheckoutModal from "@/customers/patrons/PatronCheckoutModal";
import { isAutoGratuity } from "@/pricing/gratuity";
import type { Prompt } from "@/records/menu";
import type { DrawerRoutes, RegisterRoutes } from "@/records/routes";
import { locationSetting } from "@/records/settings";
import type { Connected } from "@/store/setupReduxConnection";
import { TaveroButton } from "@/ui/buttons/TaveroButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { Spinner } from "@/ui/layout/Spinner";
import { useIsNarrow } from "@/ui/layout/windowShape";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import CouponModal from "./coupons/CouponModal";
import PromptModal from "./dialogs/PromptModal";
import { TopLink, type TopLinkProps } from "./TopLink";

/**
 * Keep this the same as the list below: the type decides which props a step may read, the list
 * which slices the checkout screen connects. A slice named only here would compile and be missing
 * at run time.
 */
type StepSlice = "checkout" | "ticket" | "cart" | "shop" | "menu" | "hardware" | "offline";

/** What the steps draw, and what the totals are worked out from. */
export const STEP_SLICES: StepSlice[] = ["checkout", "ticket", "cart", "shop", "menu", "hardware", "offline"];

/** What the checkout screen hands to every step. */
export type StepProps = Connected<StepSlice> &
  Pick<NativeStackScreenProps<RegisterRoutes & DrawerRoutes, "Checkout">, "navigation">;

/** Of a step's body. */
export const STEP_WIDTH = { width: 600, maxWidth: "100%" } as const;
/** Of a button in it, where two stand side by side. */
export const HALF_WIDTH = "46.66%";

/**
 * The base of every step: the way back, the amount being paid, and at the right the customer and what belongs to the
 * order. A step adds its body, and replaces what it wants otherwise.
 */
export abstract class CheckoutStep<State = object> extends Component<StepProps, State> {
  /**
   * `renderTop` mounts this dialog and the next two. A step that replaces the whole of `renderTop`
   * leaves their refs empty, and opening them then does nothing.
   */
  private readonly promptModal = createRef<ComponentRef<typeof PromptModal>>();
  private readonly patronModal = createRef<ComponentRef<typeof PatronCheckoutModal>>();
  private readonly couponModal = createRef<ComponentRef<typeof CouponModal>>();
  /**
   * Filled only while some reward is taken off the total, since `render` mounts the dialog on that
   * condition.
   */
  private readonly loyaltyRemoveModal = createRef<ConfirmModal>();

  /** Another step shows, or the next sale: a late answer must not reach into that. */
  isLeft = false;
  /** While the kitchen is told that the order is taken back. */
  private isLeaving = false;
  /**
   * Switches the reward link off while the removal is under way, so that it can't be started
   * twice.
   */
  private isRemovingRewards = false;

  /**
   * A step with its own `componentWillUnmount` has to call this one too, or `isLeft` stays false
   * and its late answers pass for current ones.
   */
  override componentWillUnmount() {
    this.isLeft = true;
  }

  /** "Back" and the tablet's back button. */
  goBack(): void {}

  /** Goes back to the ways to pay, and takes back what this one has added to the sale. */
  protected giveUpTender(): void {
    // The tender is undone first, because the change of step replaces this component.
    this.props.actions.undoTender();
    this.props.actions.updateCheckoutStep("PAYMENT");
  }

  /**
   * A second press while the first is still waiting returns at once. Meanwhile a spinner stands in
   * for "Back" and the body takes no touches.
   */
  protected async leaveToCart(): Promise<void> {
    if (this.isLeaving) return;
    this.setLeaving(true);
    await this.props.actions.returnToCart();
    this.setLeaving(false);
  }

  /**
   * The flag is a plain field, as `state` belongs to the subclass, which may assign it whole.
   * React doesn't notice a changed field, hence the forced update.
   */
  private setLeaving(isLeaving: boolean) {
    this.isLeaving = isLeaving;
    this.forceUpdate();
  }

  protected readonly openPatronModal = (onPatronTab = false) => {
    logBreadcrumb("NAME_MODAL_OPEN");
    this.patronModal.current?.open(onPatronTab);
  };

  /** A step may offer the rewards of a patron whom the cashier has just attached. */
  protected checkRewards(): void {}
  /**
   * Looks `checkRewards` up when it is called, so a step's own version runs. As a field it also
   * stays the same function from render to render.
   */
  private readonly afterAttaching = () => this.checkRewards();

  /**
   * Anything but a yes, a missing dialog included, ends it here with nothing changed. A failed
   * removal is turned into an alert, so the lines after it still run and the link comes back.
   */
  readonly openLoyaltyRemoveModal = async () => {
    const message = "Are you sure you want to remove all applied rewards? No points will be lost.";
    if (!(await this.loyaltyRemoveModal.current?.open("Remove all applied rewards", message))) return;
    this.setRemovingRewards(true);
    await this.props.actions
      .takeRewardsOff()
      .catch(() => showAlert("Rewards Not Removed", "The order could not be changed. Please try again."));
    this.setRemovingRewards(false);
  };

  private setRemovingRewards(isRemoving: boolean) {
    this.isRemovingRewards = isRemoving;
    this.forceUpdate();
  }

  /** The questions that staff answer for an order of this type. */
  protected getPrompts(): Prompt[] {
    // A question has to pass all three tests, and one without toggles for the platform or the
    // order types fails. For an order of type 2, a question switched on for types 1 and 3 is left
    // out.
    const { shop, ticket } = this.props;
    return shop.prompts.filter(
      ({ PROMPT, PLATFORM_TOGGLE, TICKET_TYPE_TOGGLES }) =>
        !PROMPT.DATE_ARCHIVED &&
        PLATFORM_TOGGLE?.POS_ENABLED &&
        TICKET_TYPE_TOGGLES?.some(({ TICKET_TYPE_ID }) => TICKET_TYPE_ID === ticket.type),
    );
  }

  /**
   * Goes by whether a response is there, not by what it says: an empty one counts as an answer
   * too.
   */
  protected isAnswered({ PROMPT }: Prompt): boolean {
    return this.props.ticket.promptResponses.some(({ PROMPT_ID }) => PROMPT_ID === PROMPT.ID);
  }

  override render(): ReactNode {
    return (
      <View style={styles.step}>
        {this.renderTop()}
        {this.props.actions.fetchTotalLoyaltyDiscount() > 0 && <ConfirmModal ref={this.loyaltyRemoveModal} />}
        <View style={styles.body} pointerEvents={this.isLeaving ? "none" : "auto"}>
          {this.renderBody()}
        </View>
        {this.renderBottom()}
      </View>
    );
  }

  renderBody(): ReactNode {
    return null;
  }

  renderBottom(): ReactNode {
    return null;
  }

  /**
   * Both sides grow alike and have the same least width, which keeps the amount in the middle. To
   * change one part, override its accessory: the dialogs mounted here then stay.
   */
  renderTop(): ReactNode {
    return (
      <View style={styles.top}>
        <PromptModal ref={this.promptModal} />
        <PatronCheckoutModal ref={this.patronModal} checkRewards={this.afterAttaching} />
        <CouponModal ref={this.couponModal} />
        <Side style={styles.left}>{this.renderTopLeftAccessory()}</Side>
        <View style={styles.middle}>{this.renderTopMiddleAccessory()}</View>
        <Side style={styles.right}>{this.renderTopRightAccessory()}</Side>
      </View>
    );
  }

  renderTopLeftAccessory(): ReactNode {
    // With the link gone, a second press on "Back" isn't possible while the order is being
    // returned to the cart.
    if (this.isLeaving) return <Spinner color={COLORS.ACCENT} />;
    return <TopLink onPress={() => this.goBack()}>Back</TopLink>;
  }

  /** The amount with its parts. Of a finished sale: what was paid, or the change. */
  renderTopMiddleAccessory(isComplete = this.props.checkout.ticket !== null): ReactNode {
    const { actions } = this.props;
    // That of the payments before the last was told, and handed out, after each of them.
    const change = isComplete ? actions.isChangeRequired() : null;
    // Null means that this sale is not about change. A zero is not null and would be shown as the
    // change due.
    if (change !== null) return <TopAmount title="CHANGE DUE" amount={change} />;
    const amount = isComplete ? actions.fetchPaymentTotal() : (actions.fetchSourceAmount() ?? 0);
    // Less than the whole is being paid now, so the payment gets a number and no parts. With a
    // total of 5000, 2000 asked for and one source taken already, the title is "PAYMENT 2".
    if (!isComplete && amount !== actions.fetchTotal()) {
      return <TopAmount title={`PAYMENT ${actions.fetchNumberOfSources() + 1}`} amount={amount} />;
    }
    const title = isComplete ? "ORDER COMPLETE" : undefined;
    return <TopAmount title={title} amount={amount} parts={this.describeParts(amount, isComplete)} />;
  }

  /**
   * Tells how the amount is made up, in one bracketed line. Tax is named even when it is zero, the
   * other extras only when there are any.
   */
  private describeParts(amount: number, isComplete: boolean): string {
    const { actions } = this.props;
    const tax = actions.fetchTax();
    const tip = actions.fetchTotalTipAmount();
    const service = actions.fetchCheckoutServiceFeeAmount();
    const donation = actions.fetchDonationAmount();
    // The fee must be the one that is contained in the amount passed in, or the difference would
    // end up in the first part.
    const processing = isComplete ? actions.fetchTotalFeeAmount() : actions.fetchExistingFeeAmount();
    // The first part is what remains after all the others, so the line adds up to the amount. Of
    // 2500 with 200 tax, 300 tip and 100 service fee, 1900 remains.
    const parts = [toDollars(amount - tax - tip - processing - service - donation, true)];
    if (service > 0) parts.push(`$${toDollars(service)} Fee`);
    parts.push(`${toDollars(tax, true)} Tax`);
    if (tip !== 0) parts.push(`${toDollars(tip, true)} Tip`);
    if (processing > 0) parts.push(`$${toDollars(processing)} Processing`);
    if (donation > 0) parts.push(`${toDollars(donation, true)} Donation`);
    return `(${parts.join(" + ")})`;
  }

  /**
   * A question's link is green once answered. Until then it is red if an answer is required, and
   * in the accent colour if not.
   */
  renderTopRightAccessory(): ReactNode {
    return (
      <>
        {this.renderCustomer()}
        {this.renderLoyalty()}
        {this.renderCoupons()}
        {this.renderGratuity()}
        {this.getPrompts().map((prompt) => (
          <TopLink
            key={prompt.PROMPT.ID}
            color={
              this.isAnswered(prompt) ? COLORS.TAVE_GREEN : prompt.PROMPT.REQUIRED ? COLORS.SCHEDULE_RED : COLORS.ACCENT
            }
            onPress={() => {
              logBreadcrumb("PROMPT_MODAL_OPEN");
              this.promptModal.current?.open(prompt.PROMPT, prompt.PROMPT_OPTIONS);
            }}
          >
            {prompt.PROMPT.SHORT_NAME}
          </TopLink>
        ))}
      </>
    );
  }

  private renderCustomer() {
    const { ticket, checkout, shop, actions } = this.props;
    const { patron } = checkout;
    // Points that rewards in this sale already use are taken off at once: of 500 with 200 in use,
    // 300 are shown.
    const points = (patron?.POINTS ?? 0) - actions.fetchRewardSourcePointAmount();
    return (
      <Touchable onPress={this.openPatronModal} style={styles.customer}>
        <TaveText numberOfLines={2} style={styles.name}>
          {ticket.name || "+ Patron or Name"}
        </TaveText>
        {patron && (
          <TaveText style={styles.note}>
            {points} {locationSetting(shop.settings, "LOYALTY_POINTS_VERBIAGE")}
          </TaveText>
        )}
        {!!patron?.NOTES && !!shop.settings.SHOW_PATRON_NOTES && (
          <TaveText style={styles.note}>{patron.NOTES.slice(0, 16)}</TaveText>
        )}
      </Touchable>
    );
  }

  /**
   * Uses the same discount that decides in `render` whether the confirming dialog is mounted, so
   * the dialog is there when this link is pressed.
   */
  renderLoyalty(): ReactNode {
    const discount = this.props.actions.fetchTotalLoyaltyDiscount();
    if (discount === 0) return null;
    const text = `(-${toDollars(discount, true)}) Reward Redeemed`;
    return this.renderAmountLink(text, this.openLoyaltyRemoveModal, !this.isRemovingRewards);
  }

  /** A link that changes what is to pay: it is off while a card is being charged for that. */
  private renderAmountLink(text: string, onPress: () => void, isPossible = true) {
    // Either reason is enough to switch it off: the caller's own, or that the amount may not
    // change at present.
    return (
      <TopLink disabled={!isPossible || !this.props.actions.canChangeAmount()} onPress={onPress}>
        {text}
      </TopLink>
    );
  }

  private renderCoupons() {
    const { ticket, shop, actions } = this.props;
    const [first, second] = ticket.promotions;
    const isWhole = actions.fetchTotal() === actions.fetchSourceAmount();
    // A first coupon can be added only while one payment covers the whole total. Once one is
    // applied the link stays, even when the payment is split, so that it can still be opened.
    if (locationSetting(shop.settings, "SHOW_COUPON_CHECKOUT") !== "1" || !(first || isWhole)) return null;
    // Only a single promotion that comes from a coupon is shown by its code. Two of them read "2
    // applied", and a single one without a coupon "1 applied".
    const what = first?.COUPON_ID && !second ? first.CODE : `${ticket.promotions.length} applied`;
    const text = first ? `(-${toDollars(actions.fetchTotalCouponDiscount(), true)}) ${what}` : "+ Coupon & Promotions";
    return this.renderAmountLink(text, () => {
      logBreadcrumb("COUPON_MODAL_OPEN");
      this.couponModal.current?.open();
    });
  }

  private renderGratuity() {
    const { checkout, actions } = this.props;
    const line = checkout.items.find(isAutoGratuity);
    const gratuity = actions.fetchAutoGratuityAmount();
    // A gratuity already among the items comes first: it can be removed even if the amount worked
    // out now is zero. So adding is never offered beside it.
    if (line) {
      const remove = () => {
        logBreadcrumb("MANUAL_REMOVE_AUTO_GRATUITY", line);
        actions.removeAutoGratuity();
      };
      return this.renderAmountLink("- Remove Auto-Gratuity", remove, actions.canRemoveAutoGratuity());
    }
    if (gratuity <= 0) return null;
    // Adds the very figure that the link shows, as both come from the same render.
    const add = () => {
      logBreadcrumb("MANUAL_ADD_AUTO_GRATUITY", gratuity);
      actions.addAutoGratuity(gratuity);
    };
    return this.renderAmountLink(`+ Add ${toDollars(gratuity, true)} gratuity`, add);
  }
}

/** The way on from a finished sale. */
export const NewOrderButton = ({ onPress, children }: Pick<TopLinkProps, "onPress" | "children">) => (
  <TaveroButton onPress={onPress} containerStyle={styles.newOrder}>
    {children}
  </TaveroButton>
);

/**
 * A component of its own because `useIsNarrow` is a hook, which the class above can't call.
 */
const Side = ({ style, children }: { style: ViewStyle; children: ReactNode }) => (
  <View style={[style, { minWidth: useIsNarrow() ? NARROW_LINKS : LINKS_WIDTH }]}>{children}</View>
);

interface TopAmountProps {
  title?: string;
  amount: number;
  /** What it is made of. */
  parts?: string;
}

/**
 * The amount is drawn even when it is zero. Title and parts take no room when they are not given.
 */
const TopAmount = ({ title, amount, parts }: TopAmountProps) => (
  <>
    {title && <TaveText style={styles.title}>{title}</TaveText>}
    <TaveText style={styles.amount}>{toDollars(amount, true)}</TaveText>
    {parts && <TaveText style={styles.parts}>{parts}</TaveText>}
  </>
);

/** The links beside the amount keep a line each: a long list of its parts wraps instead. */
const LINKS_WIDTH = 254;
/** The same on a small upright tablet, where the links wrap instead. */
const NARROW_LINKS = 150;

/**
 * `middle` may shrink, which makes a long list of parts wrap before the links lose their least
 * width. Tabular figures keep the amount from shifting as its digits change.
 */
const styles = StyleSheet.create({
  step: { flex: 1, margin: 30 },
  top: { flexDirection: "row", alignItems: "flex-start" },
  left: { flex: 2, alignItems: "flex-start", paddingRight: SPACE.L },
  middle: { flexShrink: 1, alignItems: "center" },
  right: { flex: 2, alignItems: "flex-end", paddingLeft: SPACE.L },
  body: { flex: 1, alignItems: "center", justifyContent: "center" },
  title: { fontSize: 18, letterSpacing: 1, color: COLORS.TEXT_DARK_GRAY },
  amount: { fontSize: 56, lineHeight: 68, fontVariant: ["tabular-nums"] },
  parts: { fontSize: 18, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY, textAlign: "center" },
  customer: { maxWidth: "100%", minHeight: 44, justifyContent: "center" },
  name: { fontSize: 22, textAlign: "right", color: COLORS.ACCENT },
  note: { fontSize: 18, fontWeight: "400", textAlign: "right", color: COLORS.TEXT_DARK_GRAY },
  newOrder: { height: 60, marginBottom: 0, paddingHorizontal: SPACE.XL },
});
