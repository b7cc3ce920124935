import { useEffect, useState } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { searchAdvice } from "@/platform/localNetwork";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { Spinner } from "@/ui/layout/Spinner";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { type LabelPrinter, labelDriver } from "../../labels/labelDriver";

/** A network without printers says nothing at all. */
const PATIENCE = 8000;

interface Props {
  onChoose: (printer: LabelPrinter) => void;
  onTest: (printer: LabelPrinter) => void;
}

/** Lists the label printers on the local network. It looks for them only while it is shown. */
export function LabelPrinterSearch({ onChoose, onTest }: Props) {
  const [printers, setPrinters] = useState<LabelPrinter[] | "failed" | null>(null);
  const [round, setRound] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each round is a search of its own
  useEffect(() => {
    setPrinters(null);
    const timer = setTimeout(() => setPrinters((found) => found ?? []), PATIENCE);
    const stop = labelDriver.discover(setPrinters, () => setPrinters((found) => found ?? "failed"));
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [round]);

  if (printers === null) {
    return (
      <View style={styles.middle}>
        <TaveText style={styles.large}>Searching for Label Printers</TaveText>
        <Spinner color={COLORS.ACCENT} size={48} />
      </View>
    );
  }
  if (printers === "failed" || printers.length === 0) {
    return (
      <View style={styles.middle}>
        <TaveText style={styles.large}>{printers === "failed" ? "The Search Failed" : "No Printers Found"}</TaveText>
        {searchAdvice && <TaveText style={styles.advice}>{searchAdvice}</TaveText>}
        <TaveButton alt onPress={() => setRound(round + 1)}>
          Search Again
        </TaveButton>
      </View>
    );
  }
  return (
    <ScrollView style={styles.pane} contentContainerStyle={styles.list}>
      {printers.map((printer) => (
        <View key={printer.ipAddress} style={styles.row}>
          <Touchable onPress={() => onChoose(printer)} style={styles.choice}>
            <TaveText style={styles.name}>
              {printer.ipAddress} - {printer.modelName}
            </TaveText>
          </Touchable>
          <TaveButton alt containerStyle={styles.test} onPress={() => onTest(printer)}>
            Test Print
          </TaveButton>
        </View>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  middle: { flex: 1, alignItems: "center", justifyContent: "center", gap: SPACE.XXL },
  large: { fontSize: 32, textAlign: "center" },
  advice: { fontSize: 18, textAlign: "center", paddingHorizontal: SPACE.XXL },
  pane: { flex: 1 },
  list: { paddingHorizontal: SPACE.XL },
  row: { flexDirection: "row", alignItems: "center", gap: SPACE.L, borderBottomWidth: 1, borderColor: COLORS.BORDER },
  choice: { flex: 1, paddingVertical: SPACE.XXL },
  name: { fontSize: 20 },
  test: { paddingHorizontal: SPACE.L },
});
