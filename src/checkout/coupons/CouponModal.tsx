import { Component, createRef, type ReactNode } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { LOG_SEVERITY, logBreadcrumb, logException } from "@/backoffice/log";
import { officeTime } from "@/backoffice/officeTime";
import { isRefusal, refusalCode } from "@/backoffice/transport";
import { getDiscounted } from "@/pricing/cart";
import { fetchPromotionDiscount, isPromotionScheduled } from "@/pricing/promotions";
import type { AppliedPromotion } from "@/records/checkout";
import type { Promotion } from "@/records/menu";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { FullTabModal } from "@/ui/dialogs/FullTabModal";
import { FormError } from "@/ui/fields/FormError";
import { focusSoon } from "@/ui/fields/focusSoon";
import { ModalTextInput } from "@/ui/fields/ModalTextInput";
import { Spinner } from "@/ui/layout/Spinner";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { TopLink } from "../TopLink";
import { BarcodeModal } from "./BarcodeModal";
import { CouponHeadings, CouponRow, PromotionRow } from "./OfferRow";

const COUPON = 0;
const PROMOTION = 1;
const TABS = [
  { label: "Enter Coupon", value: COUPON },
  { label: "Select Promotion", value: PROMOTION },
];

const REFUSALS: Record<string, string> = {
  COUPON_MAX_REDEMPTIONS_EXCEEDED: "Max coupon redemptions reached",
  COUPON_MAX_ACCOUNT_REDEMPTIONS_EXCEEDED: "Coupon already used",
  COUPON_OUT_OF_DATE: "Coupon not available yet",
  COUPON_EXPIRED: "Coupon has expired",
  COUPON_INCORRECT_ACCOUNT: "You must attach the patron before using this coupon",
  COUPON_ALREADY_ADDED: "You cannot add the same coupon more than once",
};

const explain = (failure: unknown) =>
  isRefusal(failure)
    ? (REFUSALS[refusalCode(failure) ?? ""] ?? "Enter a valid promotion code")
    : "The code could not be checked. Please check the connection and try again.";

/** Puts promotions and coupons on the ticket being paid, and takes them off. */
class CouponModal extends Component<Connected<"ticket" | "shop" | "menu">> {
  private readonly modal = createRef<FullTabModal>();
  private readonly scanner = createRef<BarcodeModal>();
  private readonly field = createRef<ModalTextInput>();
  override state = { couponInput: "", error: null as string | null };
  /** Also while the dialog is closed: two changes at once would write over each other. */
  private isLoading = false;

  open = () => {
    this.setState({ couponInput: "", error: null });
    this.modal.current?.setTab(this.props.actions.fetchTicketPromotions().length > 0 ? PROMOTION : COUPON);
    this.modal.current?.open();
    focusSoon(this.field, 250);
  };

  /** `work` gives what went wrong, if anything did. */
  private async run(work: () => Promise<string | null>) {
    if (this.isLoading) return;
    this.isLoading = true;
    this.setState({ error: null });
    const error = await work();
    this.isLoading = false;
    this.setState({ error });
  }

  private async attach(change: Promise<boolean>) {
    if (!(await succeeds(change, "FAILED_TO_ATTACH_COUPON"))) return "Could not attach coupon";
    this.modal.current?.close();
    return null;
  }

  private readonly selectPromotion = (promotion: Promotion) =>
    this.run(() => {
      logBreadcrumb("SELECT_PROMOTION", { promotion });
      return this.attach(this.props.actions.applyPromotion(promotion));
    });

  private readonly saveCoupon = (code = this.state.couponInput) =>
    this.run(() => {
      const { ticket, actions } = this.props;
      logBreadcrumb("SAVE_COUPON", { code });
      this.setState({ couponInput: code });
      return actions
        .validateCoupon(code.trim())
        .then((coupon) => this.attach(actions.applyCoupon(coupon, ticket.uniqueID)), explain);
    });

  private takeOff(entry: AppliedPromotion, note: string, done?: () => void) {
    this.run(async () => {
      const { ticket, actions } = this.props;
      logBreadcrumb(note, { entry, promotions: ticket.promotions });
      if (!(await succeeds(actions.takePromotionOff(entry), "FAILED_TO_REMOVE_COUPON"))) return "An error occurred";
      this.setState({ couponInput: "" });
      done?.();
      return null;
    });
  }

  private readonly removePromotion = (entry: AppliedPromotion) => this.takeOff(entry, "REMOVE_PROMOTION");
  private readonly unlinkCoupon = (entry: AppliedPromotion) =>
    this.takeOff(entry, "UNLINK_COUPON", this.modal.current?.close);

  /** An entry of a ticket that was opened again holds only ids. */
  private describe = (entry: AppliedPromotion): Partial<Promotion> => ({
    ...this.props.shop.promotions?.find(({ ID }) => ID === entry.ID),
    ...entry,
  });

  private cutOf = ({ ID }: AppliedPromotion) => toDollars(this.props.actions.fetchAppliedPromotionDiscount(ID), true);

  override render() {
    return (
      <FullTabModal ref={this.modal} tabs={TABS} onTabChange={() => this.setState({ error: null })}>
        {(tab) => <Shown render={() => (tab === COUPON ? this.renderCoupons() : this.renderPromotions())} />}
      </FullTabModal>
    );
  }

  private renderCoupons() {
    const { couponInput, error } = this.state;
    const coupons = this.props.actions.fetchTicketCoupons();
    return (
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.tab}>
        <BarcodeModal ref={this.scanner} />
        <ModalTextInput
          ref={this.field}
          hideHeader
          label="Coupon code"
          placeholder="Enter a coupon code"
          autoCapitalize="none"
          autoCorrect={false}
          value={couponInput}
          onChangeText={(text) => this.setState({ couponInput: text })}
          onSubmitEditing={() => this.saveCoupon()}
          textInputStyle={styles.field}
          rightAccessory={
            this.isLoading ? (
              <Spinner color={COLORS.ACCENT} />
            ) : (
              <TopLink disabled={!couponInput} onPress={() => this.saveCoupon()}>
                Enter
              </TopLink>
            )
          }
        />
        <FormError error={error} />
        <TaveButton alt onPress={() => this.scanner.current?.open(this.saveCoupon)} containerStyle={styles.scan}>
          Scan Coupon
        </TaveButton>
        {coupons.length > 0 && <CouponHeadings />}
        {coupons.map((entry) => (
          <CouponRow
            key={entry.COUPON_ID}
            coupon={this.describe(entry)}
            amount={this.cutOf(entry)}
            onRemove={() => this.unlinkCoupon(entry)}
          />
        ))}
      </ScrollView>
    );
  }

  private renderPromotions() {
    const { shop, menu, ticket, actions } = this.props;
    const applied = actions.fetchTicketPromotions();
    const lines = getDiscounted(ticket.items, shop.settings);
    const now = new Date(officeTime());
    const offered = (shop.promotions ?? [])
      .filter((promotion) => !applied.some(({ ID }) => ID === promotion.ID) && isPromotionScheduled(promotion, now))
      .map((promotion) => ({ promotion, ...fetchPromotionDiscount(menu.products, lines, promotion) }))
      .sort((a, b) => b.amount - a.amount);
    return (
      <>
        <View style={styles.status}>
          {this.isLoading ? <Spinner color={COLORS.ACCENT} /> : <FormError error={this.state.error} />}
        </View>
        <ScrollView contentContainerStyle={styles.tab}>
          {offered.length === 0 && <TaveText style={styles.none}>No Promotions Available</TaveText>}
          {offered.map(({ promotion, amount }) => (
            <PromotionRow
              key={promotion.ID}
              promotion={promotion}
              amount={toDollars(amount, true)}
              isFaded={amount === 0}
              disabled={amount === 0 || this.isLoading}
              onPress={() => this.selectPromotion(promotion)}
            />
          ))}
          {applied.length > 0 && <TaveText style={styles.heading}>Applied Promotions</TaveText>}
          {applied.map((entry) => (
            <PromotionRow
              key={entry.ID}
              promotion={this.describe(entry)}
              amount={`(${this.cutOf(entry)})`}
              isApplied
              disabled={this.isLoading}
              onPress={() => this.removePromotion(entry)}
            />
          ))}
        </ScrollView>
      </>
    );
  }
}

/** Works a tab out only while the dialog shows it. */
const Shown = ({ render }: { render: () => ReactNode }) => render();

const succeeds = (change: Promise<boolean>, report: string) =>
  change.catch((failure) => {
    logException(report, failure, LOG_SEVERITY.error);
    return false;
  });

const styles = StyleSheet.create({
  tab: { paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL },
  field: { height: 72, paddingVertical: 0 },
  scan: { marginTop: SPACE.XL },
  status: { height: 28, marginTop: -SPACE.M, paddingHorizontal: SPACE.XL, justifyContent: "center" },
  none: { marginVertical: SPACE.XXL, fontWeight: "400", textAlign: "center", color: COLORS.TEXT_DARK_GRAY },
  heading: { marginTop: SPACE.XXL, marginBottom: SPACE.S },
});

export default setupReduxConnection(["ticket", "shop", "menu"])(CouponModal);
