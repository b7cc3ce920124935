/*
 * Lists the punches kept in the store and sends them through the `processTimeStamps` action.
 * During a run the action calls back into this component: to ask for a role, which opens a dialog
 * and waits for its answer, and to report each step, which moves the progress bar. When the run is
 * over, the outcome is told in messages and a dialog of held back stamps. Tapping a stamp in the
 * list opens it for removal instead.
 */
import { Component, createRef } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { isRefusal } from "@/backoffice/transport";
import { stampKey } from "@/records/staff";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { FullModal } from "@/ui/dialogs/FullModal";
import { Shifting } from "@/ui/lists/Shifting";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { tell, tellFailure } from "../../common/tellFailure";
import { StampLine } from "./StampLine";
import { EmployeeRoleModal, OfflineDuplicateTimeCardModal, OfflineTimeCardModal } from "./stampModals";

/**
 * The list comes straight from the store, so a stamp that is sent or removed there leaves the
 * screen without any copy to update here.
 */
const pick = ({ offline, hardware }: RootState) => ({ stamps: offline.timecards, connected: hardware.connected });

interface State {
  /** Null while no run is under way. */
  progress: { step: number; total: number } | null;
}

const FAILED = "Error processing time cards.";
/**
 * Texts for particular refusals, handed to `tellFailure` together with `FAILED` as the general
 * one.
 */
const REFUSALS = {
  EMPLOYEE_INVALID: "Error processing time cards. Employee PIN is incorrect.",
  RECORD_NOT_FOUND: "Error processing time cards. Employee role is invalid.",
};

/** The punches that wait on this device, and the button that sends them. */
export class TimeClockOfflineModal extends Component<ReturnType<typeof pick> & WithActions, State> {
  private readonly dialog = createRef<FullModal>();
  /**
   * Opened by the run itself, not by a press: `processTimeCards` waits on it whenever a role has
   * to be asked.
   */
  private readonly role = createRef<EmployeeRoleModal>();
  private readonly stamp = createRef<OfflineTimeCardModal>();
  private readonly warning = createRef<OfflineDuplicateTimeCardModal>();

  override state: State = { progress: null };

  open = () => this.dialog.current?.open();

  /**
   * Sends all stamps, or those of one PIN, and says what came of it. Resolves with false when one was left without the
   * back office's word on it.
   */
  processTimeCards = async (pin?: string): Promise<boolean> => {
    // Without a PIN the run covers all stamps. A failure is expected back as `stop` in the result,
    // next to the stamps held back, so what happened before the stop can still be told.
    const { heldBack, isShortened, stop } = await this.props.actions.processTimeStamps({
      pin,
      // Null stands for no role chosen, and also for a dialog that isn't mounted.
      askRole: async (found) => (await this.role.current?.open(found)) ?? null,
      onStep: (step, total) => this.setState({ progress: { step, total } }),
    });
    // Hides the progress bar before any of the messages below.
    this.setState({ progress: null });
    if (stop?.failure) tellFailure(stop.failure, REFUSALS, FAILED);
    // False when nothing was held back; otherwise the promise that resolves once the warning is
    // closed. It isn't awaited yet, so the notice about shortened cards doesn't wait for it.
    const read = heldBack.length > 0 && this.warning.current?.open(heldBack);
    if (isShortened) tell(["", "One or more time cards were automatically shortened to 24 hours."]);
    if (pin !== undefined) await read; // the punch's own dialog would cover it
    // True when the run wasn't stopped, and also when it was stopped by a refusal, since that is
    // an answer from the back office. Any other failure gives false.
    return !stop || isRefusal(stop.failure);
  };

  override render() {
    const { stamps = [], connected, actions } = this.props;
    return (
      <>
        <FullModal
          ref={this.dialog}
          title="Offline Mode"
          buttonText={connected ? "Process Time Cards" : "POS Offline"}
          buttonDisabled={!connected}
          onPress={this.processTimeCards}
        >
          <ScrollView contentContainerStyle={styles.list}>
            <Shifting>
              {stamps.map((stamp) => (
                <Touchable key={stampKey(stamp)} onPress={() => this.stamp.current?.open(stamp)} style={styles.row}>
                  <StampLine stamp={stamp} />
                </Touchable>
              ))}
            </Shifting>
            {stamps.length === 0 && <TaveText style={styles.none}>No time stamps are waiting.</TaveText>}
          </ScrollView>
          {this.renderProcessStatus()}
        </FullModal>
        <EmployeeRoleModal ref={this.role} />
        <OfflineTimeCardModal ref={this.stamp} onRemove={actions.removeTimeStamp} />
        <OfflineDuplicateTimeCardModal ref={this.warning} />
      </>
    );
  }

  private renderProcessStatus() {
    if (!this.state.progress) return null;
    // Step 1 of 4 fills 25% of the bar. A total of 0 is divided as 1, which keeps the width a
    // valid number.
    const { step, total } = this.state.progress;
    return (
      <View style={styles.status}>
        <TaveText>{`Processing Time Card (${step}/${total})`}</TaveText>
        <View role="progressbar" style={styles.bar}>
          <View style={[styles.fill, { width: `${(100 * step) / (total || 1)}%` }]} />
        </View>
      </View>
    );
  }
}

export default setupReduxConnection(pick)(TimeClockOfflineModal);

const styles = StyleSheet.create({
  list: { paddingHorizontal: 48 },
  row: { paddingVertical: SPACE.XL, borderBottomWidth: 1, borderColor: COLORS.BORDER },
  none: { marginTop: 64, fontWeight: "400", textAlign: "center", color: COLORS.TEXT_DARK_GRAY },
  status: { gap: SPACE.M, paddingVertical: SPACE.XL, paddingHorizontal: 48 },
  bar: { height: 8, overflow: "hidden", borderRadius: 4, backgroundColor: COLORS.NON_ACTIVE },
  fill: { flex: 1, backgroundColor: COLORS.ACCENT },
});
