/*
 * Shows one store bank and leads through its day: open the drawers, close the bank, close the
 * drawers, enter the deposit. The card loads the bank itself, and its dialogs get syncState to
 * load it again after a change, so all that is drawn comes from loading.value. The checklists load
 * separately, and their runs arrive as props; until they are there, a bank that depends on them
 * can't be closed. The list of things to do and the buttons are both worked out anew from the bank
 * on each render.
 */
import { Component, createRef, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import type { ChecklistInstance } from "@/records/checklists";
import type { StoreBank } from "@/records/staff";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { TextLink } from "@/ui/buttons/TextLink";
import { Loading, NotLoaded, OutOfDate } from "@/ui/lists/Loading";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { TipBucketModal } from "../cash/buckets/TipBucketModal";
import { dollars, openedAt } from "../cash/cashFigures";
import type { CashProps } from "../cash/dialogs/CashDialog";
import { CloseModal } from "../cash/dialogs/CloseModal";
import { EventModal } from "../cash/dialogs/EventModal";
import { OpenModal } from "../cash/dialogs/OpenModal";
import { cardStyles } from "../cash/FlexTextRow";
import { dialogStyles } from "../common/StaffDialog";
import { checklistsOf, findOpenRun, nameOf, unclosedOf, unopenedOf } from "./bankFigures";
import { BankDepositModal, CloseBankModal } from "./bankModals";
import { CashFlow } from "./CashFlow";
import { DrawerRow } from "./DrawerRow";

/**
 * Only the ID is taken from the item; the figures come from the card's own load.
 */
interface Props extends CashProps {
  /** A card stays with one bank. */
  item: Pick<StoreBank, "ID">;
  runs: ChecklistInstance[];
  /** Changes whenever the screen comes into view again. */
  visit: number;
  onBack: () => void;
  onShowDrawer: (ID: number) => void;
  onShowChecklists: () => void;
}

/** A store bank: what is still to do, its cash flow and its drawers. */
export class BankCard extends Component<Props> {
  /**
   * The dialogs stay mounted and are opened through these refs. Given a drawer, an event or an
   * amount, they are opened for that one; the buttons for a new event pass just its direction.
   */
  private readonly event = createRef<EventModal>();
  private readonly opening = createRef<OpenModal>();
  private readonly closing = createRef<CloseModal>();
  private readonly tips = createRef<TipBucketModal>();
  private readonly closingBank = createRef<CloseBankModal>();
  private readonly deposit = createRef<BankDepositModal>();
  /**
   * Must stand before syncState, which takes its load function when the fields are set up.
   */
  private readonly loading = new Loading(this, () => this.fetchBank());
  /**
   * One function for the card's whole life, shared by mounting, new visits and the dialogs.
   */
  private readonly syncState = this.loading.load;
  /** Events keep them current once they are there. */
  private readonly checklists = new Loading(this, async () => {
    // The runs reach the card through its props. The true that follows only marks them as loaded,
    // which is what waitsForRuns looks at.
    await this.props.actions.loadChecklists();
    return true;
  });

  override componentDidMount() {
    this.syncState();
  }

  override componentDidUpdate({ visit }: Props) {
    // A change of item alone loads nothing, so another bank needs a card of its own.
    if (visit !== this.props.visit) this.syncState();
  }

  private async fetchBank(): Promise<StoreBank> {
    const bank = await this.props.actions.loadStoreBank(this.props.item.ID);
    // Not awaited, so the bank is shown while its checklists are still on their way. They are
    // asked for only where they matter: a closed bank whose drawers are all closed needs none, nor
    // does one that depends on no checklist. Once loaded, they aren't asked for again.
    if (this.waitsForRuns(bank)) this.checklists.load();
    return bank;
  }

  /** Without the runs, a checklist that isn't done would count as done. */
  private waitsForRuns = (bank: StoreBank) =>
    !this.checklists.value && checklistsOf(bank).length > 0 && (bank.DATE_CLOSE == null || unclosedOf(bank).length > 0);

  override render() {
    const { runs, settings, actions, onBack, onShowDrawer } = this.props;
    const bank = this.loading.value;
    // Holds until the first load succeeds. After that the old bank stays in view, and OutOfDate
    // gets the same loading to report on.
    if (!bank) return <NotLoaded loading={this.loading} what="The bank" onBack={onBack} />;
    // The run that still holds the bank up, if there is one. It takes the place of closing drawers
    // in the list and blocks the closing of the bank.
    const openRun = findOpenRun(bank, runs);
    // What the dialogs and the drawer rows share; syncState lets them refresh this card.
    const dialog = { settings, actions, syncState: this.syncState };
    return (
      <View style={cardStyles.card}>
        <View style={styles.title}>
          <TextLink inRow style={styles.back} onPress={onBack}>
            Back
          </TextLink>
          <TaveText style={cardStyles.title}>{openedAt(bank.DATE_OPEN, "M/D/YYYY")}</TaveText>
        </View>
        <OutOfDate loading={this.loading} what="The bank" />
        {this.renderActions(bank, openRun)}
        {this.renderButtons(bank, !openRun)}
        <Section title="Cash Flow">
          <CashFlow
            bank={bank}
            onEditOpening={(drawer) => this.opening.current?.open(drawer)}
            onEditClosing={(drawer) => this.closing.current?.open(drawer)}
            onEditEvent={(event) => this.event.current?.open(event.AMOUNT >= 0, event)}
            onEditDeposit={() => this.deposit.current?.open(dollars(bank.AMOUNT_DEPOSIT))}
          />
        </Section>
        <Section title="Cash Drawers">
          {bank.cashDrawers.map((drawer) => (
            <DrawerRow key={drawer.ID} drawer={drawer} onShow={() => onShowDrawer(drawer.ID)} {...dialog} />
          ))}
        </Section>
        <EventModal ref={this.event} {...dialog} bankInstance={bank} />
        <OpenModal ref={this.opening} {...dialog} />
        <CloseModal ref={this.closing} {...dialog} />
        <TipBucketModal ref={this.tips} actions={actions} bank={bank} />
        <CloseBankModal ref={this.closingBank} {...dialog} item={bank} />
        <BankDepositModal ref={this.deposit} {...dialog} item={bank} />
      </View>
    );
  }

  /**
   * The steps that are due now, in their order. An empty list leaves the section out.
   */
  private listToDos(bank: StoreBank, openRun: ChecklistInstance | undefined): ToDo[] {
    const [unopened, unclosed] = [unopenedOf(bank), unclosedOf(bank)];
    // An open run comes before closing drawers but after opening them: while a drawer is unopened,
    // the drawer steps below are listed instead.
    if (openRun && !unopened.length && unclosed.length) {
      return [{ key: "checklist", label: `Complete ${openRun.CHECKLIST.NAME}`, onPress: this.props.onShowChecklists }];
    }
    // Makes a step for each drawer, such as "Open Front". The verb is part of the key, so opening
    // and closing steps can't clash in one list.
    const forEach = (
      verb: string,
      drawers: StoreBank["cashDrawers"],
      dialog: { current: OpenModal | CloseModal | null },
    ) =>
      drawers.map((drawer) => ({
        key: `${verb} ${drawer.ID}`,
        label: `${verb} ${nameOf(drawer)}`,
        // The ref is read on the press, since on the first render the dialog isn't mounted yet.
        onPress: () => dialog.current?.open(drawer),
      }));
    const toOpen = forEach("Open", unopened, this.opening);
    // The drawers of an open bank aren't listed for closing; that starts once the bank is closed.
    if (bank.DATE_CLOSE == null) return toOpen;
    // The deposit comes last: while a drawer is unclosed, closing it is listed instead, and after
    // a deposit nothing more is asked for. With two drawers unclosed there are two "Close" steps
    // and no "Enter Deposit".
    if (unclosed.length || bank.AMOUNT_DEPOSIT) return [...toOpen, ...forEach("Close", unclosed, this.closing)];
    return [...toOpen, { key: "deposit", label: "Enter Deposit", onPress: () => this.deposit.current?.open() }];
  }

  private renderActions(bank: StoreBank, openRun: ChecklistInstance | undefined) {
    const toDos = this.listToDos(bank, openRun);
    if (!toDos.length) return null;
    return (
      <Section title="To Do">
        {toDos.map(({ key, label, onPress }) => (
          <TaveButton key={key} textStyle={styles.toDo} onPress={onPress}>
            {label}
          </TaveButton>
        ))}
      </Section>
    );
  }

  /**
   * dependentsFulfilled means that no open run was found, which says nothing while the runs are
   * still missing; waits covers that time.
   */
  private renderButtons(bank: StoreBank, dependentsFulfilled: boolean) {
    const look = { flex: true, containerStyle: dialogStyles.button };
    // An unopened drawer or a closed bank hides the button altogether, whereas checklists only
    // disable it.
    const canClose = bank.DATE_CLOSE == null && !unopenedOf(bank).length;
    // While this holds the button reads "Close Bank" but is disabled, and the line below it tells
    // what it waits for and lets the user try again.
    const waits = this.waitsForRuns(bank);
    return (
      <Section title="Actions">
        <View style={styles.buttons}>
          <TaveButton alt {...look} onPress={() => this.event.current?.open(true)}>
            Pay In
          </TaveButton>
          <TaveButton alt {...look} onPress={() => this.event.current?.open(false)}>
            Pay Out
          </TaveButton>
        </View>
        <View style={styles.buttons}>
          <TaveButton alt {...look} onPress={() => this.tips.current?.open()}>
            Tip Pay In
          </TaveButton>
          {canClose && (
            <TaveButton
              {...look}
              disabled={!dependentsFulfilled || waits}
              onPress={() => this.closingBank.current?.open()}
            >
              {dependentsFulfilled ? "Close Bank" : "Cannot Close"}
            </TaveButton>
          )}
        </View>
        {canClose && waits && <NotLoaded loading={this.checklists} what="The checklists that it waits for" />}
      </Section>
    );
  }
}

/**
 * The key has to differ between the steps of one list, as React tells the buttons apart by it.
 */
interface ToDo {
  key: string;
  label: string;
  onPress: () => void;
}

const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <View style={styles.section}>
    <TaveText>{title}</TaveText>
    {children}
  </View>
);

/**
 * The back link is taken out of the flow, so the date stays centred in the whole width.
 */
const styles = StyleSheet.create({
  title: { alignItems: "center", justifyContent: "center" },
  back: { position: "absolute", left: 0 },
  section: { gap: SPACE.M },
  toDo: { flexShrink: 1 },
  buttons: { flexDirection: "row", gap: SPACE.M },
});
