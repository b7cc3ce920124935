/*
 * Fills the empty cart's place with a hint and with buttons that depend on settings, hardware and
 * the kind of sale. Opening the drawer and entering edit mode each go straight through, or by way
 * of a PIN modal when the location's settings ask for it. For a protected drawer the order is:
 * look up the current drawer, ask for the PIN, report to the back office, then open it. Failures
 * on that path end in one shared message.
 */
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { EmployeeTag } from "@/access/EmployeeTag";
import { UserPinModal } from "@/access/UserPinModal";
import { request } from "@/backoffice/request";
import { openCashDrawer } from "@/devices/printing/print";
import { PERMISSIONS } from "@/records/permissions";
import { deviceSetting, locationSetting } from "@/records/settings";
import type { CashDrawer } from "@/records/staff";
import { getStore } from "@/running";
import { isLockable, showPinProtect } from "@/store/pinProtect";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { topSheet } from "@/ui/dialogs/openSheets";
import { type Message, Submission } from "@/ui/dialogs/Submission";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { MarlText } from "@/ui/text/MarlText";
import { OutlinedSquare } from "./cart/OutlinedSquare";

/**
 * Settings are compared as strings: "1" means on, and anything else, a missing value included,
 * counts as off. hasCashDrawer is a function declaration further down, so it can already be called
 * here.
 */
const pick = ({ shop, hardware, receipt }: RootState) => ({
  hasCashDrawer: hasCashDrawer({ shop, hardware, receipt }),
  isEditProtected: locationSetting(shop.settings, "PIN_PROTECT_EDIT_MODE") === "1",
  isDrawerProtected: locationSetting(shop.settings, "REQUIRE_EMPLOYEE_PIN_CASH_DRAWER_EVENT") === "1",
  canLock: deviceSetting(shop.deviceSettings, "PIN_PROTECT_POS") === "1",
});

interface Props extends ReturnType<typeof pick>, WithActions {
  /** Not of an open ticket. */
  isNewSale: boolean;
  isTable: boolean;
}

/**
 * A tuple, so that it can be spread into showAlert and also be handed to the Submission; both ways
 * of failing then read the same.
 */
const NOT_OPENED: Message = [
  "Drawer Not Opened",
  "The back office did not accept it. Check the pin and the connection.",
];

/** Stands in the cart's place while it is empty: the way to the first item, and what is done between two sales. */
class ReaderConnect extends Component<Props> {
  private readonly editPin = createRef<UserPinModal>();
  /**
   * Kept apart from the edit PIN because this one ignores validation and gets an empty permission
   * list: what was entered is sent along with the request.
   */
  private readonly drawerPin = createRef<UserPinModal>();
  private readonly finding = new Submission(this);

  /** Whoever has gone on to the next guest is asked for no PIN. */
  override componentWillUnmount() {
    this.finding.abandon();
  }

  /**
   * Without protection no lookup is needed, and null tells open to skip the PIN and the request.
   * With it, the lookup runs through the Submission, whose busy state shows on the button, and
   * open carries on as its done step.
   */
  readonly openDrawer = () => {
    if (!this.props.isDrawerProtected) return void this.open(null);
    this.finding.run({ send: () => this.props.actions.getCurrentCashDrawer(), done: this.open, failed: NOT_OPENED });
  };

  /**
   * The steps are awaited in order inside one try. If the PIN prompt or the request rejects,
   * control leaves for the catch before openCashDrawer is reached, so the drawer stays shut.
   */
  private readonly open = async (drawer: CashDrawer | null) => {
    try {
      if (drawer) {
        const EMPLOYEE_PIN = await this.drawerPin.current!.open(() => {}, []);
        await request(`cashbox/v2/${drawer.ID}`, "POST", { AMOUNT: 0, NOTES: "Physical Drawer Opened", EMPLOYEE_PIN });
      }
      // Awaited so that a rejection from the printer side also lands in the catch instead of going
      // unhandled.
      await openCashDrawer();
    } catch {
      showAlert(...NOT_OPENED);
    }
  };

  /**
   * Unprotected, edit mode starts at once. Protected, the start is handed to the PIN modal as a
   * callback, together with the one permission it requires.
   */
  private readonly startEditing = () => {
    const start = () => void this.props.actions.updateCartMode(true);
    if (!this.props.isEditProtected) return start();
    const { id } = PERMISSIONS.TEAM.EDIT_MODE_FULL;
    // On a slow line the next customer may have begun to order, and their cart would be gone from the screen.
    const startIfFree = () => getStore()!.getState().cart.items.length > 0 || topSheet() || start();
    // The callback reads the store when it is called, not when the button was pressed. Its
    // conditions run from left to right: one item in the cart, or an open sheet, ends the chain
    // before start is reached.
    this.editPin.current?.open(startIfFree, [id], "You do not have permission to access edit mode.");
  };

  /**
   * Whether the register may be locked is asked when the timer fires, not at the press, so a
   * change within those 250 ms still counts. The employee is cleared before the PIN screen is
   * shown.
   */
  private readonly lock = () => {
    setTimeout(() => {
      if (!isLockable()) return;
      this.props.actions.updateEmployee(null);
      showPinProtect();
    }, 250);
  };

  private readonly goBackToTables = () => {
    this.props.actions.freeCart();
    this.props.actions.checkTableMode();
  };

  override render() {
    const { isNewSale, isTable, hasCashDrawer, canLock } = this.props;
    return (
      <View style={styles.panel}>
        <UserPinModal ref={this.editPin} />
        <UserPinModal ref={this.drawerPin} label="Enter Employee or Manager Pin" ignoreValidation />
        <View style={styles.middle}>
          <Icon name="chevron-circle-left" solid size={72} color={COLORS.ACCENT} />
          <MarlText dm style={styles.text}>
            Start by adding items to order
          </MarlText>
        </View>
        {hasCashDrawer && (
          <TaveButton loading={this.finding.isBusy} onPress={this.openDrawer}>
            Open Drawer
          </TaveButton>
        )}
        {isNewSale && (
          <View style={styles.row}>
            <TaveButton alt flex onPress={this.startEditing} containerStyle={styles.button}>
              Edit Mode
            </TaveButton>
            {canLock && <OutlinedSquare icon="lock" label="Lock" onPress={this.lock} />}
          </View>
        )}
        {isTable && <TaveButton onPress={this.goBackToTables}>Back to Tables</TaveButton>}
        <EmployeeTag />
      </View>
    );
  }
}

/** Whether a drawer hangs on one of this device's printers. */
function hasCashDrawer({ hardware, receipt, shop }: Pick<RootState, "hardware" | "receipt" | "shop">): boolean {
  // While the shop has no device the right side is undefined, which equals no numeric DEVICE_ID,
  // so nothing counts as this device's own. Otherwise one match is enough: an own printer with
  // CASH_DRAWER set, or an own drawer record that is not archived.
  const isOwn = ({ DEVICE_ID }: { DEVICE_ID: number }) => DEVICE_ID === shop.device?.ID;
  return (
    hardware.printers.some((printer) => isOwn(printer) && Boolean(printer.CASH_DRAWER)) ||
    receipt.drawers.some((drawer) => isOwn(drawer) && drawer.DATE_ARCHIVED === null)
  );
}

const styles = StyleSheet.create({
  panel: { flex: 1, gap: SPACE.M, paddingHorizontal: SPACE.M },
  middle: { flex: 1, alignItems: "center", justifyContent: "center", gap: SPACE.L },
  text: { maxWidth: 200, fontSize: 20, fontWeight: "600", textAlign: "center", color: COLORS.TEXT_LIGHT_BLACK },
  row: { flexDirection: "row", gap: SPACE.M },
  button: { paddingHorizontal: SPACE.S },
});

export default setupReduxConnection(pick)(ReaderConnect);
