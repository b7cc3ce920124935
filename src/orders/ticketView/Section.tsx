import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { ShadowBox } from "@/ui/layout/ShadowBox";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { SpacedRow } from "./SpacedRow";
import { type HeaderAction, TransactionHeader } from "./TransactionHeader";

// What the cards of a ticket are made of.

export const Section = ({ title, action, children }: { title: string; action?: HeaderAction; children: ReactNode }) => (
  <ShadowBox role="region" aria-label={title} style={styles.card}>
    <TransactionHeader label={title} {...action} />
    <View style={styles.body}>{children}</View>
  </ShadowBox>
);

/** Something at the left, and what it comes to at the right. Long texts wrap. */
export const Entry = ({ label, children }: { label: string; children: ReactNode }) => (
  <SpacedRow style={styles.entry}>
    <TaveText style={styles.label}>{label}</TaveText>
    <TaveText style={styles.amount}>{children}</TaveText>
  </SpacedRow>
);

/** What somebody wrote or answered. An empty answer is one, too. */
export const Remark = ({ label, text }: { label: string; text: string }) => (
  <SpacedRow style={styles.entry}>
    <TaveText style={styles.subject}>{label}</TaveText>
    <TaveText style={styles.remark}>{text}</TaveText>
  </SpacedRow>
);

export const Plain = ({ children }: { children?: string | null }) =>
  children ? <TaveText style={styles.plain}>{children}</TaveText> : null;

/** What an empty card says. */
export const Nothing = ({ children }: { children: string }) => <TaveText style={styles.nothing}>{children}</TaveText>;

export const ButtonRow = ({ children }: { children: ReactNode }) => <View style={styles.buttons}>{children}</View>;

/** Narrower than the usual one: two stand side by side in a small pane. */
export const RowButton = ({ containerStyle, ...props }: TaveButton["props"]) => (
  <TaveButton flex {...props} containerStyle={[styles.button, containerStyle]} textStyle={styles.buttonText} />
);

const styles = StyleSheet.create({
  card: { marginTop: SPACE.XL, paddingVertical: SPACE.XL },
  body: { marginTop: SPACE.XS },
  entry: { marginTop: SPACE.M, alignItems: "flex-start" },
  label: { flex: 1, fontSize: 18, fontWeight: "500" },
  amount: { fontSize: 18, fontWeight: "500", textAlign: "right" },
  subject: { maxWidth: "50%", fontSize: 16 },
  remark: { flex: 1, fontSize: 16, fontWeight: "400", textAlign: "right" },
  plain: { marginTop: SPACE.XS, fontSize: 16, fontWeight: "400" },
  nothing: { marginTop: SPACE.M, fontSize: 18, fontWeight: "400", textAlign: "center", color: COLORS.TEXT_DARK_GRAY },
  buttons: { flexDirection: "row", gap: SPACE.M, marginTop: SPACE.L },
  button: { paddingHorizontal: SPACE.S },
  buttonText: { flexShrink: 1, fontSize: 18 },
});
