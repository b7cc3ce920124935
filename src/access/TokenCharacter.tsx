import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { BLACK, COLORS } from "@/ui/colors";
import { TaveText } from "@/ui/text/TaveText";

interface Props {
  /** What is typed so far. */
  message: string;
  /** Which character of it this box shows. */
  index: number;
  /** The field has the keyboard. */
  focus: boolean;
  /** The last box keeps its mark once its character is typed. */
  over?: boolean;
}

/** One character of a code. */
export function TokenCharacter({ message, index, focus, over = false }: Props) {
  const isNext = index === message.length || (over && message.length > index);
  return (
    <CharView active={focus && isNext}>
      <TaveText style={styles.character}>{message[index] ?? " "}</TaveText>
    </CharView>
  );
}

/** The underlined box around it. */
const CharView = ({ active, children }: { active: boolean; children: ReactNode }) => (
  <View style={[styles.box, active && styles.active]}>{children}</View>
);

const styles = StyleSheet.create({
  box: { width: 35, paddingBottom: 4, borderBottomWidth: 2, borderColor: BLACK },
  active: { borderColor: COLORS.ACCENT },
  character: { fontSize: 24, textAlign: "center" },
});
