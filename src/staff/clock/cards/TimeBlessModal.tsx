import { View } from "react-native";
import { fetchOpenDrawers } from "@/backoffice/cash";
import { checkAdmin } from "@/backoffice/employees";
import { LOG_SEVERITY, logException } from "@/backoffice/log";
import { type CardsToPay, fetchTips, payOutTips } from "@/backoffice/timeClock";
import type { Cents } from "@/records/common";
import { locationSetting } from "@/records/settings";
import { type CashDrawer, TIP_PERMISSIONS, type Timesheet } from "@/records/staff";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { ModalSelector } from "@/ui/fields/ModalSelector";
import { Loading, NotLoaded } from "@/ui/lists/Loading";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { sum } from "@/values/sum";
import { Fact, Figure, factStyles } from "../../common/Fact";
import { dialogStyles, StaffDialog } from "../../common/StaffDialog";
import { tell, tellFailure } from "../../common/tellFailure";
import { THE_LIST } from "../clockAlerts";
import { ManagerPinForm, NOT_CHECKED } from "../ManagerModal";

interface State {
  name: string;
  managerMode: boolean;
  error: string | null;
  openCashboxes: CashDrawer[];
  /** Null: none is chosen yet. */
  selectedCashDrawerId: number | null;
}

type Payout = CardsToPay & { TIP_AMOUNT: Cents };

const NO_DRAWER = -1;
const FRESH: State = { name: "", managerMode: false, error: null, openCashboxes: [], selectedCashDrawerId: null };

/** Lets a manager pay out the tips of an employee's finished cards. */
export class TimeBlessModal extends StaffDialog<Connected<"shop">, State> {
  private wanted: CardsToPay = { EMPLOYEE_ID: 0, TIMESHEET_IDS: [] };
  private readonly loading = new Loading(this, () => loadPayout(this.wanted));

  override state = FRESH;

  open = ({ EMPLOYEE_ID, FULL_NAME: name }: Timesheet, timesheetIds: number[]) => {
    this.wanted = { EMPLOYEE_ID, TIMESHEET_IDS: timesheetIds };
    this.loading.start();
    this.loading.load();
    this.show({ ...FRESH, name });
  };

  private get usesDrawers() {
    return locationSetting(this.props.shop.settings, "TIME_CARD_BLESSING_CASH_DRAWER_PAYOUTS") === "1";
  }

  private readonly enableManagerMode = (pin: string) =>
    this.sending.run({
      send: async () => (await checkAdmin(pin, TIP_PERMISSIONS)) && (this.usesDrawers ? fetchOpenDrawers() : []),
      done: (openCashboxes) => {
        if (!openCashboxes)
          return tell(["Permission Denied", "You do not have sufficient permissions to confirm tips"]);
        const own = openCashboxes.find(({ DEVICE_ID }) => DEVICE_ID === this.props.shop.device?.ID);
        this.setState({ managerMode: true, openCashboxes, selectedCashDrawerId: own?.ID ?? null });
      },
      failed: () => void this.setState({ error: NOT_CHECKED }),
    });

  private readonly blessTimesheet = () => {
    const { wanted, usesDrawers } = this;
    const drawer = usesDrawers ? this.state.selectedCashDrawerId : NO_DRAWER;
    if (drawer === null) return tell("Drawer Selection Required");
    const body = { ...this.loading.value!, CASHBOX_MANAGEMENT_ID: drawer === NO_DRAWER ? null : drawer };
    this.sending.run({
      send: () => payOutTips(body),
      done: this.close,
      failed: (failure) => {
        logException("POS_BLESSING_FAILURE", failure, LOG_SEVERITY.fatal, body);
        if (wanted === this.wanted) this.close();
        const known = { TIMESHEET_BLESSED: PAID };
        return tellFailure(
          failure,
          known,
          ["Error Confirming Tip", "Please refresh the application and try again."],
          THE_LIST,
        );
      },
    });
  };

  protected override title = () => "Tip Confirmation";

  protected override renderBody() {
    const payout = this.loading.value;
    const { managerMode, error } = this.state;
    if (!payout) return <NotLoaded loading={this.loading} what="The tips" onBack={this.close} />;
    if (payout.TIMESHEET_IDS.length === 0) {
      return (
        <>
          <TaveText style={factStyles.text}>{PAID}</TaveText>
          <TaveButton onPress={this.close}>Close</TaveButton>
        </>
      );
    }
    if (managerMode) return this.renderManagerMode(payout);
    return <ManagerPinForm error={error} isBusy={this.sending.isBusy} onSubmit={this.enableManagerMode} />;
  }

  private renderManagerMode({ TIP_AMOUNT }: Payout) {
    const { name, openCashboxes, selectedCashDrawerId } = this.state;
    const drawers = openCashboxes.map(({ ID, DEVICE_NAME }) => ({
      value: ID,
      label: DEVICE_NAME || "Location Drawer",
    }));
    return (
      <>
        <Fact label="Employee Name">{name}</Fact>
        <Figure label="Tip Payout">{`$${toDollars(TIP_AMOUNT)}`}</Figure>
        {this.usesDrawers && (
          <ModalSelector
            hideHeader
            label="Drawer"
            columns={1}
            data={[...drawers, { value: NO_DRAWER, label: "No Drawer" }]}
            value={selectedCashDrawerId}
            onChange={(selectedCashDrawerId: number) => this.setState({ selectedCashDrawerId })}
          />
        )}
        <View style={dialogStyles.buttons}>
          <TaveButton alt flex onPress={this.close}>
            Cancel
          </TaveButton>
          <TaveButton flex loading={this.sending.isBusy} onPress={this.blessTimesheet}>
            Confirm Tips
          </TaveButton>
        </View>
      </>
    );
  }

  /** Also while the PIN is still checked. */
  protected override renderDialogs() {
    return <UntilLock end={this.close} />;
  }
}

export default setupReduxConnection(["shop"])(TimeBlessModal);

const PAID = "These tips have been paid out already.";

/** The sum and the cards that it is of, from one reply: a card that ends later isn't marked as paid with them. */
async function loadPayout(wanted: CardsToPay): Promise<Payout> {
  try {
    const { TIMESHEETS, TIP_CREDIT_DEFICIT } = await fetchTips(wanted);
    const cards = TIMESHEETS!.filter(({ DATE_BLESSED }) => !DATE_BLESSED);
    const owed = sum(cards.map((card) => (card.AMOUNT_TIPS ?? 0) - (card.AMOUNT_TIPS_PAYED ?? 0)));
    return { ...wanted, TIMESHEET_IDS: cards.map(({ ID }) => ID), TIP_AMOUNT: owed + (TIP_CREDIT_DEFICIT ?? 0) };
  } catch (failure) {
    tell(["Timesheets Error", "Error fetching timesheets. Please restart the app and try again."]);
    throw failure;
  }
}
