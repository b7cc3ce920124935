/*
 * Searches for Bluetooth readers through the SDK while mounted, and shows those found as radio
 * rows. Mounting subscribes to the SDK's list before the first search starts, as results arrive
 * through that listener and not from the search itself. The choice isn't kept here: a tap goes out
 * through onChoose and comes back as the chosen prop. The progress of an update comes in from the
 * parent too, and takes the place of the list.
 */
import { Component, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { logConsole } from "@/backoffice/log";
import type { BluetoothReader, ReaderSdk } from "@/platform/contracts";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { Spinner } from "@/ui/layout/Spinner";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";

interface Props {
  sdk: ReaderSdk;
  /**
   * A fraction, shown times 100, or null while no update is shown.
   */
  updatePercent: number | null;
  chosen: BluetoothReader | null;
  onChoose: (reader: BluetoothReader) => void;
  /** The SDK does one search at a time: whoever else uses it has to rest meanwhile. */
  onSearching: (isSearching: boolean) => void;
}

/** The Bluetooth readers in reach, to choose one from. It looks for them as long as it is shown. */
export class NearbyReaders extends Component<Props, { readers: BluetoothReader[]; isSearching: boolean }> {
  /**
   * Doubles as the sign of being mounted: once it is null, a search that still runs takes no
   * further step.
   */
  private unsubscribe: (() => void) | null = null;
  /**
   * The number of the newest search. With a second one started, it is 2, and the first, holding 1,
   * stops before its next step.
   */
  private searches = 0;

  override state = { readers: [] as BluetoothReader[], isSearching: true };

  override componentDidMount() {
    this.props.onSearching(true);
    // Has to come before the search, which gives up at its first step when there is no
    // subscription.
    this.unsubscribe = this.props.sdk.addListener("didUpdateDiscoveredReaders", (readers) =>
      this.setState({ readers }),
    );
    this.search();
  }

  override componentWillUnmount() {
    this.unsubscribe?.();
    // Must be cleared, not just called, or a running search would go on to discover readers after
    // the cancelling below.
    this.unsubscribe = null;
    this.props.sdk.cancelDiscovering().catch(log);
    this.props.onSearching(false);
  }

  readonly search = async () => {
    const { sdk } = this.props;
    const search = ++this.searches; // it ends the one before
    const isWanted = () => this.unsubscribe !== null && search === this.searches;
    this.setState({ isSearching: true });
    // Discovery starts last, after any earlier connection and search have been ended. The steps
    // run one by one and are called without their object, so they can't rely on "this". A failing
    // step is logged and the next still runs: having nothing to disconnect doesn't stop the
    // search.
    for (const step of [sdk.initialize, sdk.disconnectReader, sdk.cancelDiscovering, sdk.discoverReaders]) {
      if (isWanted()) await step().catch(log);
    }
    // A search that was overtaken leaves the flag alone, since it belongs to the newer one by
    // then.
    if (isWanted()) this.setState({ isSearching: false });
  };

  override render() {
    return <View style={styles.list}>{this.renderReaders()}</View>;
  }

  private renderReaders() {
    const { updatePercent, chosen, onChoose } = this.props;
    const { readers, isSearching } = this.state;
    // Comes before the other cases, so that a list which empties during the update can't hide the
    // progress. A percentage of 0.876 shows as 87%, and 100% appears only at 1.
    if (updatePercent !== null) {
      return (
        <ReaderRow
          title="Reader Connected & Updating..."
          text="Please don't leave this screen until the update is complete"
        >
          <TaveText>{Math.floor(updatePercent * 100)}%</TaveText>
        </ReaderRow>
      );
    }
    if (readers.length === 0 && !isSearching) {
      return (
        <ReaderRow title="No Readers Found" text="Check that the reader and this device's Bluetooth are switched on">
          <TaveButton alt onPress={this.search}>
            Search Again
          </TaveButton>
        </ReaderRow>
      );
    }
    if (readers.length === 0) {
      return (
        <ReaderRow title="Searching for Readers" text="Switch the reader on, and hold it near this device">
          <Spinner color={COLORS.ACCENT} />
        </ReaderRow>
      );
    }
    return readers.map((reader) => {
      // Compared by serial number, as the listener may bring a new object for the same reader.
      const isChosen = reader.serialNumber === chosen?.serialNumber;
      return (
        <Touchable key={reader.serialNumber} role="radio" aria-checked={isChosen} onPress={() => onChoose(reader)}>
          <ReaderRow title={reader.serialNumber} text={reader.deviceType}>
            <Icon name="check-circle" solid={isChosen} size={28} color={isChosen ? COLORS.ACCENT : COLORS.TEXT_GRAY} />
          </ReaderRow>
        </Touchable>
      );
    });
  }
}

const log = (failure: unknown) => logConsole("Reader search", failure);

export const ReaderRow = ({ title, text, children }: { title?: string; text?: string; children?: ReactNode }) => (
  <View style={styles.row}>
    <View style={styles.texts}>
      <TaveText>{title}</TaveText>
      <TaveText style={styles.text}>{text}</TaveText>
    </View>
    {children}
  </View>
);

const styles = StyleSheet.create({
  list: { marginTop: SPACE.L },
  row: {
    flexDirection: "row",
    alignItems: "center",
    padding: SPACE.L,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  texts: { flex: 1 },
  text: { fontSize: 16, fontWeight: "400", color: COLORS.TEXT_LIGHT_GRAY },
});
