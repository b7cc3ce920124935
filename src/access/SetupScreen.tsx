/*
 * Leads the user through choosing a location and then a new or an existing device, binds the
 * tablet to that device and starts the register as it. `step` in the state picks both the page's
 * texts and its body, and `show` moves between steps. The two loads, of the device list and of the
 * binding, run through `whileLoading`, which hands them a test of whether their result still
 * matters and reports failures. A binding yields a token that is kept in `bound`, then the
 * register is started with it, and the navigation is reset to "Main".
 */
import type { NativeStackScreenProps } from "@react-navigation/native-stack";
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { listOf } from "@/backoffice/fillGaps";
import { logConsole } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { type Doubt, sendOnce } from "@/backoffice/sendOnce";
import { isRefusal } from "@/backoffice/transport";
import { systemAlert } from "@/platform/alert";
import { onBackButton } from "@/platform/backButton";
import { device as thisDevice } from "@/platform/device";
import { storage } from "@/platform/storage";
import type { Routes } from "@/records/routes";
import type { Device } from "@/records/shop";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS, WHITE } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { Submission } from "@/ui/dialogs/Submission";
import { ModalText } from "@/ui/fields/ModalText";
import { Icon } from "@/ui/text/Icon";
import { ChoicePicker } from "./ChoicePicker";
import { SignInPage } from "./SignInPage";
import { startRegister } from "./startRegister";

type Step = "location" | "type" | "new" | "existing";

interface State {
  step: Step;
  /** The chosen location's `ID`. */
  location: number;
  /** Of a new device. */
  name: string;
  /** Those of the location, in use or not. */
  devices: Device[];
  /** The `UNIQUE_ID` of the chosen one. */
  device: string | null;
}

type Props = Pick<NativeStackScreenProps<Routes>, "navigation"> & Connected<"setup" | "auth">;

/** Binds the tablet to a location, as a new device or in the place of an existing one. */
class SetupScreen extends Component<Props, State> {
  /**
   * Needs at least one location in the store, as the first one is preselected: with an empty list,
   * reading its `ID` would throw while the screen is being constructed.
   */
  override state: State = {
    step: "location",
    location: this.props.setup.locations[0]!.ID,
    name: "",
    devices: [],
    device: null,
  };
  private readonly name = createRef<ModalText>();
  private readonly takeover = createRef<ConfirmModal>();
  /**
   * Shared by both loads, so its busy state marks the button of whichever is running, and one
   * `abandon` covers either.
   */
  private readonly working = new Submission(this);
  /** What the last binding gave, by what was chosen for it: a second try after a failed load must not bind again. */
  private bound: { choice: string; token: string } | null = null;
  /**
   * Outlives a single press of "Continue": `bindNew` hands the same object to `sendOnce` while the
   * choice stays the same, and a fresh one for another location or name.
   */
  private doubt: Doubt<string> & { choice: string } = { choice: "" };
  private stopListening?: () => void;

  override componentDidMount() {
    // The tablet's own back button takes the path of the page's arrow: one step back within the
    // screen.
    this.stopListening = onBackButton(() => {
      this.goBack();
      return true;
    });
  }

  override componentWillUnmount() {
    this.stopListening?.();
  }

  private readonly goBack = () => {
    const { step } = this.state;
    // Both "new" and "existing" lead back to "type", that to "location", and only from there does
    // the user leave the screen.
    if (step === "location") this.props.navigation.goBack();
    else this.show(step === "type" ? "location" : "type");
  };

  private show(step: Step) {
    // Has to come with each change of step. If the user asks for the existing devices and goes
    // back before the list arrives, the list must not pull them on to "existing".
    this.working.abandon();
    this.setState({ step });
  }

  private readonly showDevices = () =>
    this.whileLoading(async (isWanted) => {
      const devices = await this.fetchDevices();
      // Preselects the first device in use: with the statuses 0, 1, 1 it is the second of the
      // list. An empty list gives null.
      const device = (devices.find(isInUse) ?? devices[0])?.UNIQUE_ID ?? null;
      if (isWanted()) this.setState({ devices, device, step: "existing" });
    });

  private readonly bind = () =>
    this.whileLoading(async (isWanted) => {
      const { step, location, name } = this.state;
      // A name of spaces alone counts as none. The check stands before any request, so nothing has
      // been bound when the field shows its error.
      if (step === "new" && !name.trim()) return this.name.current?.setError("Please enter a name for this device");
      const choice = this.fetchChoice();
      // After a failed start, pressing "Continue" with the same choice skips the question and the
      // request and goes straight on to the load.
      if (this.bound?.choice !== choice) {
        // A "no" ends the work quietly: it is no failure, so no alert follows.
        if (step === "existing" && !(await this.mayTakeOver())) return;
        const token = step === "new" ? await this.bindNew() : await this.bindExisting();
        // An empty answer ends in the alert, before `bound` could take it for a finished binding.
        if (!token) throw new Error("The back office named no device");
        // Kept before asking whether the user still waits: the back office has made the binding
        // either way, and coming back to this choice must find it.
        this.bound = { choice, token };
      }
      // The last point at which going back costs nothing: the next line already takes the running
      // register out of the history.
      if (!isWanted()) return;
      this.closeFormerRegister();
      await startRegister(location, this.bound.token);
      // A history of one route: there is no way back from the register into the setup.
      if (isWanted()) this.props.navigation.reset({ index: 0, routes: [{ name: "Main" }] });
    });

  /** Two tablets that are one device both do what it has to do. */
  private async mayTakeOver(): Promise<boolean> {
    const { devices, device } = this.state;
    const name = devices.find(({ UNIQUE_ID }) => UNIQUE_ID === device)?.NAME;
    // The device that the store already names is this tablet's own, so it takes no other tablet's
    // place and no question is needed.
    if (!name || device === this.props.auth.device) return true;
    const text = `Only one tablet can be ${name}. If another one still is, log it out first: each order would print twice.`;
    // Without a mounted dialog nobody can agree, which counts as a "no".
    return (await this.takeover.current?.open(`Is ${name} out of use?`, text)) ?? false;
  }

  /** If the load fails, "Back" must not lead to a register that has one device's records and speaks as another. */
  private closeFormerRegister() {
    const { navigation } = this.props;
    const [first, ...above] = navigation.getState().routes;
    // With anything but "Main" at the bottom, there is no former register to go back to.
    if (first?.name !== "Main") return;
    // The keys are kept because React Navigation knows a screen by its key: this one stays
    // mounted, with its state, while the load goes on. From Main and Setup come Entry and Setup,
    // with index 1, so Setup stays in front.
    const routes = above.map(({ key, name }) => ({ key, name }));
    navigation.reset({ index: routes.length, routes: [{ name: "Entry", params: { screen: "Landing" } }, ...routes] });
  }

  private fetchChoice() {
    const { step, location, name, device } = this.state;
    // One string to compare choices by, such as `["new",7,"Bar"]`. The name counts only for a new
    // device; otherwise it is the selected device, so a name left over from "new" makes no
    // difference to "existing".
    return JSON.stringify([step, location, step === "new" ? name : device]);
  }

  /** Where the answer is lost, the location has the device all the same: another try would make a second one. */
  private async bindNew(): Promise<string> {
    const { name } = this.state;
    const choice = this.fetchChoice();
    // What is unsettled about one choice must not be answered with the device of another.
    if (this.doubt.choice !== choice) this.doubt = { choice };
    return sendOnce(this.doubt, async () => {
      const body = { NAME: name, ...(await this.aboutTablet()) };
      // Listed before the request goes out, so that a device of the same name that was there
      // already isn't taken for the new one. If "Bar" had the ID a, and later the list has "Bar"
      // as a and as b, `trace` finds b.
      const before = await this.fetchDevices();
      const isNew = ({ NAME, UNIQUE_ID }: Device) =>
        NAME === name.trim() && !before.some((device) => device.UNIQUE_ID === UNIQUE_ID);
      return {
        send: () => request<string>("partner/setup", "POST", body),
        trace: async () => (await this.fetchDevices()).find(isNew)?.UNIQUE_ID ?? null,
      };
    });
  }

  /**
   * Reads the location when it is called, so it lists the devices of the one chosen at that
   * moment.
   */
  private readonly fetchDevices = () => listOf(request<Device[]>(`partner/devices/${this.state.location}`, "GET"));

  private async bindExisting(): Promise<string | null> {
    // Read once, before the waiting: the ID returned is the one that was sent, even if the picker
    // has changed since.
    const { device } = this.state;
    await request("partner/devices/activate", "POST", { DEVICE_ID: device, ...(await this.aboutTablet()) });
    return device;
  }

  /**
   * What both ways of binding tell the back office about this tablet, spread into their request
   * bodies.
   */
  private async aboutTablet() {
    return {
      LOCATION_ID: this.state.location,
      PUSH_ID: await storage.get("PUSH_TOKEN"),
      INFO: thisDevice.description,
    };
  }

  /**
   * The work is no longer wanted once the user has gone back or chosen otherwise, also when they come to the same choice
   * again: it then ends without a word.
   */
  private whileLoading(work: (isWanted: () => boolean) => Promise<void>) {
    return this.working.during(async (isAwaited) => {
      const choice = this.fetchChoice();
      // Two tests, because a choice can change without a change of step: `show` abandons the work,
      // while another pick or an edited name shows only in the comparison.
      const isWanted = () => isAwaited() && choice === this.fetchChoice();
      try {
        await work(isWanted);
      } catch (failure) {
        // Logged even when the user has moved on; only the alert depends on their still waiting.
        logConsole("ERROR", failure);
        if (!isWanted()) return;
        const reason = isRefusal(failure) ? "refused this" : "could not be reached";
        systemAlert("Setup Failed", `The back office ${reason}. Please try again, or choose another device.`);
      }
    });
  }

  override render() {
    const page = pages[this.state.step];
    return (
      <SignInPage {...page} onBack={this.goBack}>
        <View style={styles.body}>{this.renderStep()}</View>
        <ConfirmModal ref={this.takeover} extraHeight={80} />
      </SignInPage>
    );
  }

  private renderStep() {
    const { step, location, name, devices, device } = this.state;
    switch (step) {
      case "location":
        return (
          <>
            <ChoicePicker
              label="Location"
              searchable
              choices={this.props.setup.locations.map(({ ID, NAME }) => ({ label: NAME, value: ID }))}
              value={location}
              onChange={(chosen) => this.setState({ location: chosen })}
            />
            <TaveButton onPress={() => this.show("type")}>Continue</TaveButton>
          </>
        );
      case "type":
        return (
          <View style={styles.types}>
            <TaveButton
              flex
              containerStyle={styles.type}
              icon={<Icon name="plus-circle" size={32} color={WHITE} />}
              onPress={() => this.show("new")}
            >
              New Device
            </TaveButton>
            <TaveButton
              loading={this.working.isBusy}
              flex
              alt
              containerStyle={styles.type}
              icon={<Icon name="tablet-alt" size={32} color={COLORS.ACCENT} />}
              onPress={this.showDevices}
            >
              Existing Device
            </TaveButton>
          </View>
        );
      case "new":
        return (
          <>
            <ModalText
              ref={this.name}
              label="Device Name"
              containerStyle={styles.name}
              autoFocus
              placeholder="Front Register A"
              value={name}
              onChangeText={(typed: string) => {
                // Takes away the complaint about an empty name that `bind` may have left on the
                // field.
                this.name.current?.clearError();
                this.setState({ name: typed });
              }}
              onSubmitEditing={this.bind}
            />
            <TaveButton loading={this.working.isBusy} onPress={this.bind}>
              Continue
            </TaveButton>
          </>
        );
      case "existing":
        return (
          <>
            <ChoicePicker
              label="Device"
              choices={devices.filter(isInUse).map(({ NAME, UNIQUE_ID }) => ({ label: NAME, value: UNIQUE_ID }))}
              value={device}
              onChange={(chosen) => this.setState({ device: chosen })}
            />
            <TaveButton loading={this.working.isBusy} onPress={this.bind}>
              Continue
            </TaveButton>
          </>
        );
    }
  }
}

/**
 * Goes through `Number`, so the text "1" counts as in use just like the number 1.
 */
const isInUse = ({ STATUS }: Device) => Number(STATUS) === 1;

/**
 * Typed by `Step`, so that a step added there doesn't compile until it has its texts here.
 */
const pages: Record<Step, { title: string; line?: string }> = {
  location: { title: "Which location is this?" },
  type: {
    title: "Select an option for device setup:",
    line: "Setup as existing device allows you to save settings from a previous device.",
  },
  new: { title: "New Device:", line: "Input a name to setup and save settings as a new device." },
  existing: { title: "Existing device:", line: "Choose an existing device name to setup this tablet." },
};

const styles = StyleSheet.create({
  body: { gap: 24 },
  name: { marginTop: 0 },
  types: { flexDirection: "row", gap: 24 },
  type: { height: 180, paddingHorizontal: 16, flexDirection: "column", gap: 16 },
});

export default setupReduxConnection(["setup", "auth"])(SetupScreen);
