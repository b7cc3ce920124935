/*
 * Loads one drawer by its `ID` and shows its figures, its events and the actions that its state
 * permits. The `drawer` prop supplies just the `ID` and a count of events by which news is
 * noticed; everything drawn comes from `loading.value`. Buttons and event lines open the dialogs
 * through refs, and each dialog receives `fetchDrawer` as `syncState` to have the card loaded
 * again. An open drawer offers pay in, pay out and closing, a closed one verification and printing
 * where the setting and the device allow them.
 */
import { Component, createRef } from "react";
import { View } from "react-native";
import { deviceHasPrinter } from "@/devices/printing/print";
import { printEODReport } from "@/devices/printing/printReports";
import { locationSetting } from "@/records/settings";
import type { CashDrawer } from "@/records/staff";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { TextLink } from "@/ui/buttons/TextLink";
import { Loading, NotLoaded, OutOfDate } from "@/ui/lists/Loading";
import { TaveText } from "@/ui/text/TaveText";
import { ignore } from "@/values/ignore";
import { toDollars } from "@/values/money";
import { dialogStyles } from "../common/StaffDialog";
import { by, cashSalesOf, depositOf, describeEvent, dollars, expectedIn, less, openedAt, totalOf } from "./cashFigures";
import type { CashProps } from "./dialogs/CashDialog";
import { CloseModal } from "./dialogs/CloseModal";
import { EventModal } from "./dialogs/EventModal";
import { OpenModal } from "./dialogs/OpenModal";
import { VerifyModal } from "./dialogs/VerifyModal";
import { cardStyles, FlexTextRow } from "./FlexTextRow";

interface Props extends CashProps {
  /** As the list holds it. A card stays with one drawer. */
  drawer: Pick<CashDrawer, "ID" | "PAYINS">;
  /** Changes whenever the screen comes into view again. */
  visit: number;
  onBack: () => void;
}

/** A register's drawer: what should be in it, what went in and out, and all that can be done with it. */
export class CashDrawerCard extends Component<Props> {
  /**
   * The dialogs are rendered only along with a loaded drawer, so these refs are null before that.
   */
  private readonly event = createRef<EventModal>();
  private readonly opening = createRef<OpenModal>();
  private readonly closing = createRef<CloseModal>();
  private readonly verifying = createRef<VerifyModal>();
  /**
   * The function reads the props when it runs, so each load uses the current actions and `ID`.
   */
  private readonly loading = new Loading(this, () => this.props.actions.loadCashDrawer(this.props.drawer.ID));
  /**
   * One function for mounting, updates and the dialogs. It is taken off its object, so `load` has
   * to work without being called on `loading`, and this field has to come after the one above.
   */
  private readonly fetchDrawer = this.loading.load;

  override componentDidMount() {
    this.fetchDrawer();
  }

  override componentDidUpdate(before: Props) {
    const { visit, drawer } = this.props;
    // A drawer that isn't there and one without `PAYINS` both count as 0.
    const count = (of: Props["drawer"] | null) => of?.PAYINS?.length ?? 0;
    // An event is new if the list now has more of them than before this update and more than the
    // loaded copy. The first condition keeps unrelated updates from fetching again and again; the
    // second skips an event that the card has fetched already. With 2 before, 2 loaded and 3 now,
    // it fetches; with 3 loaded, it doesn't. Before the first load there is nothing to compare.
    const hasNewEvent = this.loading.value && count(drawer) > Math.max(count(before.drawer), count(this.loading.value));
    // A new visit fetches in any case, even if no drawer has been loaded so far.
    if (visit !== before.visit || hasNewEvent) this.fetchDrawer();
  }

  private readonly print = () => {
    // Can't be empty here, because the print button is drawn only with a loaded drawer.
    const drawer = this.loading.value!;
    // Uses the same helpers as `listFigures`, so that the paper and the card show the same sums. A
    // failed print is swallowed and changes nothing on the card.
    printEODReport(drawer, totalOf(drawer.PAYINS), cashSalesOf(drawer), expectedIn(drawer)).catch(ignore);
  };

  override render() {
    const { settings, actions, onBack } = this.props;
    const drawer = this.loading.value;
    // Stands in for the whole card, dialogs included, until there is a drawer.
    if (!drawer) return <NotLoaded loading={this.loading} what="The drawer" onBack={onBack} />;
    const isClosed = drawer.DATE_CLOSE != null;
    // Settings are compared as text, so only "1" turns verification on. A drawer has to be closed
    // first, since the verified amount is set against the closing amount.
    const verifies = isClosed && locationSetting(settings, "CASH_DRAWER_VERIFICATION_ENABLED") === "1";
    const dialog = { settings, actions, syncState: this.fetchDrawer };
    return (
      <View style={cardStyles.card}>
        <TextLink onPress={onBack}>Back</TextLink>
        <View>
          <TaveText style={cardStyles.title}>{openedAt(drawer.DATE_OPEN, "MMMM Do, YYYY")}</TaveText>
          {drawer.DEVICE_NAME ? <TaveText style={cardStyles.quiet}>{drawer.DEVICE_NAME}</TaveText> : null}
        </View>
        <OutOfDate loading={this.loading} what="The drawer" />
        {!isClosed && this.renderButtons(drawer)}
        <View>
          {listFigures(drawer, verifies).map(([label, value, bold]) => (
            <FlexTextRow key={label} borderBottom label={label} value={value} bold={bold} />
          ))}
        </View>
        {verifies && (
          <TaveButton containerStyle={cardStyles.centered} onPress={() => this.verifying.current?.open(drawer)}>
            {drawer.DATE_VERIFIED ? "Re-Verify Amount" : "Verify Amount"}
          </TaveButton>
        )}
        {this.renderEvents(drawer)}
        {isClosed && deviceHasPrinter() && (
          <TaveButton alt containerStyle={cardStyles.centered} onPress={this.print}>
            Print Report
          </TaveButton>
        )}
        <EventModal ref={this.event} {...dialog} drawer={drawer} />
        <OpenModal ref={this.opening} {...dialog} />
        <CloseModal ref={this.closing} {...dialog} />
        <VerifyModal ref={this.verifying} {...dialog} />
      </View>
    );
  }

  /**
   * The dialog for events gets the drawer as a prop in `render`, while the one for closing is
   * handed it at the moment of the press.
   */
  private renderButtons(drawer: CashDrawer) {
    const look = { flex: true, containerStyle: dialogStyles.button };
    return (
      <View style={dialogStyles.buttons}>
        <TaveButton alt {...look} onPress={() => this.event.current?.open(true)}>
          Pay in
        </TaveButton>
        <TaveButton alt {...look} onPress={() => this.event.current?.open(false)}>
          Pay out
        </TaveButton>
        <TaveButton {...look} onPress={() => this.closing.current?.open(drawer)}>
          Close drawer
        </TaveButton>
      </View>
    );
  }

  /**
   * Lists the opening first, then the events in the order they came, and the closing last if there
   * was one. Each line's button opens the dialog that made the entry, now filled with it. For an
   * event the sign picks the kind: an `AMOUNT` of -500 opens as a pay out, 500 as a pay in.
   */
  private renderEvents(drawer: CashDrawer) {
    return (
      <View>
        <TaveText style={cardStyles.heading}>Events:</TaveText>
        <FlexTextRow
          borderBottom
          label={`Drawer opened${by(drawer.OPEN_EMPLOYEE_NAME)}`}
          value={dollars(drawer.AMOUNT_OPEN)}
          onButtonPress={() => this.opening.current?.open(drawer)}
        />
        {drawer.PAYINS?.map((event) => (
          <FlexTextRow
            key={event.ID}
            borderBottom
            label={describeEvent(event, event.FULL_NAME)}
            value={dollars(event.AMOUNT)}
            onButtonPress={() => this.event.current?.open(event.AMOUNT > 0, event)}
          />
        ))}
        {drawer.DATE_CLOSE != null && (
          <FlexTextRow
            borderBottom
            label={`Drawer closed${by(drawer.CLOSE_EMPLOYEE_NAME)}`}
            value={dollars(drawer.AMOUNT_CLOSE)}
            onButtonPress={() => this.closing.current?.open(drawer)}
          />
        )}
      </View>
    );
  }
}

/**
 * The label is also the React key of its line, so no two figures of one list may share it.
 */
type Figure = [label: string, value: string, bold?: boolean];

/**
 * The list grows with the drawer's state: 6 figures while it is open, 9 once it is closed, and 11
 * if it is to be verified.
 */
function listFigures(drawer: CashDrawer, verifies: boolean): Figure[] {
  const { AMOUNT_OPEN, AMOUNT_CLOSE, CASH_REMAINING, AMOUNT_VERIFIED } = drawer;
  // Worked out up front because its place differs: last for an open drawer, but after the closing
  // figures and just before "Deposit Amount" for a closed one, where expected and actual deposit
  // can be compared.
  const deposit: Figure = ["Expected Deposit Amount", dollars(depositOf(drawer)), true];
  const figures: Figure[] = [
    ["Started", openedAt(drawer.DATE_OPEN, "h:mma")],
    ["Starting Cash", `$${toDollars(AMOUNT_OPEN)}`, true],
    ["Paid In/Out", dollars(totalOf(drawer.PAYINS))],
    ["Cash Sales", `$${toDollars(cashSalesOf(drawer))}`],
    ["Expected in Drawer", `$${toDollars(expectedIn(drawer))}`, true],
  ];
  if (drawer.DATE_CLOSE == null) return [...figures, deposit];
  figures.push(["Close Amount", dollars(AMOUNT_CLOSE), true], ["Cash Remaining", dollars(CASH_REMAINING)], deposit);
  figures.push(["Deposit Amount", dollars(less(AMOUNT_CLOSE, CASH_REMAINING))]);
  if (!verifies) return figures;
  // The date decides, not the amount. A drawer verified at 0 therefore shows an amount, and one
  // that wasn't verified shows no difference that could be mistaken for a result.
  const verified = (amount: number | null | undefined) => (drawer.DATE_VERIFIED ? dollars(amount) : "Not Verified");
  return [
    ...figures,
    ["Verified Amount", verified(AMOUNT_VERIFIED)],
    ["Verified Difference", verified(less(AMOUNT_VERIFIED, AMOUNT_CLOSE))],
  ];
}
