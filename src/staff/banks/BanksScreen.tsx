/*
 * Lists the store banks beside the card of the chosen one. Which bank is chosen lives in the
 * store's bank slice, so the card and the empty pane change by updating that slice and not by
 * passing state around. A drawer is opened the same way, through the cash slice, before moving to
 * its own screen. The card gets the chosen row but loads the details itself, and the visit number
 * tells it to do so again.
 */
import type { DrawerScreenProps } from "@react-navigation/drawer";
import { createRef } from "react";
import { StyleSheet } from "react-native";
import type { DrawerRoutes } from "@/records/routes";
import type { StoreBank } from "@/records/staff";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { WHITE } from "@/ui/colors";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { EmptyPane } from "@/ui/lists/EmptyPane";
import { PageContent } from "@/ui/lists/PageContent";
import { Sidebar } from "@/ui/lists/Sidebar";
import { SideRow } from "@/ui/lists/SideRow";
import { TaveText } from "@/ui/text/TaveText";
import { ignore } from "@/values/ignore";
import { dollars, openedAt } from "../cash/cashFigures";
import { PagedScreen } from "../common/PagedScreen";
import { BankCard } from "./BankCard";
import { calculateDepositDifferential, getBankStatus, getDepositDifferentialColor } from "./bankFigures";
import { OpenBankModal } from "./bankModals";

/**
 * The runs and settings are picked for the card and the dialogs; the bank slice holds the rows and
 * the choice.
 */
const pick = ({ bank, checklists, shop }: RootState) => ({ bank, runs: checklists.data, settings: shop.settings });

type Props = ReturnType<typeof pick> & WithActions & DrawerScreenProps<DrawerRoutes, "Banks">;

/** The location's cash, a bank for each working day. */
class BanksScreen extends PagedScreen<StoreBank, Props> {
  /**
   * The dialog for a new bank sits beside the page and not in the empty pane, so it stays mounted
   * when the pane gives way to a card.
   */
  private readonly opening = createRef<OpenBankModal>();

  /**
   * Null takes the choice back, as the card's Back link does.
   */
  private select(selected: number | null) {
    this.props.actions.updateSlice({ bank: { selected } });
  }

  /**
   * An arrow field, so it can be handed to the card as it is and still find the props.
   */
  private readonly showDrawer = (selected: number) => {
    // The drawer is chosen before the move, so that the choice is already in the store when the
    // other screen comes up. The route carries backTo, which names this screen.
    this.props.actions.updateSlice({ cash: { selected } });
    this.props.navigation.navigate("Cash", { backTo: "Banks" });
  };

  override render() {
    const { bank, runs, settings, actions, navigation } = this.props;
    // One bank at most: the page gets it as a list of one, or an empty list that calls for
    // renderEmpty.
    const shown = this.findShown(bank);
    return (
      <BackgroundScreen sides>
        <Sidebar<StoreBank>
          header="Banks"
          sliceName="bank"
          route="storebanks/v2/bulk"
          followsRows
          renderItem={renderRow}
          onRefresh={actions.loadStoreBanksData}
        />
        <PageContent<StoreBank>
          sliceName="bank"
          scrollEnabled
          data={shown ? [shown] : []}
          renderEmpty={this.renderEmpty}
          renderElement={(item) => (
            <BankCard
              {...{ item, runs, settings, actions }}
              visit={this.visit}
              onBack={() => this.select(null)}
              onShowDrawer={this.showDrawer}
              onShowChecklists={() => navigation.navigate("Checklists")}
            />
          )}
        />
        <OpenBankModal
          ref={this.opening}
          settings={settings}
          actions={actions}
          syncState={() => actions.loadStoreBanksData().catch(ignore)}
        />
      </BackgroundScreen>
    );
  }

  /**
   * One button for two cases, so that a new bank isn't offered while an open one is among the
   * rows.
   */
  private readonly renderEmpty = () => {
    // Looks through the loaded rows and takes the first without a closing date; the loose
    // comparison counts a missing date as open too. If two were open, the button would lead to the
    // one listed first.
    const open = this.props.bank.data.find(({ DATE_CLOSE }) => DATE_CLOSE == null);
    return (
      <EmptyPane
        title="Store Banks"
        text="Track cash in & out flows throughout the day."
        picture={require("../../../assets/images/empty/cash.png")}
      >
        <TaveButton onPress={() => (open ? this.select(open.ID) : this.opening.current?.open())}>
          {open ? "Show Open Bank" : "New Bank"}
        </TaveButton>
      </EmptyPane>
    );
  };
}

export default setupReduxConnection(pick)(BanksScreen);

/**
 * Needs nothing from the screen, so it stands outside the class and is the same function on each
 * render.
 */
function renderRow(bank: StoreBank, color: string, _index: number, isSelected: boolean) {
  // Null means that there is no difference to speak of yet and leaves the amount out. A difference
  // of 0 is still shown, since it tells that the deposit matches. A negative one means too little
  // was deposited and gets the style for a shortfall as well.
  const differential = calculateDepositDifferential(bank);
  return (
    <SideRow
      title={openedAt(bank.DATE_OPEN, "MMMM Do, YYYY")}
      color={color}
      detail={
        <>
          {getBankStatus(bank)}
          {differential !== null && (
            <>
              {" - "}
              <TaveText
                style={[
                  styles.differential,
                  { color: getDepositDifferentialColor(differential, isSelected) },
                  differential < 0 && styles.short,
                ]}
              >
                {dollars(differential)}
              </TaveText>
            </>
          )}
        </>
      }
    />
  );
}

const styles = StyleSheet.create({
  differential: { fontSize: 16, fontWeight: "600" },
  // Red can't be read on the chosen row's colour.
  short: { paddingHorizontal: 2, borderRadius: 4, backgroundColor: WHITE },
});
