import { Component, createRef } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import type { OfflineTicket } from "@/records/checkout";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { TabModal } from "@/ui/dialogs/TabModal";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { capitalizeFirst } from "@/values/text";

/** What became of the sales that were sent. */
export class OfflineStatusModal extends Component<object, { results: OfflineTicket[] }> {
  private readonly modal = createRef<TabModal>();
  override state = { results: [] as OfflineTicket[] };

  open = (results: OfflineTicket[]) => {
    this.setState({ results });
    this.modal.current?.open();
  };

  override render() {
    const { results } = this.state;
    const count = (wanted: OfflineTicket["STATUS"]) => results.filter(({ STATUS }) => STATUS === wanted).length;
    return (
      <TabModal ref={this.modal} height={560} tabs={[{ label: "Edit Offline Ticket", value: 0 }]}>
        {() => (
          <>
            <ScrollView style={styles.area}>
              <View style={styles.counts}>
                <Count label="Orders " value={results.length} />
                <Count label="Orders Captured" value={count("DONE")} />
                <Count label="Orders Failed" value={count("ERROR")} />
              </View>
              <TaveText style={styles.heading}>Tickets:</TaveText>
              {results.map(({ UNIQUE_ID, NAME, STATUS = "", EXTRA_STATUS = "" }) => (
                <TaveText key={UNIQUE_ID} style={styles.text}>
                  {`${NAME}: ${capitalizeFirst(STATUS)} ${EXTRA_STATUS}`}
                </TaveText>
              ))}
            </ScrollView>
            <TaveButton onPress={() => this.modal.current?.close()} containerStyle={styles.done}>
              Done
            </TaveButton>
          </>
        )}
      </TabModal>
    );
  }
}

const Count = ({ label, value }: { label: string; value: number }) => (
  <View style={styles.count}>
    <TaveText style={styles.label}>{label}</TaveText>
    <TaveText style={styles.value}>{value}</TaveText>
  </View>
);

const styles = StyleSheet.create({
  area: { flex: 1, paddingHorizontal: SPACE.XL },
  counts: { flexDirection: "row" },
  count: { flex: 1, alignItems: "center" },
  label: { fontSize: 16, fontWeight: "500", color: COLORS.TEXT_DARK_GRAY },
  value: { fontSize: 36 },
  heading: { fontSize: 20, marginTop: SPACE.L },
  text: { fontSize: 18, lineHeight: 26, fontWeight: "400" },
  done: { margin: SPACE.XL },
});
