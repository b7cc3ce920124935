import { useRef } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { Spinner } from "@/ui/layout/Spinner";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { Failure, Link } from "../parts";

/** How far what is typed has come. */
export type Phase = "typing" | "sending" | "done";

interface Props {
  text: string;
  placeholder: string;
  phase: Phase;
  /** Whether it can be sent. Unless this says otherwise, any text can. */
  isReady?: boolean;
  failure: string | null;
  onNext: () => void;
  onCancel: () => void;
}

/** What the customer has typed, and at its end the one thing that can be done with it. */
export const EntryLine = (props: Props) => (
  <View>
    <View style={styles.line}>
      {props.text ? (
        <Typed>{props.text}</Typed>
      ) : (
        <TaveText numberOfLines={1} style={styles.placeholder}>
          {props.placeholder}
        </TaveText>
      )}
      <Next {...props} />
    </View>
    <Failure>{props.failure}</Failure>
  </View>
);

/** Of a text that is too long the end shows: that is where the next letter goes. */
function Typed({ children }: { children: string }) {
  const view = useRef<ScrollView>(null);
  const showEnd = () => view.current?.scrollToEnd({ animated: false });
  return (
    <ScrollView ref={view} horizontal showsHorizontalScrollIndicator={false} onContentSizeChange={showEnd}>
      <TaveText numberOfLines={1} style={styles.text}>
        {children}
      </TaveText>
    </ScrollView>
  );
}

function Next({ text, phase, isReady = text !== "", onNext, onCancel }: Props) {
  if (phase === "done")
    return <Icon role="img" aria-label="Done" name="check" size={28} color={WHITE} style={styles.box} />;
  if (phase === "sending") {
    return (
      <View style={styles.box}>
        <Spinner color={WHITE} size={28} />
      </View>
    );
  }
  if (!isReady) return <Link onPress={onCancel}>Cancel</Link>;
  return (
    <Touchable onPress={onNext} style={styles.box}>
      <TaveText style={styles.next}>Next</TaveText>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  line: {
    height: 84,
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.XL,
    borderBottomWidth: 4,
    borderColor: COLORS.ACCENT,
  },
  text: { fontSize: 40, fontVariant: ["tabular-nums"] },
  placeholder: { flex: 1, fontSize: 30, fontWeight: "400", color: COLORS.TEXT_GRAY },
  box: {
    width: 128,
    height: 64,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 6,
    backgroundColor: COLORS.ACCENT,
  },
  next: { fontSize: 26, color: WHITE },
});
