/*
 * Sets how customers are asked for a tip, at the register or on a card reader. The reader's tips
 * aren't among the register's own settings: they are loaded from the back office into the state
 * and saved there through one shared submission, whether the switch or the form changed them.
 * While there are such tips the page shows their form, otherwise the register's tip buttons. Null
 * and undefined tips both look switched off, but null is a known answer and undefined isn't, and
 * the code relies on that difference.
 */
import { Component } from "react";
import { StyleSheet } from "react-native";
import { readerTips } from "@/backoffice/readerTips";
import { isRefusal } from "@/backoffice/transport";
import { systemAlert } from "@/platform/alert";
import type { ReaderTipSettings } from "@/records/readers";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { Submission } from "@/ui/dialogs/Submission";
import { ModalSelector } from "@/ui/fields/ModalSelector";
import { OwnChanges } from "@/ui/fields/OwnChanges";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsItem } from "@/ui/settings/SettingsItem";
import { SettingsRow } from "@/ui/settings/SettingsRow";
import { tellError } from "@/ui/settings/tellError";
import { useSetting } from "@/ui/settings/useSetting";
import { SPACE } from "@/ui/sizes";
import { ignore } from "@/values/ignore";
import { ReaderTipForm, type ReaderTipValues, toReaderTips, toValues } from "./ReaderTipForm";
import { TipButtons } from "./TipButtons";

/** The readers, for the page to follow when one comes to face this register's customers. */
const pick = ({ hardware }: RootState) => ({ readers: hardware.readers, isOnline: hardware.connected });

interface Props extends ReturnType<typeof pick>, WithActions {}

interface State {
  /** Null: the readers ask for no tip. Undefined: the back office hasn't told yet. */
  tips: ReaderTipSettings | null | undefined;
  /**
   * Tells of the latest load. A failure leaves tips as they were and changes the description of
   * the switch, which then serves to try again.
   */
  hasFailed: boolean;
}

/**
 * What the reader starts with when its tipping is switched on; the form then opens with these for
 * editing.
 */
const FIRST_TIPS: ReaderTipSettings = {
  percentages: [15, 20, 25],
  fixed_amounts: [100, 200, 300],
  smart_tip_threshold: 1000,
};

class TippingSettings extends Component<Props, State> {
  private readonly saving = new Submission(this);
  /**
   * Kept out of the state because it has to hold at once: a second call in the same tick must see
   * it, and nothing on the page shows it.
   */
  private isLoading = false;

  override state: State = { tips: undefined, hasFailed: false };

  override componentDidMount() {
    // The failure needs no alert here, as hasFailed already shows it on the page.
    this.load().catch(ignore);
  }

  /**
   * Makes up for a load that failed offline.
   */
  override componentDidUpdate({ isOnline }: Props) {
    // Only the moment of coming back online counts, not each update while online. Null is an
    // answer too and isn't asked for again.
    if (this.props.isOnline && !isOnline && this.state.tips === undefined) this.load().catch(ignore);
  }

  private async load() {
    // A call during another load returns at once, without waiting for that load or learning how it
    // ends.
    if (this.isLoading) return;
    this.isLoading = true;
    try {
      this.setState({ tips: await readerTips.load(), hasFailed: false });
    } catch (failure) {
      // Sets the flag for the page and passes the failure on, so that the caller can choose:
      // opening the page ignores it, a tap on the switch reports it.
      this.setState({ hasFailed: true });
      throw failure;
    } finally {
      // Runs after a failure as well; otherwise no later attempt would get past the first line.
      this.isLoading = false;
    }
  }

  /**
   * Three cases: unknown tips are loaded, present ones are replaced by null, and null gives way to
   * FIRST_TIPS.
   */
  toggleReaderTipping = () => {
    const { tips } = this.state;
    // It only looks off then: turning it on would replace the shop's own amounts.
    if (tips === undefined) this.load().catch(tellError);
    else this.save(async () => (tips ? null : FIRST_TIPS), tellError);
  };

  updateReaderTipping = (values: ReaderTipValues) => {
    // Tested before anything is sent, so a percentage of "12.5" costs no request and the form
    // keeps its texts.
    if (!toReaderTips(values)) return tellBadTips("Enter a whole percentage, such as 25.");
    // Compares with the tips that the form was filled from, so this must be made before the newer
    // ones arrive. The form is drawn only while there are tips, hence the assertion.
    const changes = new OwnChanges(toValues(this.state.tips!));
    // They are saved as a whole, and no event tells what another manager has changed since.
    const overNow = async () => {
      // The latest tips are the base on which the user's own changes are laid. If tipping has been
      // switched off meanwhile, there is no base and the form's values are saved as they stand.
      const now = await readerTips.load();
      return toReaderTips(now ? changes.layOver(toValues(now), values) : values);
    };
    // A refusal by the back office is put down to the percentages; other failures get the general
    // message.
    this.save(overNow, (failure) => (isRefusal(failure) ? tellBadTips() : tellError()));
  };

  /**
   * The switch and the form both save through here and differ in how the tips are prepared and
   * what a failure tells. Null is a valid thing to save: it switches the reader's tipping off.
   */
  private save(prepare: () => Promise<ReaderTipSettings | null>, failed: (failure: unknown) => undefined) {
    this.saving.run({
      // Preparing is part of the submission, so the load that the form needs first runs under the
      // same busy state as the save.
      send: async () => {
        const tips = await prepare();
        await readerTips.save(tips);
        // Hands on what was sent, so that the page shows the merged tips and not just the texts
        // typed here.
        return tips;
      },
      done: (tips) => {
        this.setState({ tips });
        systemAlert(
          "Reader Tip Settings Saved",
          "It can take up to five minutes for reader tip settings to update on the reader.",
        );
      },
      failed,
    });
  }

  override render() {
    // Asked anew on each render; the hardware props picked above bring a render about when a
    // reader comes or goes.
    const hasFrontReader = this.props.actions.isCardReaderConnected();
    // With a reader connected here, the reader switch is off and disabled, and the tip buttons are
    // shown whatever has been loaded. The loaded tips stay in the state for when it is gone.
    const tips = hasFrontReader ? null : this.state.tips;
    return (
      <SettingsGroup label="Tipping" description="Configure tipping settings at the Point of Sale.">
        <SettingsItem
          iKey="TIP_ENABLED"
          text="Enabling Tipping"
          description="Should customers be able to add a tip to an order."
        />
        <SettingsItem
          text="Reader Tipping"
          description={
            this.state.hasFailed && !hasFrontReader
              ? "The reader's tips could not be loaded. Tap the switch to try again."
              : "Should customers be able to tip on the reader. This does not affect advanced readers."
          }
          value={tips}
          disabled={hasFrontReader}
          onPress={this.toggleReaderTipping}
        />
        <SettingsItem
          iKey="ALLOW_TIP_ON_AUTO_GRATUITY"
          text="Allow Tipping on Auto-Gratuity"
          description="If enabled, you will be able to select a tip from the gratuity step regardless of whether auto-gratuity has been applied."
        />
        <TipMode />
        {tips ? (
          <ReaderTipForm
            key={JSON.stringify(tips)} // a save may bring another manager's
            tips={tips}
            isSaving={this.saving.isBusy}
            onSubmit={this.updateReaderTipping}
          />
        ) : (
          <TipButtons />
        )}
      </SettingsGroup>
    );
  }
}

/**
 * The default reason is the one for a refusal by the back office. It gives undefined, so handlers
 * can return it directly.
 */
const tellBadTips = (reason = "Make percentage tips are under 100%"): undefined =>
  void systemAlert("Problem Saving Tip Settings", reason);

/**
 * A component of its own because useSetting is a hook, which the class above can't call.
 */
function TipMode() {
  const [mode, save] = useSetting("TIP_MODE");
  return (
    <SettingsRow
      label="Tipping Mode"
      description="If changes are made to your tipping button amounts, please restart your reader for changes to take effect."
    >
      <ModalSelector
        label="Tipping Mode"
        hideHeader
        data={modes}
        value={mode}
        onChange={(_, { value }) => save(value)}
        textInputStyle={styles.chips}
        textStyle={styles.chip}
      />
    </SettingsRow>
  );
}

/**
 * The labels are for the user; the values are what is saved as TIP_MODE.
 */
const modes = [
  { label: "After Payment", value: "AFTER" },
  { label: "Before Payment", value: "BEFORE" },
  { label: "No Tipping", value: "NONE" },
];

const styles = StyleSheet.create({
  chips: { marginTop: SPACE.XS, marginBottom: SPACE.S },
  chip: { fontSize: 18, marginHorizontal: -SPACE.L },
});

export default setupReduxConnection(pick)(TippingSettings);
