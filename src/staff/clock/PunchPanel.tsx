import { Component } from "react";
import { StyleSheet, View } from "react-native";
import { officeTime } from "@/backoffice/officeTime";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { PinField } from "@/ui/fields/PinField";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { tell } from "../common/tellFailure";

interface Props {
  landscape: boolean;
  /** How many stamps wait on this device. Null: none, and it is online. */
  waiting: number | null;
  /** The button spins until it has ended. */
  onPunch: (pin: string) => Promise<unknown>;
  onShowWaiting: () => void;
}

/** The time of day, and the field for a PIN. Typing in it draws nothing else anew. */
export class PunchPanel extends Component<Props, { employeePin: string }> {
  /** Not in the state, which changes too late for a second tap. */
  private isBusy = false;

  override state = { employeePin: "" };

  private readonly punch = async () => {
    const { employeePin } = this.state;
    if (this.isBusy) return;
    if (!employeePin) return tell(["Pin Invalid", "Please input a PIN to clock in/out."]);
    this.isBusy = true;
    this.forceUpdate();
    await this.props.onPunch(employeePin);
    this.isBusy = false;
    this.setState({ employeePin: "" });
  };

  override render() {
    const { landscape, waiting, onShowWaiting } = this.props;
    const now = dayjs(officeTime());
    return (
      <View style={styles.pane}>
        <KeyboardScrollView contentContainerStyle={styles.middle}>
          <View style={[styles.clock, landscape && styles.oneLine]}>
            <TaveText style={styles.time}>
              {now.format("h:mm")}
              <TaveText style={styles.half}>{`     ${now.format("A")}`}</TaveText>
            </TaveText>
            {landscape && <TaveText style={styles.divider}>|</TaveText>}
            <TaveText style={styles.date}>{now.format("dddd, MMM Do")}</TaveText>
          </View>
          <View style={[styles.entry, { maxWidth: landscape ? 500 : 400 }]}>
            <PinField
              hideHeader
              label="Enter Employee Pin"
              placeholder="Enter Employee Pin"
              leftAccessory={<TaveText style={styles.sign}>#</TaveText>}
              value={this.state.employeePin}
              onChangeText={(employeePin: string) => this.setState({ employeePin })}
              onSubmitEditing={this.punch}
            />
            <TaveButton loading={this.isBusy} onPress={this.punch}>
              Punch In/Out
            </TaveButton>
            <TaveText style={styles.hint}>Click the button above to start a clock in or out</TaveText>
          </View>
        </KeyboardScrollView>
        {waiting !== null && (
          <Touchable onPress={onShowWaiting} style={styles.banner}>
            <TaveText style={styles.bannerText}>
              {`You are offline or have pending offline time cards, tap to view (${waiting})`}
            </TaveText>
          </Touchable>
        )}
      </View>
    );
  }
}

const styles = StyleSheet.create({
  pane: { flex: 1, overflow: "hidden", borderRadius: RADIUS, backgroundColor: WHITE },
  middle: { flexGrow: 1, alignItems: "center", justifyContent: "center", padding: SPACE.XL },
  clock: { alignItems: "center", marginBottom: SPACE.L },
  oneLine: { flexDirection: "row", flexWrap: "wrap", alignItems: "baseline", justifyContent: "center", gap: SPACE.L },
  time: { fontSize: 56 },
  half: { fontSize: 20 },
  divider: { fontSize: 40, fontWeight: "400", color: COLORS.BORDER },
  date: { fontSize: 26, fontWeight: "500" },
  entry: { width: "100%", gap: SPACE.L },
  sign: { marginRight: SPACE.L, color: COLORS.TEXT_DARK_GRAY },
  hint: { fontSize: 16, fontWeight: "400", textAlign: "center", color: COLORS.TEXT_DARK_GRAY },
  banner: { padding: 20, backgroundColor: COLORS.TICKET_BACK },
  bannerText: { fontSize: 18, fontWeight: "600", textAlign: "center", color: WHITE },
});
