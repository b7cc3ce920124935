import type { ReactNode } from "react";
import { KeyboardAvoidingView, ScrollView, StyleSheet, View } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, TAVE_RED, WHITE } from "@/ui/colors";
import { Icon } from "@/ui/text/Icon";
import { MarlText } from "@/ui/text/MarlText";
import { TaveText } from "@/ui/text/TaveText";
import { Logo } from "./Logo";

interface Props {
  title: string;
  line?: string;
  onBack: () => void;
  children: ReactNode;
  /** At the bottom right, above the keyboard. */
  corner?: ReactNode;
}

/** A page between the landing page and the register: the way back, a question, and what answers it. */
export const SignInPage = ({ title, line, onBack, children, corner }: Props) => (
  <SafeAreaView style={styles.page}>
    <View style={styles.header}>
      <Touchable style={styles.back} onPress={onBack}>
        <Icon name="arrow-left" size={18} color={COLORS.TEXT_LIGHT_BLACK} />
        <TaveText>Back</TaveText>
      </Touchable>
      <Logo />
    </View>
    <KeyboardAvoidingView style={styles.body} behavior="padding">
      {/* The keyboard's room is padding, which the corner would ignore. */}
      <View style={styles.body}>
        <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
          <TaveText style={styles.title} role="heading">
            {title}
          </TaveText>
          {line && (
            <MarlText dm style={styles.line}>
              {line}
            </MarlText>
          )}
          <View style={styles.answer}>{children}</View>
        </ScrollView>
        {corner && <View style={styles.corner}>{corner}</View>}
      </View>
    </KeyboardAvoidingView>
  </SafeAreaView>
);

/** What went wrong, under the field that it belongs to. */
export const ErrorLine = ({ children, center }: { children: string; center?: boolean }) => (
  <MarlText dm style={[styles.error, center && styles.center]} role="alert">
    {children}
  </MarlText>
);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: WHITE },
  header: { height: 96, alignItems: "center", justifyContent: "center" },
  back: {
    position: "absolute",
    left: 24,
    height: 48,
    paddingHorizontal: 16,
    flexDirection: "row",
    alignItems: "center",
    gap: 12,
  },
  body: { flex: 1 },
  // High up: the keyboard takes the lower half of the screen.
  content: { width: "100%", maxWidth: 640, alignSelf: "center", padding: 24, paddingTop: 40 },
  title: { fontSize: 32 },
  line: { marginTop: 8, fontSize: 18, lineHeight: 26, color: COLORS.TEXT_DARK_GRAY },
  answer: { marginTop: 24 },
  error: { marginTop: 16, fontSize: 16, fontWeight: "600", color: TAVE_RED },
  center: { textAlign: "center" },
  corner: { position: "absolute", right: 40, bottom: 40 },
});
