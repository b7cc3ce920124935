/*
 * Sets a side list next to a pane for three tabs: drawers, drivers' banks and tip buckets. The
 * first two share the records of the `cash` slice and are told apart by `EMPLOYEE_ID`, while the
 * buckets come from `management`. The tab is state of the screen, but the selection is kept in the
 * store under `cash.selected`. A route param `backTo` marks a visit from another screen: it
 * switches to the drawers, lets a drawer be shown that isn't in the list, and makes "Back" on its
 * card return there.
 */
import type { DrawerScreenProps } from "@react-navigation/drawer";
import { createRef } from "react";
import { StyleSheet } from "react-native";
import type { DrawerRoutes } from "@/records/routes";
import { locationSetting } from "@/records/settings";
import type { CashDrawer, TipBucket } from "@/records/staff";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { EmptyPane } from "@/ui/lists/EmptyPane";
import { PageContent } from "@/ui/lists/PageContent";
import { Sidebar } from "@/ui/lists/Sidebar";
import { SideRow } from "@/ui/lists/SideRow";
import { SideToggle } from "@/ui/lists/SideToggle";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { ignore } from "@/values/ignore";
import { PagedScreen } from "../common/PagedScreen";
import { TipBucketCard } from "./buckets/TipBucketCard";
import { TipBucketModal } from "./buckets/TipBucketModal";
import { CashDrawerCard } from "./CashDrawerCard";
import { CashEmployeeCard } from "./CashEmployeeCard";
import { dollars, less, openedAt } from "./cashFigures";
import { OpenModal } from "./dialogs/OpenModal";

/**
 * `Props` is derived from this result, so a field added here is typed in the screen without
 * further work. `deviceID` is undefined while no device is known.
 */
const pick = ({ cash, management, shop }: RootState) => ({
  cash,
  tipBuckets: management.tipBuckets,
  settings: shop.settings,
  deviceID: shop.device?.ID,
});

type Props = ReturnType<typeof pick> & WithActions & DrawerScreenProps<DrawerRoutes, "Cash">;
type Step = "DRAWERS" | "DRIVERS" | "TIP_BUCKETS";

const STEPS: [Step, string][] = [
  ["DRAWERS", "Drawers"],
  ["DRIVERS", "Drivers"],
  ["TIP_BUCKETS", "Tip Buckets"],
];

/** The location's cash drawers, its drivers' banks and its tip buckets. */
class CashScreen extends PagedScreen<CashDrawer, Props, { selectedStep: Step }> {
  private readonly opening = createRef<OpenModal>();
  private readonly tips = createRef<TipBucketModal>();
  /**
   * The filter last handed out, with the tab and the buckets it was made for. The step "" matches
   * no tab, so the first call of `filterData` replaces this placeholder.
   */
  private rows = { step: "", buckets: [] as TipBucket[], filter: (list: readonly object[]) => list };

  override state = { selectedStep: "DRAWERS" as Step };

  /**
   * Acts only on the update in which `backTo` appears. If it went by the param alone, each later
   * update would force the drawers tab again, and the user couldn't choose another one.
   */
  override componentDidUpdate(before: Props) {
    if (this.backTo && !before.route.params?.backTo) this.setState({ selectedStep: "DRAWERS" });
  }

  /**
   * Clears the param, so that "Back" is an ordinary one on the next visit and a later `backTo` is
   * seen as new by `componentDidUpdate`.
   */
  protected override onLeave() {
    if (this.backTo) this.props.navigation.setParams({ backTo: undefined });
  }

  private get backTo() {
    return this.props.route.params?.backTo;
  }

  private readonly unselect = () => this.props.actions.updateSlice({ cash: { selected: null } });
  /**
   * Used by the drawer's card. A driver's card gets `unselect` directly and so stays on this
   * screen.
   */
  private readonly goBack = () => (this.backTo ? this.props.navigation.navigate(this.backTo) : this.unselect());

  /**
   * Searches only the drawers that are loaded in the slice, and passes over drivers' banks and
   * closed drawers.
   */
  private findOwnDrawer(): CashDrawer | undefined {
    const { cash, settings, deviceID } = this.props;
    // With "1" the drawer belongs to the location, so one without a `DEVICE_ID` matches and one
    // with the `DEVICE_ID` 4 doesn't. With "0" it has to carry this device's ID. Any other
    // setting, or an unknown device, leaves `owner` undefined; that matches nothing, because a
    // missing `DEVICE_ID` is turned into null before the comparison.
    const owner = { "1": null, "0": deviceID }[locationSetting(settings, "LOCATION_BASED_CASH_DRAWERS")];
    return cash.data.find(
      (drawer) => drawer.EMPLOYEE_ID == null && drawer.DATE_CLOSE == null && (drawer.DEVICE_ID ?? null) === owner,
    );
  }

  /** Shows this device's open drawer, or opens a new one. */
  private readonly goToDrawer = () => {
    const own = this.findOwnDrawer();
    // A selection made under "Tip Buckets" means nothing among the drawers.
    this.props.actions.updateSlice({ cash: { selected: own?.ID ?? null } });
    this.setState({ selectedStep: "DRAWERS" });
    // The search ran before the selection was changed, so the dialog opens only if there was no
    // open drawer to show.
    if (!own) this.opening.current?.open();
  };

  /** The same function while the tab lists the same: the side list asks for more with every new one. */
  private filterData() {
    const { selectedStep: step } = this.state;
    const { tipBuckets: buckets } = this.props;
    // For the buckets the given list is ignored, as they aren't part of the `cash` slice.
    // Otherwise a record stays if having an `EMPLOYEE_ID` agrees with the tab: one with the
    // `EMPLOYEE_ID` 12 is kept under "DRIVERS" and dropped under "DRAWERS".
    const filter = (list: readonly object[]) =>
      step === "TIP_BUCKETS"
        ? buckets
        : (list as CashDrawer[]).filter(({ EMPLOYEE_ID }) => (EMPLOYEE_ID != null) === (step === "DRIVERS"));
    // The buckets are compared by identity, since the filter holds on to the array it was made
    // with. A new array needs a new filter, or the tab would go on showing the old buckets.
    if (step !== this.rows.step || buckets !== this.rows.buckets) this.rows = { step, buckets, filter };
    return this.rows.filter;
  }

  override render() {
    const { settings, actions } = this.props;
    const choose = (selectedStep: Step) => this.setState({ selectedStep });
    return (
      <BackgroundScreen sides>
        <Sidebar<CashDrawer | TipBucket>
          header="Cash"
          sliceName="cash"
          route="cashbox_management"
          followsRows
          toggle={<SideToggle choices={STEPS} value={this.state.selectedStep} onPress={choose} />}
          onReset={this.state.selectedStep === "DRAWERS" ? undefined : () => choose("DRAWERS")}
          filterData={this.filterData()}
          question={this.state.selectedStep}
          renderItem={this.renderRow}
          onRefresh={actions.loadCashDrawerData}
        />
        {this.renderPane()}
        <OpenModal
          ref={this.opening}
          settings={settings}
          actions={actions}
          syncState={() => actions.loadCashDrawerData().catch(ignore)}
        />
        <TipBucketModal ref={this.tips} actions={actions} />
      </BackgroundScreen>
    );
  }

  private renderPane() {
    const { cash, tipBuckets, settings, actions } = this.props;
    const pane = { sliceName: "cash", scrollEnabled: true, renderEmpty: this.renderEmpty } as const;
    const shown = this.findShown(cash);
    if (this.state.selectedStep === "TIP_BUCKETS") {
      const renderBucket = (bucket: TipBucket) => <TipBucketCard bucket={bucket} actions={actions} />;
      return <PageContent {...pane} data={tipBuckets} renderElement={renderBucket} />;
    }
    // A record made of just an `ID` has no `EMPLOYEE_ID` and so gets the drawer's card. The two
    // cards refresh differently on a new visit: the drawer's card stays mounted and fetches again
    // when `visit` changes, while the driver's card is mounted anew through its `key`.
    const renderDrawer = (drawer: CashDrawer) =>
      drawer.EMPLOYEE_ID == null ? (
        <CashDrawerCard drawer={drawer} visit={this.visit} settings={settings} actions={actions} onBack={this.goBack} />
      ) : (
        <CashEmployeeCard key={this.visit} drawer={drawer} onBack={this.unselect} />
      );
    // The drawer of an old bank lies on a page that isn't loaded. Its card needs only the `ID`.
    const record = shown ?? (this.backTo && { ID: cash.selected });
    // The pane gets the one record to show, or an empty list if nothing is selected. The buckets
    // above are passed as a whole list instead.
    return <PageContent {...pane} data={record ? [record] : []} renderElement={renderDrawer} />;
  }

  /**
   * Tells the kinds apart step by step: a row with an `AMOUNT` is a tip bucket, one with an
   * `EMPLOYEE_ID` a driver's bank, and what remains is a drawer. The order is needed, because the
   * code below the first check reads fields of a `CashDrawer`.
   */
  private readonly renderRow = (row: CashDrawer | TipBucket, color: string) => {
    if ("AMOUNT" in row) {
      return (
        <SideRow
          title={row.EMPLOYEE_NAME}
          color={color}
          detail={`${dollars(row.AMOUNT)} ${dayjs(row.DATE_CREATED).format("MMM Do, YYYY")}`}
        />
      );
    }
    // A closed record shows how its closing amount compares with the expected one, in place of the
    // word "Open".
    const state = row.DATE_CLOSE == null ? "Open" : dollars(less(row.AMOUNT_CLOSE, row.AMOUNT_EXPECTED));
    if (row.EMPLOYEE_ID != null) {
      return (
        <SideRow
          title={row.EMPLOYEE_NAME || "Driver"}
          color={color}
          detail={`(${state}) ${openedAt(row.DATE_OPEN, "MMM Do, YYYY")}`}
        />
      );
    }
    // Comes to `false` when verification is off, so the row has nothing at its end. The label puts
    // the sign into words for screen readers.
    const mark = locationSetting(this.props.settings, "CASH_DRAWER_VERIFICATION_ENABLED") === "1" && (
      <TaveText aria-label={row.DATE_VERIFIED ? "Verified" : "Not Verified"} style={[styles.mark, { color }]}>
        {row.DATE_VERIFIED ? "✔" : "✖"}
      </TaveText>
    );
    return (
      <SideRow
        title={openedAt(row.DATE_OPEN, "MMMM Do, YYYY")}
        color={color}
        end={mark}
        detail={row.DEVICE_NAME ? `${state} - ${row.DEVICE_NAME}` : state}
      />
    );
  };

  /**
   * The button's text and `goToDrawer` rely on the same search, so the text says what the press
   * will do. The pane is shared by all three tabs, which is why `goToDrawer` also switches to the
   * drawers.
   */
  private readonly renderEmpty = () => (
    <EmptyPane
      title="Cash Management"
      text="Track cash in & out flows throughout the day."
      picture={require("../../../assets/images/empty/cash.png")}
    >
      <TaveButton onPress={this.goToDrawer}>{this.findOwnDrawer() ? "Show Open Drawer" : "New Drawer"}</TaveButton>
      <TaveButton alt onPress={() => this.tips.current?.open()}>
        Tip Bucket Payin
      </TaveButton>
    </EmptyPane>
  );
}

export default setupReduxConnection(pick)(CashScreen);

const styles = StyleSheet.create({ mark: { fontSize: 16, fontWeight: "400" } });
