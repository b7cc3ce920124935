import { StyleSheet } from "react-native";
import { COLORS } from "../colors";
import { TaveText } from "../text/TaveText";
import { Touchable, type TouchableProps } from "./Touchable";

interface Props extends TouchableProps {
  children: string;
  /** Lines up as its row says. In a column it keeps to the left, as wide as its words. */
  inRow?: boolean;
}

/** A few words in the accent colour that can be tapped: "Back", "Edit". */
export const TextLink = ({ children, inRow, style, ...props }: Props) => (
  <Touchable room {...props} style={[!inRow && styles.link, style]}>
    <TaveText style={styles.text}>{children}</TaveText>
  </Touchable>
);

const styles = StyleSheet.create({
  link: { alignSelf: "flex-start" },
  text: { fontSize: 18, color: COLORS.ACCENT },
});
