/*
 * Draws one waiting punch as a single wrapping row, with its PIN masked, marks for a suspected
 * duplicate or a refusal, and its time pushed to the right edge.
 */
import { StyleSheet, View } from "react-native";
import type { OfflineTimeStamp } from "@/records/staff";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";

/** A waiting punch, without giving its PIN away. `isShort` fits it into a small dialog. */
export function StampLine({ stamp, isShort }: { stamp: OfflineTimeStamp; isShort?: boolean }) {
  const { PIN, TIMESTAMP, DUPLICATE_WARNING, REFUSED } = stamp;
  // Either flag alone is enough to recolour the whole row, icon included; a stamp with both shows
  // the icon and the word.
  const color = DUPLICATE_WARNING || REFUSED ? COLORS.TICKET_BACK : COLORS.TEXT_LIGHT_BLACK;
  // Shared by the row's texts; "Refused" and the time add their own style after it, and the later
  // style wins.
  const text = [styles.text, { color }];
  return (
    <View style={styles.line}>
      <TaveText style={text}>{`Employee PIN: ${"•".repeat(PIN.length)}`}</TaveText>
      {DUPLICATE_WARNING && <Icon name="exclamation-triangle" size={18} color={color} />}
      {REFUSED && <TaveText style={[text, styles.refused]}>Refused</TaveText>}
      <TaveText style={[text, styles.time]}>
        {(isShort ? "" : "Timestamp: ") + dayjs(TIMESTAMP).format("h:mma MMM Do")}
      </TaveText>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: "row", flexWrap: "wrap", alignItems: "center", gap: SPACE.M },
  text: { fontSize: 20, fontWeight: "500" },
  refused: { fontWeight: "700" },
  time: { marginLeft: "auto" },
});
