import { Component, type ComponentProps, type ComponentRef, createRef } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { logConsole } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { isRefusal, isSignedOut } from "@/backoffice/transport";
import { Keypad } from "@/checkout/Keypad";
import { useMissingKeyboard } from "@/platform/keyboard";
import type { Employee } from "@/records/shop";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { Sheet } from "@/ui/dialogs/Sheet";
import { MarlText } from "@/ui/text/MarlText";
import { TaveText } from "@/ui/text/TaveText";
import { ignore } from "@/values/ignore";
import { asyncTimeout } from "@/values/wait";
import { CodeField } from "./CodeField";
import { ErrorLine } from "./SignInPage";

interface Props extends Connected<"shop" | "management" | "hardware"> {
  /** Hands the employee to the caller of `open`, instead of making them the cashier. */
  isReturnEmployee?: boolean;
  /** Neither a tap outside nor the back button closes it. */
  isForceStay?: boolean;
  /** It is the register's lock: no dialog opens above it. */
  isLock?: boolean;
  /** After an accepted PIN. */
  onClose?: () => void;
}

interface State {
  pin: string;
  isLoading: boolean;
  error: string | null;
}

/** Asks who stands at the register, by the employee's four-digit PIN. */
class PinProtectModal extends Component<Props, State> {
  override state: State = { pin: "", isLoading: false, error: null };
  private readonly sheet = createRef<Sheet>();
  private readonly field = createRef<ComponentRef<typeof CodeField>>();
  private onResolve?: (employee: Employee) => void;
  private onReject?: () => void;
  private claim: ReturnType<typeof setInterval> | undefined;
  /** The PIN that is being checked. Null once it was asked for anew: the answer then opens nothing. */
  private checked: object | null = null;

  override componentWillUnmount() {
    clearInterval(this.claim);
  }

  /** Resolves with the employee, if this dialog returns one. Rejects, without a reason, whenever it closes otherwise. */
  open = (): Promise<Employee> => {
    this.onReject?.();
    const answer = new Promise<Employee>((resolve, reject) => {
      this.onResolve = resolve;
      this.onReject = reject;
    });
    answer.catch(ignore); // most callers don't wait for it
    this.askAgain();
    this.sheet.current!.open();
    setTimeout(this.focus, 100);
    clearInterval(this.claim);
    this.claim = setInterval(this.keepKeys, 1000); // a question of the system's that was open has them until its answer
    return answer;
  };

  isOpen = () => this.sheet.current!.isOpen();

  private askAgain() {
    this.checked = null;
    this.setState({ pin: "", isLoading: false, error: null });
  }

  private readonly focus = () => this.field.current?.focus();
  private readonly press = () => this.field.current?.press();

  /** While it has no buttons, the keys belong to its field: neither Tab nor a dialog below it takes them away. */
  private readonly keepKeys = () => {
    setTimeout(() => this.sheet.current?.isOpen() && !this.props.shop.employee && this.focus());
  };

  private type(pin: string) {
    if (this.state.isLoading) return;
    this.setState({ pin, error: null });
    if (pin.length === 4) this.validatePin(pin);
  }

  private async validatePin(pin: string) {
    if (!this.props.hardware.connected) return this.validateOffline(pin);
    const check = {};
    this.checked = check;
    this.setState({ isLoading: true });
    let employee: Employee | null | undefined;
    let failure: unknown;
    try {
      const answer = request<Employee | null>("employees/device/pin", "POST", { PIN: pin });
      this.props.actions.compareEmployee(pin, answer); // also one that comes too late
      employee = await Promise.race([answer, asyncTimeout(PATIENCE).then(giveUp)]);
    } catch (refusal) {
      logConsole("Refused", refusal);
      failure = refusal;
    }
    if (this.checked !== check) return;
    this.askAgain();
    // Without an answer, and once the device's own sign-in has ended, the lock would never open again.
    if (failure && (!isRefusal(failure) || isSignedOut(failure))) this.validateOffline(pin);
    else if (employee?.ID) this.accept(employee);
    else this.setState({ error: UNKNOWN_PIN }); // the lock must not open for nobody
  }

  private validateOffline(pin: string) {
    const employee = this.props.management.employees.find(({ PIN }) => String(PIN) === pin);
    if (employee) this.accept(employee);
    else this.setState({ pin: "", error: UNKNOWN_PIN });
  }

  private accept(employee: Employee) {
    if (this.props.isReturnEmployee) this.onResolve?.(employee);
    else this.props.actions.updateEmployee({ ...employee }); // `watchCashier` tells one visit from the next
    this.sheet.current!.close();
    this.props.onClose?.();
  }

  private readonly onClosed = () => {
    this.checked = null;
    clearInterval(this.claim);
    this.onReject?.();
  };

  private readonly lockDevice = () => {
    if (!this.props.isReturnEmployee) this.props.actions.updateEmployee(null);
    this.askAgain();
    this.focus();
  };

  override render() {
    const { isForceStay = true } = this.props;
    return (
      <Sheet
        ref={this.sheet}
        anchor="center"
        width={400}
        backdropOpacity={0.8}
        animated={false}
        isLocked={isForceStay}
        staysOnTop={this.props.isLock}
        onBackdropPress={this.press}
        label="Employee pin"
        onClosed={this.onClosed}
      >
        {() => this.renderContent()}
      </Sheet>
    );
  }

  private renderContent() {
    const { employee } = this.props.shop;
    const { pin, isLoading, error } = this.state;
    return (
      <Pressable accessible={false} tabIndex={-1} style={styles.box} onPress={this.press}>
        <TaveText style={styles.title}>
          {employee ? `Logged in as ${employee.FULL_NAME}` : "Enter Employee Pin"}
        </TaveText>
        <MarlText dm style={styles.line}>
          {employee
            ? "To log in as a new employee, simply just type in your four digit employee pin"
            : "To continue using the point of sale, please enter your four digit employee pin"}
        </MarlText>
        <CodeField
          ref={this.field}
          label="Employee pin"
          secret
          length={4}
          value={pin}
          onChange={(typed) => this.type(typed)}
          isLoading={isLoading}
          onBlur={this.keepKeys}
        />
        {error && <ErrorLine center>{error}</ErrorLine>}
        <SpareKeys value={pin} onChange={(typed) => this.type(typed)} />
        {employee && (
          <View style={styles.buttons}>
            <TaveButton flex alt containerStyle={styles.button} onPress={this.lockDevice}>
              Lock Device
            </TaveButton>
            <TaveButton flex containerStyle={styles.button} onPress={() => this.sheet.current!.close()}>
              Close Popup
            </TaveButton>
          </View>
        )}
      </Pressable>
    );
  }
}

/** Without a keyboard nobody could unlock the tablet. */
const SpareKeys = (props: Pick<ComponentProps<typeof Keypad>, "value" | "onChange">) =>
  useMissingKeyboard() && (
    <View style={styles.keys}>
      <Keypad takesZero hasBackspace {...props} />
    </View>
  );

/** How long a locked register waits for an answer. */
const PATIENCE = 10_000;

const giveUp = () => {
  throw new Error("No answer");
};

const UNKNOWN_PIN = "Could not find an employee with that pin. Please try again or contact a manager.";

const styles = StyleSheet.create({
  box: { flexShrink: 1, padding: 32, alignItems: "center" },
  title: { textAlign: "center" },
  line: { marginVertical: 16, fontSize: 16, lineHeight: 22, textAlign: "center", color: COLORS.TEXT_DARK_GRAY },
  keys: { flexShrink: 1, alignSelf: "stretch", marginTop: 16 },
  button: { paddingHorizontal: 8 },
  buttons: { alignSelf: "stretch", flexDirection: "row", gap: 12, marginTop: 24 },
});

export default setupReduxConnection(["shop", "management", "hardware"])(PinProtectModal);
