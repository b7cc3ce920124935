// What the display's screens have in common. They are read from across a counter: all is larger than at the register.
import { type ReactNode, useEffect } from "react";
import { type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { useDispatch } from "react-redux";
import type { Cents } from "@/records/common";
import { confirmDisplay } from "@/store/actions/devices/asDisplay";
import type { Dispatch } from "@/store/reducer";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, ERROR, GRAY, LINE_WHITE, WHITE } from "@/ui/colors";
import { Spinner } from "@/ui/layout/Spinner";
import { SPACE, TOUCH } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";

/** Between what is shown and the edge of the glass. */
export const MARGIN = 48;

export const Page = ({ style, children }: { style?: StyleProp<ViewStyle>; children?: ReactNode }) => (
  <SafeAreaView style={styles.glass}>
    <View style={[styles.page, style]}>{children}</View>
  </SafeAreaView>
);

interface AmountProps {
  label?: string;
  amount: Cents | null | undefined;
  children: ReactNode;
}

/** A step of the payment: its amount on top, and in the room below what is asked of the customer. */
export const AmountPage = ({ label = "TOTAL AMOUNT", amount, children }: AmountProps) => (
  <Page>
    <TaveText style={texts.label}>{label}</TaveText>
    <TaveText numberOfLines={1} style={styles.amount}>
      {toDollars(amount, true)}
    </TaveText>
    <View style={styles.body}>{children}</View>
  </Page>
);

/** Until the register goes on. */
export const Waiting = ({ period }: { period?: number }) => (
  <>
    <Pings period={period} />
    <Spinner size={64} color={COLORS.ACCENT} />
  </>
);

/** How long a register may take to go on before it is asked where it stands. */
export const PATIENCE_MS = 5000;

/** While they are drawn, the register is asked for its state: one that it sent during an outage never comes again. */
export function Pings({ period = PATIENCE_MS }: { period?: number }) {
  const dispatch = useDispatch<Dispatch>();
  useEffect(() => {
    const pings = setInterval(() => dispatch(confirmDisplay("ping", "pong")), period);
    return () => clearInterval(pings);
  }, [dispatch, period]);
  return null;
}

export const Link = ({ children, onPress }: { children: string; onPress: () => void }) => (
  <Touchable onPress={onPress} style={styles.link}>
    <TaveText style={styles.linkText}>{children}</TaveText>
  </Touchable>
);

/** A link in the top left corner. */
export const CornerLink = (props: Parameters<typeof Link>[0]) => (
  <View style={styles.corner}>
    <Link {...props} />
  </View>
);

/** Says what went wrong, in a place that is kept free for it. Unlike a dialog, it goes with its screen. */
export const Failure = ({ children }: { children: string | null }) => (
  <View role="alert" style={styles.failure}>
    {!!children && <TaveText style={styles.failureText}>{children}</TaveText>}
  </View>
);

/** Buttons that share a row. */
export const Choices = ({ children }: { children: ReactNode }) => <View style={styles.choices}>{children}</View>;

interface TipButtonProps {
  label: string;
  /** Smaller, under the label. */
  note?: string;
  tall?: boolean;
  onPress: () => void;
}

export const TipButton = ({ label, note, tall, onPress }: TipButtonProps) => (
  <Touchable onPress={onPress} style={[styles.button, tall && styles.tall]}>
    <TaveText numberOfLines={1} style={[styles.buttonLabel, tall && styles.tallLabel]}>
      {label}
    </TaveText>
    {!!note && <TaveText style={texts.note}>{note}</TaveText>}
  </Touchable>
);

export const texts = StyleSheet.create({
  label: { fontSize: 20, letterSpacing: 1.5, color: COLORS.ACCENT, textAlign: "center" },
  title: { fontSize: 48, textAlign: "center" },
  question: { marginBottom: SPACE.XL, fontSize: 34, fontWeight: "500", color: GRAY, textAlign: "center" },
  note: { fontSize: 24, fontWeight: "400", color: GRAY, textAlign: "center" },
});

const styles = StyleSheet.create({
  glass: { flex: 1, backgroundColor: WHITE },
  page: { flex: 1, padding: MARGIN },
  amount: { fontSize: 80, textAlign: "center", fontVariant: ["tabular-nums"] },
  body: { flex: 1, alignItems: "center", justifyContent: "center" },
  link: {
    minHeight: TOUCH + SPACE.M,
    justifyContent: "center",
    paddingHorizontal: SPACE.M,
    marginHorizontal: -SPACE.M,
  },
  linkText: { fontSize: 26, color: COLORS.ACCENT, textAlign: "center" },
  corner: { position: "absolute", top: SPACE.XL, left: MARGIN, zIndex: 1 },
  failure: { minHeight: TOUCH, justifyContent: "center" },
  failureText: { fontSize: 20, fontWeight: "500", color: ERROR, textAlign: "center" },
  choices: { flexDirection: "row", gap: SPACE.L, width: "100%", maxWidth: 920, marginBottom: SPACE.L },
  button: {
    flex: 1,
    height: 92,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 2,
    borderRadius: 4,
    borderColor: LINE_WHITE,
  },
  tall: { height: 156 },
  buttonLabel: { fontSize: 30, color: COLORS.ACCENT },
  tallLabel: { fontSize: 44 },
});
