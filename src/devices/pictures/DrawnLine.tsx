import { StyleSheet, View } from "react-native";
import type { SlipLine } from "@/records/printers";
import { WHITE } from "@/ui/colors";
import { TaveText } from "@/ui/text/TaveText";

/** In units of the layout: each becomes two of the paper's 576 dots. */
const WIDTH = 288;
export const LINE_LAYOUT = { room: WIDTH, scale: () => 2 };

/** A line of a text slip in letters that its printer lacks, about as large as the printer's own. */
export function DrawnLine({ text, amount, align, wide, tall, bold }: SlipLine) {
  const look = [styles.text, (wide || tall) && styles.large, bold && styles.bold];
  return (
    <View style={styles.line}>
      <TaveText allowFontScaling={false} style={[look, styles.first, { textAlign: align }]}>
        {text}
      </TaveText>
      {amount !== undefined && (
        <TaveText allowFontScaling={false} style={look}>
          {amount}
        </TaveText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  line: { width: WIDTH, flexDirection: "row", gap: 12, backgroundColor: WHITE },
  text: { fontSize: 13, lineHeight: 17, fontWeight: "600" },
  large: { fontSize: 20, lineHeight: 25 },
  bold: { fontWeight: "700" },
  first: { flex: 1 },
});
