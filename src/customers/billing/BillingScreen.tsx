/*
 * Lists the house accounts in two groups beside a pane for the chosen one. The sidebar loads the
 * pages and groups them with `addToGroup` and `toSection`; `withNews` then swaps in the store's
 * fresher records and groups once more. The pane draws the chosen account, and without one either
 * the form for a new account or an invitation to make one. Which of these it is depends on the
 * `billing` slice, whose `selected` and `card` are set together where both must change.
 */
import { lruMemoize } from "@reduxjs/toolkit";
import { Component } from "react";
import type { BillingAccount } from "@/records/customers";
import { hasId } from "@/store/changeList";
import type { Section } from "@/store/listSlice";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { Sides } from "@/ui/layout/Sides";
import { ActionBar } from "@/ui/lists/ActionBar";
import { EmptyPane } from "@/ui/lists/EmptyPane";
import { PageContent } from "@/ui/lists/PageContent";
import { Sidebar } from "@/ui/lists/Sidebar";
import { renderCountedHeader, SideRow } from "@/ui/lists/SideRow";
import { toDollars } from "@/values/money";
import { FormPane } from "../FormPane";
import BillingCard from "./BillingCard";
import EditBillingCard from "./EditBillingCard";

/** What the pane shows while no account is chosen. */
const BILLING_CARDS = { NEW: "NEW" };

/** The house accounts: those that owe and those that don't, the chosen one, and a form for a new one. */
class BillingScreen extends Component<Connected<"billing">> {
  /**
   * The choice is cleared in the same update, since the form is drawn only where no account is.
   */
  private readonly startNew = () => this.props.actions.updateBilling({ selected: null, card: BILLING_CARDS.NEW });
  /**
   * Nothing is chosen while the form is open, so clearing `card` is enough to bring back the empty
   * pane.
   */
  private readonly closeForm = () => this.props.actions.updateBillingCard(null);
  private readonly closeCard = () => this.props.actions.updateBilling({ selected: null, card: null });

  /** One that only a search has found. */
  private readonly keep = (account: BillingAccount) => {
    // The check by ID keeps an account that the store already has from being added twice.
    if (!this.props.billing.data.some(hasId(account.ID))) this.props.actions.addBillingAccount(account);
  };

  /** Events tell the store what an account owes now, and not the pages of the list. */
  private readonly withNews = lruMemoize((accounts: BillingAccount[]) => (sections: readonly object[]) => {
    // The memo keeps one result, so the filter stays the same function until the store's accounts
    // change, and a new function then tells that the list has to be worked out again.
    const now = new Map(accounts.map((account) => [account.ID, account]));
    // The old groups are flattened first, because a new TOTAL can move an account to the other
    // one.
    const listed = (sections as Section<BillingAccount>[]).flatMap(({ data }) => data);
    // An account listed with a TOTAL of 500 that the store now has at 0 goes from "Outstanding
    // Balance" to "Clean Balance". One that the store lacks stays as it was listed. Accounts that
    // only the store has aren't added here.
    return Object.values(listed.map((account) => now.get(account.ID) ?? account).reduce(addToGroup, {})).map(toSection);
  });

  override render() {
    return (
      <BackgroundScreen>
        <ActionBar
          sliceName="billing"
          placeholder="Search for a billing account by name, phone, or email"
          renderRightAccessory={() => <SquareButton white icon="plus" label="Add account" onPress={this.startNew} />}
        />
        <Sides>
          <Sidebar<BillingAccount>
            sliceName="billing"
            route="billing/bulk"
            section
            useListData
            sectionReduce={addToGroup}
            sectionMap={toSection}
            filterData={this.withNews(this.props.billing.data)}
            renderHeader={renderCountedHeader}
            renderItem={({ NAME, TOTAL }, color) => (
              <SideRow color={color} title={NAME} amount={toDollars(TOTAL, true)} />
            )}
            onClickSoft={this.keep}
          />
          <PageContent<BillingAccount>
            sliceName="billing"
            scrollEnabled
            renderElement={(bill, view) => <BillingCard bill={bill} scrollRef={view} onBack={this.closeCard} />}
            renderEmpty={this.renderEmpty}
          />
        </Sides>
      </BackgroundScreen>
    );
  }

  private readonly renderEmpty = () =>
    this.props.billing.card === BILLING_CARDS.NEW ? (
      <FormPane onBack={this.closeForm}>
        <EditBillingCard onClose={this.closeForm} />
      </FormPane>
    ) : (
      <EmptyPane
        title="Billing Accounts"
        text="Create an account companies or organizations can bill from."
        picture={require("../../../assets/images/customers/billing.png")}
      >
        <TaveButton onPress={this.startNew}>New Billing Account</TaveButton>
      </EmptyPane>
    );
}

/**
 * The title is also the key of the group. A TOTAL of 0 or below counts as clean.
 */
const titleOf = ({ TOTAL }: BillingAccount) => (TOTAL > 0 ? "Outstanding Balance" : "Clean Balance");

/**
 * The first account can speak for the whole group: `addToGroup` never makes an empty one, and puts
 * accounts together only if their titles match.
 */
const toSection = (data: BillingAccount[]) => ({ title: titleOf(data[0]!), data });

/**
 * Copies the groups and the list it extends, so the `{}` that a reduce starts from is never
 * changed. Accounts keep their order within a group.
 */
const addToGroup = (groups: Record<string, BillingAccount[]>, account: BillingAccount) => ({
  ...groups,
  [titleOf(account)]: [...(groups[titleOf(account)] ?? []), account],
});

export default setupReduxConnection(["billing"])(BillingScreen);
