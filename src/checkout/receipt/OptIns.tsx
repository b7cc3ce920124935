import { StyleSheet, View } from "react-native";
import type { Patron } from "@/records/customers";
import { COLORS } from "@/ui/colors";
import { Checkmark } from "@/ui/fields/Checkmark";
import { showEmailMarketingOptIn, showTextMarketingOptIn } from "./Marketing";

interface Props {
  patron: Patron | null;
  byText: boolean;
  byEmail: boolean;
  onText: () => void;
  onEmail: () => void;
}

/** The marketing programs that the customer may still join. */
export const OptIns = ({ patron, byText, byEmail, onText, onEmail }: Props) => (
  <View style={styles.optIns}>
    {showTextMarketingOptIn(patron) && (
      <Checkmark label="Join our text marketing program!" value={byText} onPress={onText} textStyle={styles.text} />
    )}
    {showEmailMarketingOptIn(patron) && (
      <Checkmark label="Join our email marketing program!" value={byEmail} onPress={onEmail} textStyle={styles.text} />
    )}
  </View>
);

const styles = StyleSheet.create({
  optIns: { alignSelf: "center", alignItems: "flex-start" },
  text: { fontSize: 18, color: COLORS.ACCENT },
});
