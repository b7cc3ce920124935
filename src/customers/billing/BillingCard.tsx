/*
 * Shows one house account, and puts its edit form, one payment or one ticket in its place on
 * request. The state holds which of these is open, and every change of it goes through `show`, so
 * going back is just `show({})`. The account itself stays in the props: loading, refreshing and
 * archiving go out as store actions, and the card redraws when its parent hands down a new `bill`.
 * A ticket comes straight from the list, while a payment is fetched first, with `PageOpener`
 * covering the wait.
 */
import { Component, type ComponentRef, createRef } from "react";
import type { ScrollView } from "react-native";
import { fetchPayment } from "@/backoffice/billing";
import { ButtonRow, RowButton, Section } from "@/orders/ticketView/Section";
import type { BillingAccount, BillingPayment, BillingPaymentDetail } from "@/records/customers";
import type { TicketRecord } from "@/records/tickets";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { COLORS } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { NOT_REACHED, Submission } from "@/ui/dialogs/Submission";
import { CardTitle } from "@/ui/layout/CardTitle";
import { CardTop } from "@/ui/layout/CardTop";
import { ShadowBox } from "@/ui/layout/ShadowBox";
import { Spinner } from "@/ui/layout/Spinner";
import { DottedRow } from "@/ui/text/DottedRow";
import { Icon } from "@/ui/text/Icon";
import { ignore } from "@/values/ignore";
import { toDollars } from "@/values/money";
import { Notes, scrollToTop, TicketPage } from "../cardParts";
import { PageOpener } from "../PageOpener";
import { showPhone } from "../patrons/contact";
import { BillingPaymentCard } from "./BillingPaymentCard";
import { Invoices, isUpToDate, Payments, Tickets } from "./billingLists";
import EditBillingCard from "./EditBillingCard";
import PayBillingModal from "./PayBillingModal";
import { BillingInvoiceModal, type SendDocumentModal } from "./SendDocumentModal";

/**
 * The account is loaded on mount only. A different `bill` given to the same instance would not be
 * loaded, and an open payment or ticket of the former account would stay on show.
 */
interface Props extends WithActions {
  /** For another account, make another card. */
  bill: BillingAccount;
  /**
   * The scroll view itself, not a ref object. It may be null, so scrolling is skipped then.
   */
  scrollRef?: ScrollView | null;
  onBack: () => void;
}

/** What is shown in the place of the account. */
interface State {
  isEditing: boolean;
  payment: BillingPaymentDetail | null;
  ticket: TicketRecord | null;
}

/**
 * All off means the account's own details are shown.
 */
const DETAILS: State = { isEditing: false, payment: null, ticket: null };

/** A house account: what it owes, its latest tickets, payments and invoices, and what can be done with it. */
class BillingCard extends Component<Props, State> {
  override state = DETAILS;
  private readonly pay = createRef<ComponentRef<typeof PayBillingModal>>();
  /**
   * After sending, the account is refreshed, because both the button's label and the list of
   * invoices are read from `bill`.
   */
  private readonly invoice = createRef<SendDocumentModal>();
  private readonly confirm = createRef<ConfirmModal>();
  private readonly pages = createRef<PageOpener>();
  private readonly archiving = new Submission(this);

  override componentDidMount() {
    this.props.scrollRef?.scrollTo({ y: 0, animated: false });
    // A failed load is swallowed, and the copy passed in stays on show.
    this.props.actions.loadBillingAccount(this.props.bill).catch(ignore); // a list's copy may be old; it shows till then
  }

  override componentWillUnmount() {
    this.archiving.abandon();
  }

  /**
   * `setState` merges, so the spread of `DETAILS` is what clears the former view. Without it,
   * `show({ ticket })` after a payment would leave `payment` set, and `render` would pick the
   * payment, which it tests first.
   */
  private show(view: Partial<State>) {
    this.setState({ ...DETAILS, ...view });
    scrollToTop(this.props.scrollRef);
  }

  private readonly showDetails = () => this.show({});

  /**
   * `PageOpener` is mounted only with the details. Opening a ticket or the edit form during the
   * wait unmounts it, which ends its turn, so a late payment cannot replace that view.
   */
  private readonly showPayment = (listed: BillingPayment) =>
    this.pages.current?.open("Payment", fetchPayment(listed), (payment) => this.show({ payment }));

  /**
   * Nothing is sent unless the dialog resolves to a truthy value. The props are read before that
   * wait, so the account archived is the one the question was asked about. Success leaves the card
   * through `onBack`.
   */
  private readonly archive = async () => {
    const { bill, actions, onBack } = this.props;
    if (!(await this.confirm.current?.open())) return;
    this.archiving.run({
      send: () => actions.closeBillingAccount(bill),
      done: onBack,
      failed: ["Account Not Archived", NOT_REACHED],
    });
  };

  override render() {
    const { bill } = this.props;
    const { isEditing, payment, ticket } = this.state;
    if (isEditing) {
      return (
        <>
          <CardTop onBack={this.showDetails} />
          <EditBillingCard bill={bill} onClose={this.showDetails} />
        </>
      );
    }
    if (payment) return <BillingPaymentCard payment={payment} bill={bill} onBack={this.showDetails} />;
    if (ticket) return <TicketPage ticket={ticket} onBack={this.showDetails} />;
    return this.renderDetails();
  }

  private renderDetails() {
    const { bill, onBack, actions } = this.props;
    const { NAME, TOTAL, PIN, PHONE, UNIQUE_ID, EMAIL, NOTES } = bill;
    // The balance decides what is offered. At 1250 cents it can be paid and invoiced but not
    // archived; at 0 only the archive icon is active; at -500, a credit, paying is grayed and
    // there is no archive icon, but an invoice can still be sent.
    const isClean = TOTAL === 0;
    // The dialogs are reached through refs, which are null while another view replaces the
    // details; hence the optional calls.
    return (
      <>
        <PageOpener ref={this.pages} />
        <PayBillingModal ref={this.pay} bill={bill} />
        <BillingInvoiceModal ref={this.invoice} bill={bill} onSent={() => actions.refreshBillingAccount(bill)} />
        <ConfirmModal
          ref={this.confirm}
          title="Archive Billing Account?"
          message="Are you sure you would like to archive this billing account? No more payments will be allowed to be placed on this account if you do this."
        />
        <CardTop onBack={onBack}>
          {isClean &&
            (this.archiving.isBusy ? (
              <Spinner color={COLORS.ACCENT} />
            ) : (
              <Icon name="archive" label="Archive" size={22} color={COLORS.ACCENT} onTouch={this.archive} />
            ))}
        </CardTop>
        <ShadowBox>
          <CardTitle title={NAME}>{toDollars(TOTAL, true)}</CardTitle>
          <DottedRow label="Pin" value={PIN} />
          <DottedRow label="Phone" value={showPhone(PHONE)} />
          <DottedRow label="Unique ID" value={UNIQUE_ID} />
          {EMAIL ? <DottedRow label="Email" value={EMAIL} /> : null}
          {NOTES ? <Notes caption="Notes">{NOTES}</Notes> : null}
          <ButtonRow>
            <RowButton alt onPress={() => this.show({ isEditing: true })}>
              Edit Account
            </RowButton>
            <RowButton grayed={TOTAL <= 0} onPress={() => TOTAL > 0 && this.pay.current?.open()}>
              Pay Balance
            </RowButton>
          </ButtonRow>
          <ButtonRow>
            <RowButton grayed={isClean} onPress={() => this.invoice.current?.open()}>
              {isUpToDate(bill) ? "Invoice Sent" : "Send Invoice"}
            </RowButton>
          </ButtonRow>
        </ShadowBox>
        <Section title="Pending Tickets">
          <Tickets entries={bill.TICKETS} onView={(ticket) => this.show({ ticket })} />
        </Section>
        <Section title="Billing Payments">
          <Payments entries={bill.PAYMENTS} onView={this.showPayment} />
        </Section>
        <Section title="Billing Invoices">
          <Invoices entries={bill.INVOICES} />
        </Section>
      </>
    );
  }
}

/**
 * Nothing is picked from the store here, so changes to the account arrive only through the `bill`
 * prop.
 */
export default setupReduxConnection(() => ({}))(BillingCard);
