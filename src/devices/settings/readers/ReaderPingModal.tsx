/*
 * Fetches a reader's log when opened and shows its average ping, its dropped packets and the
 * entries below them. Opening stores the reader first and then loads, and a refresh asks again for
 * the same reader. The load state decides between the figures and the loading or failure view, so
 * entries of an earlier reader aren't seen while new ones are fetched.
 */
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { fetchReaderLog } from "@/backoffice/readers";
import type { CardReader, ReaderLogEntry } from "@/records/readers";
import { COLORS } from "@/ui/colors";
import { FullModal } from "@/ui/dialogs/FullModal";
import { List } from "@/ui/lists/List";
import { type Load, NotLoaded } from "@/ui/lists/Loading";
import { SPACE } from "@/ui/sizes";
import { NoRows } from "@/ui/table/Columns";
import { TaveText } from "@/ui/text/TaveText";
import { averagePing, countDropped, LOG_HEADS, logCells } from "./pingLog";

/** How well a reader has answered in the last hour. */
export class ReaderPingModal extends Component<object, { load: Load; logs: ReaderLogEntry[] }> {
  private readonly modal = createRef<FullModal>();
  /**
   * Set by open, and needed by refreshData, which must not run before it.
   */
  private reader: CardReader | null = null;
  /**
   * Counts the requests, so that only the newest may fill the state.
   */
  private loads = 0;

  override state = { load: "loading" as Load, logs: [] as ReaderLogEntry[] };

  open = (reader: CardReader) => {
    this.reader = reader;
    this.modal.current?.open();
    this.refreshData();
  };

  refreshData = async () => {
    const load = ++this.loads;
    this.setState({ load: "loading" });
    // A failure becomes null, which keeps it apart from an empty log.
    const logs = await fetchReaderLog(this.reader!.ID).catch(() => null);
    // If reader A is opened and then B, A's request holds 1 while the count is 2, so a late answer
    // for A is dropped. An empty array is truthy and counts as done, which leads to the row saying
    // that nothing is logged.
    if (load === this.loads) this.setState({ load: logs ? "done" : "failed", logs: logs ?? [] });
  };

  override render() {
    const { load, logs } = this.state;
    return (
      <FullModal ref={this.modal} title="Reader Connection Status" onPress={this.refreshData}>
        {() =>
          load === "done" ? (
            <View style={styles.body}>
              <TaveText role="heading">Last Hour Stats</TaveText>
              <TaveText style={styles.figure}>Average Ping: {averagePing(logs)}</TaveText>
              <TaveText style={styles.figure}>Dropped Packets: {countDropped(logs)}</TaveText>
              <LogRow cells={LOG_HEADS} isHead />
              {logs.length === 0 && <NoRows>Nothing is logged for this reader.</NoRows>}
              <List data={logs} renderItem={({ item }) => <LogRow cells={logCells(item)} />} />
            </View>
          ) : (
            <View style={styles.middle}>
              <NotLoaded loading={{ hasFailed: load === "failed", load: this.refreshData }} what="The log" />
            </View>
          )
        }
      </FullModal>
    );
  }
}

/**
 * Draws the heads and the entries alike, to keep the columns in line. The cells must come in the
 * order of LOG_HEADS and be no more than those, as the heads serve as keys.
 */
const LogRow = ({ cells, isHead }: { cells: string[]; isHead?: boolean }) => (
  <View style={[styles.row, isHead && styles.heads]}>
    {cells.map((cell, at) => (
      <TaveText
        key={LOG_HEADS[at]}
        style={[styles.cell, at === 0 && styles.first, at === cells.length - 1 && styles.last, isHead && styles.head]}
      >
        {cell}
      </TaveText>
    ))}
  </View>
);

/**
 * The first and last entries narrow the cell's usual share of 2 to 1 and 1.5, which works because
 * they come after it in the style array.
 */
const styles = StyleSheet.create({
  body: { flex: 1, paddingHorizontal: 48 },
  middle: { flex: 1, justifyContent: "center" },
  figure: { marginTop: SPACE.XS, fontSize: 18, fontWeight: "400" },
  row: {
    flexDirection: "row",
    alignItems: "center",
    paddingVertical: SPACE.M,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  heads: { marginTop: SPACE.L },
  cell: { flex: 2, fontSize: 14, fontWeight: "400", textAlign: "center" },
  first: { flex: 1, textAlign: "left" },
  last: { flex: 1.5, textAlign: "right" },
  head: { fontWeight: "700" },
});
