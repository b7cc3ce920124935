import { StyleSheet, View } from "react-native";
import { COLORS } from "@/ui/colors";
import { Spinner } from "@/ui/layout/Spinner";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { TopLink } from "./TopLink";

interface Props {
  /** Without it, a spinner. */
  children?: string;
  onRetry?: () => void;
}

/** What a step's list says in the place of rows: that they are on their way, that there are none, or why not. */
export const ListNote = ({ children, onRetry }: Props) => (
  <View style={styles.note} role={onRetry && "alert"}>
    {children ? <TaveText style={styles.text}>{children}</TaveText> : <Spinner color={COLORS.ACCENT} />}
    {onRetry && <TopLink onPress={onRetry}>Try Again</TopLink>}
  </View>
);

const styles = StyleSheet.create({
  note: { alignItems: "center", padding: SPACE.XL },
  text: { fontSize: 20, fontWeight: "400", textAlign: "center", color: COLORS.TEXT_DARK_GRAY },
});
