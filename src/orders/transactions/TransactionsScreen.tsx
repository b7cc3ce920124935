/*
 * Lists the past tickets by day beside the one selected, with a search bar and a filter above.
 * Bar, list and pane are joined by the name of the slice `transaction` rather than by props, and
 * the filter writes to that slice too. Where the location asks for a PIN, `isValidating` starts as
 * true and is handed to the list and the pane until the PIN is accepted. The screen is mounted
 * only while it has focus, so that each visit starts from there.
 */
import { useIsFocused } from "@react-navigation/native";
import { createSelector } from "@reduxjs/toolkit";
import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet } from "react-native";
import { shallowEqual } from "react-redux";
import { leaveScreen } from "@/access/leaveScreen";
import { UserPinModal } from "@/access/UserPinModal";
import { locationSetting } from "@/records/settings";
import { awaitsCapture, type TicketRecord } from "@/records/tickets";
import { getContentContainer } from "@/running";
import type { Section } from "@/store/listSlice";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { FloatingButton } from "@/ui/buttons/FloatingButton";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { Sides } from "@/ui/layout/Sides";
import { ActionBar } from "@/ui/lists/ActionBar";
import { EmptyPane } from "@/ui/lists/EmptyPane";
import { PageContent } from "@/ui/lists/PageContent";
import { Sidebar } from "@/ui/lists/Sidebar";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { Ticket } from "../ticketView/Ticket";
import TransactionFilter from "./TransactionFilter";
import { TransactionRow } from "./TransactionRow";
import { UncapturedTicketsModal } from "./UncapturedTicketsModal";

/** The same list as long as events are about other tickets. */
const pickUncaptured = createSelector(
  [({ tickets }: RootState) => tickets.data],
  (open) => open.filter(awaitsCapture),
  {
    memoizeOptions: { resultEqualityCheck: shallowEqual },
  },
);

/**
 * Both values stay equal between unrelated store changes, so the screen isn't rendered for them.
 * For the list this depends on the selector giving back its earlier array when the entries are the
 * same objects, since `filter` makes a new one at each run.
 */
const pick = (state: RootState) => ({
  uncaptured: pickUncaptured(state),
  asksForPin: locationSetting(state.shop.settings, "PIN_PROTECT_TRANSACTIONS") === "1",
});

/** The location's past tickets, day by day, and the way to those whose cards are still to be charged. */
class TransactionsScreen extends Component<ReturnType<typeof pick> & WithActions, { isValidating: boolean }> {
  /**
   * Read once, at mounting: a setting that changes during the visit neither locks nor unlocks the
   * list that is open.
   */
  override state = { isValidating: this.props.asksForPin };
  private readonly pin = createRef<UserPinModal>();
  private readonly filter = createRef<ComponentRef<typeof TransactionFilter>>();
  private readonly uncaptured = createRef<UncapturedTicketsModal>();

  /**
   * The first question waits for mounting, because the ref to the PIN dialog is empty before that.
   */
  override componentDidMount() {
    this.checkPinProtection();
  }

  /**
   * Serves both the mounting and the Unlock button, and does nothing once unlocked. Only the
   * callback for an accepted PIN clears `isValidating`; a dialog that is merely closed leaves
   * everything locked.
   */
  private readonly checkPinProtection = () => {
    if (!this.state.isValidating) return;
    this.pin.current?.open(
      () => this.setState({ isValidating: false }),
      ["TICKET_FULL", "SALES_FULL"],
      "You do not have permission to view transactions.",
    );
  };

  private readonly openUncaptured = () => this.uncaptured.current?.open();

  /**
   * The ref is read at the tap, as it is still empty during the first render.
   */
  private readonly renderFilterButton = () => (
    <SquareButton white icon="filter" label="Filter" onPress={() => this.filter.current?.open()} />
  );

  /** The question for the PIN may have been closed, or not have reached the back office: it can be asked for again. */
  private readonly renderEmpty = () => (
    <EmptyPane
      title="Select a Transaction"
      text="Search past transactions"
      picture={require("../../../assets/images/ticket/transactions.png")}
    >
      {this.state.isValidating && <TaveButton onPress={this.checkPinProtection}>Unlock</TaveButton>}
    </EmptyPane>
  );

  override render() {
    const { uncaptured } = this.props;
    const { isValidating } = this.state;
    // The button for uncaptured tickets is held back along with the list, as it would tell their
    // number before the PIN. `UntilLock` depends on the setting and not on `isValidating`, so it
    // stays mounted after the PIN is accepted.
    return (
      <BackgroundScreen>
        <ActionBar
          sliceName="transaction"
          placeholder="Search by customer name, last 4 digits of the card, ticket #, or $ amount"
          renderRightAccessory={this.renderFilterButton}
        />
        <Sides>
          <Sidebar<TicketRecord>
            sliceName="transaction"
            route="tickets/filter"
            reverseData
            section
            sectionReduce={addToDay}
            sectionMap={toSection}
            renderHeader={({ title }) => <TaveText style={styles.day}>{title}</TaveText>}
            renderItem={(ticket, color) => <TransactionRow ticket={ticket} color={color} />}
            isValidating={isValidating}
            footer={
              uncaptured.length > 0 &&
              !isValidating && (
                <FloatingButton
                  dot
                  text={`Uncaptured Tickets (${uncaptured.length})`}
                  onPress={this.openUncaptured}
                  style={styles.uncaptured}
                />
              )
            }
          />
          <PageContent<TicketRecord>
            sliceName="transaction"
            section
            scrollEnabled
            isValidating={isValidating}
            renderElement={renderTicket}
            renderEmpty={this.renderEmpty}
          />
        </Sides>
        {this.props.asksForPin && <UntilLock end={leaveScreen} />}
        <UserPinModal ref={this.pin} backdropPressToClose={false} onPinFailed={leave} />
        <TransactionFilter ref={this.filter} />
        <UncapturedTicketsModal ref={this.uncaptured} tickets={uncaptured} />
      </BackgroundScreen>
    );
  }
}

/**
 * Where a failed PIN leads: back to the register, away from the locked list.
 */
const leave = () => getContentContainer()?.navigate("Main", { screen: "Register" });

/** Every page sorts all tickets into their days anew, thousands of them: no date is written out here. */
function addToDay(days: Record<string, TicketRecord[]>, ticket: TicketRecord) {
  // The key only groups and is not shown. Its month counts from 0, so 5 March 2024 gives
  // "2024/2/5". With slashes in them, the keys stay in the order in which the days first turn up,
  // which plain numbers as keys would not.
  const date = new Date(ticket.DATE_CREATED);
  const day = `${date.getFullYear()}/${date.getMonth()}/${date.getDate()}`;
  // The groups are filled in place and the same object is returned, since copying it for each
  // ticket would be slow in a long list.
  days[day] ??= [];
  days[day].push(ticket);
  return days;
}

/**
 * All tickets of a group share their day, so the first one gives the title. `addToDay` makes a
 * group only to put a ticket in; an empty one would be titled with today's date.
 */
const toSection = (data: TicketRecord[]): Section<TicketRecord> => ({
  title: dayjs(data[0]?.DATE_CREATED).format("MM/DD/YY"),
  data,
});

/**
 * Kept outside the class, so that the pane gets the same function at every render.
 */
const renderTicket = (ticket: TicketRecord) => <Ticket ticket={ticket} />;

const styles = StyleSheet.create({
  day: { fontSize: 18 },
  // Under the list: over the ticket, it would lie on its buttons.
  uncaptured: { margin: SPACE.S, paddingHorizontal: SPACE.M, boxShadow: "none" },
});

/**
 * Connected once, here: doing it inside a render would make a new component type each time and
 * mount the screen anew.
 */
const Screen = setupReduxConnection(pick)(TransactionsScreen);

/** Every visit begins anew: locked where it has to be, and with the latest tickets. */
export default function Transactions() {
  // Losing focus unmounts the screen along with its dialogs and its unlocked state, so coming back
  // asks for the PIN again where the setting is on.
  return useIsFocused() ? <Screen /> : null;
}
