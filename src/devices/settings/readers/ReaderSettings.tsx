/*
 * Shows two ways to set up a reader: records kept in a table and edited in a dialog, and one
 * reader bound by a code typed on the page. The page holds its own list, fetched on mounting,
 * patched at once by the dialog's results, and fetched again when the store's records change. The
 * simple way goes through store actions instead, and the device setting WIFI_READER decides
 * whether its code field or its finished state is drawn. The two exclude each other in one
 * direction: pairing by code is refused while a listed reader targets this device.
 */
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { READER_CODE_KEYS } from "@/backoffice/constants";
import { LOG_SEVERITY, logException } from "@/backoffice/log";
import { fetchReaders } from "@/backoffice/readers";
import { systemAlert } from "@/platform/alert";
import type { ReaderSdk } from "@/platform/contracts";
import { useReaderSdk } from "@/platform/readerSdk";
import type { CardReader } from "@/records/readers";
import { deviceSetting } from "@/records/settings";
import { upsert } from "@/store/changeList";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { COLORS } from "@/ui/colors";
import { Submission } from "@/ui/dialogs/Submission";
import { Spinner } from "@/ui/layout/Spinner";
import { type Load, NotLoaded } from "@/ui/lists/Loading";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsInput } from "@/ui/settings/SettingsInput";
import { SettingsItems, type SwitchRow } from "@/ui/settings/SettingsItem";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { SPACE, TOUCH } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { ignore } from "@/values/ignore";
import { updateStateDelegator } from "@/values/lists";
import { notDeleted } from "../failures";
import { RecordTable } from "../RecordTable";
import { AdminPinModal } from "./AdminPinModal";
import { CODE_FIELD, notPaired } from "./pairingCode";
import { ReaderModal } from "./ReaderModal";

/**
 * The store's own records are passed on to the dialog and watched for changes here, while the
 * table draws the list in the state.
 */
const pick = ({ shop, hardware }: RootState) => ({
  shop,
  updatePercent: hardware.updatePercent,
  records: hardware.readers,
});

interface Props extends ReturnType<typeof pick>, WithActions {
  sdk: ReaderSdk;
}

interface State {
  /** Archived ones, too. */
  readers: CardReader[];
  load: Load;
  readerToken: string;
}

/** The page "Card Readers": the location's records, or one reader bound straight to this device. */
class Page extends Component<Props, State> {
  private readonly editor = createRef<ReaderModal>();
  /**
   * Shared by pairing and unpairing, so one busy flag covers both.
   */
  private readonly simpleMode = new Submission(this);
  /**
   * The number of the newest silent refetch, by which answers that come too late are known.
   */
  private turns = 0;

  override state: State = { readers: [], load: "loading", readerToken: "" };

  override componentDidMount() {
    this.load();
  }

  /** The store hears of every change, but not how the list describes a reader. */
  override componentDidUpdate({ records }: Props) {
    // Before the first answer there is no list to follow up, and after a failure the user loads
    // again by hand. Comparing with the earlier props keeps the page's own state changes from
    // starting a fetch.
    if (records !== this.props.records && this.state.load === "done") this.follow();
  }

  /**
   * Puts the loading view in place of the table, unlike follow, and is also what the failure view
   * calls to try again.
   */
  private readonly load = () => {
    this.setState({ load: "loading" });
    fetchReaders().then(
      (readers) => this.setState({ readers, load: "done" }),
      () => this.setState({ load: "failed" }),
    );
  };

  /** Until it comes, and without an answer, the list stays as it is. */
  private follow() {
    const turn = ++this.turns;
    // Two quick changes give turns 1 and 2. Should the first answer arrive last, 1 no longer
    // equals the count and it is dropped, so it can't overwrite the newer list.
    fetchReaders().then((readers) => turn === this.turns && this.setState({ readers }), ignore);
  }

  /**
   * Both updates build on the state handed to them, not on this.state, so changes queued together
   * don't undo one another.
   */
  addState = (reader: CardReader) => this.setState(({ readers }) => ({ readers: upsert(readers, reader) }));

  updateState = (id: number, reader?: CardReader) =>
    this.setState(({ readers }) => ({ readers: updateStateDelegator(readers, id, reader) }));

  /**
   * Archived readers stay in the state but are left out of the table and of the check before
   * pairing.
   */
  private get inUse() {
    return this.state.readers.filter(({ DATE_ARCHIVED }) => !DATE_ARCHIVED);
  }

  private readonly pair = () => {
    const { shop, actions } = this.props;
    // A record in use that targets this device blocks the simple mode. The typed code is cleared
    // and nothing is sent.
    if (this.inUse.some(({ TARGET_DEVICE_ID }) => TARGET_DEVICE_ID === shop.device?.ID)) {
      this.setState({ readerToken: "" });
      return systemAlert(
        "Advanced Reader Mode",
        "You already have an advanced reader set up. Please remove the advanced reader below if you would like to set up on basic reader mode.",
      );
    }
    this.simpleMode.run({
      // Reads the code from the state at sending, which the field keeps up to date as it is typed.
      send: () => reporting("POS_PAIR_READER_FAILURE", actions.pairSimpleReader(this.state.readerToken)),
      done: () => systemAlert("Restart App", "Restart app to activate reader"),
      failed: notPaired,
    });
  };

  /**
   * Runs through the same submission as pairing, so the cross gives way to a spinner meanwhile.
   */
  private readonly unpair = () =>
    this.simpleMode.run({
      send: () => reporting("POS_REMOVE_READER_FAILURE", this.props.actions.removeSimpleReader()),
      done: () => systemAlert("Restart App", "Restart app to activate bluetooth reader"),
      failed: notDeleted("the reader"),
    });

  override render() {
    const { load } = this.state;
    return (
      <SettingsGroup label="Card Readers" description="Setup and connect a credit card reader to this device.">
        <ReaderModal ref={this.editor} {...this.props} addState={this.addState} updateState={this.updateState} />
        <SettingsSection
          title="ADVANCED READER SETTINGS"
          description="These are advanced settings for the card reader."
        >
          <AdminPinModal />
          {load === "done" ? (
            <RecordTable
              heads={["Label", "Device Type", "Reader Mode"]}
              items={this.inUse}
              cells={(reader) => [reader.NAME, reader.DEVICE_TYPE, modeOf(reader)]}
              onEdit={(reader) => this.editor.current?.open(reader)}
              addText="Add Reader"
            />
          ) : (
            <NotLoaded loading={{ hasFailed: load === "failed", load: this.load }} what="The card readers" />
          )}
        </SettingsSection>
        <SettingsSection
          title="WIFI CARD READER"
          description={`To connect the wifi reader, ensure the reader is powered on and connected to the internet via wifi or ethernet. On the keypad of the wifi reader, type in: ${READER_CODE_KEYS} and enter in the code below. Once linked, restart the app.`}
        >
          {this.renderReader()}
          <SettingsItems rows={switches} device />
        </SettingsSection>
      </SettingsGroup>
    );
  }

  /**
   * While pairing, the field stays but can't be edited, and a spinner lies over its end. Once the
   * setting is there, the field is replaced by a row with the cross for removing.
   */
  private renderReader() {
    const { isBusy } = this.simpleMode;
    if (!deviceSetting(this.props.shop.deviceSettings, "WIFI_READER")) {
      return (
        <View>
          <SettingsInput
            {...CODE_FIELD}
            label="Reader Authentication Code"
            editable={!isBusy}
            value={this.state.readerToken}
            onChangeText={(readerToken) => this.setState({ readerToken })}
            onSubmitEditing={this.pair}
          />
          {isBusy && (
            <View style={styles.pairing}>
              <Spinner color={COLORS.ACCENT} />
            </View>
          )}
        </View>
      );
    }
    return (
      <View style={styles.reader}>
        <Icon name="check-circle" solid size={20} color={COLORS.TAVE_GREEN} />
        <TaveText style={styles.setUp}>Reader is Setup</TaveText>
        {isBusy ? (
          <Spinner color={COLORS.ACCENT} />
        ) : (
          <Icon name="times" label="Remove the wifi reader" {...cross} onTouch={this.unpair} />
        )}
      </View>
    );
  }
}

const switches: SwitchRow<true>[] = [
  [
    "PRE_CHECKOUT_READER_DISPLAY",
    "Show cart before checkout",
    "Display the items in the cart on the card reader before the checkout process is started",
  ],
  ["PULL_CARD_HOLDER", "Pull Cardholder Name", "Pull card holder name from card during checkout"],
];

/**
 * Adds the display's name only in FRONT mode: with a display named "Till 2" it gives "FRONT Till
 * 2", without one just "FRONT", and a POS reader stays "POS".
 */
const modeOf = ({ MODE, FRONT_FACING_DISPLAY: display }: CardReader) =>
  MODE === "FRONT" && display ? `FRONT ${display.DEVICE_NAME}` : MODE;

/**
 * Logs a failure under the given code and passes it on. Without the throw, the submission would
 * take the failed work for done and ask for a restart.
 */
const reporting = (code: string, work: Promise<void>) =>
  work.catch((failure) => {
    logException(code, failure, LOG_SEVERITY.error);
    throw failure;
  });

/**
 * The touch area is set apart from the icon's size, so that a small cross is still easy to hit.
 */
const cross = { size: 20, color: COLORS.TEXT_DARK_GRAY, width: TOUCH, height: TOUCH };

const styles = StyleSheet.create({
  reader: { height: TOUCH, flexDirection: "row", alignItems: "center", gap: SPACE.M, marginBottom: SPACE.XL },
  setUp: { flex: 1, fontSize: 18 },
  /** At the end of the field, which has the usual room below it. */
  pairing: { position: "absolute", right: SPACE.L, bottom: SPACE.XL, height: TOUCH, justifyContent: "center" },
});

const Connected = setupReduxConnection(pick)(Page);

/**
 * A function around the class, since a hook can't be called inside a class component. It hands the
 * SDK down as a prop.
 */
export const ReaderSettings = () => <Connected sdk={useReaderSdk()} />;
