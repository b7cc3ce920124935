// What the kiosk's screens are made of. All is a size larger than on a register: customers stand further away.
import type { ComponentProps, ReactNode } from "react";
import { Image, type ImageSourcePropType, StyleSheet, type TextProps, View } from "react-native";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, GRAY, WHITE } from "@/ui/colors";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";

/** The white panel that fills a screen. */
export const Panel = ({ children }: { children: ReactNode }) => (
  <BackgroundScreen>
    <View style={styles.panel}>{children}</View>
  </BackgroundScreen>
);

interface HeaderProps {
  /** What the way back is called. */
  back?: string;
  onBack: () => void;
  isBackDisabled?: boolean;
  right?: ReactNode;
  children?: ReactNode;
}

export const Header = ({ back = "Back", onBack, isBackDisabled, right, children }: HeaderProps) => (
  <View style={styles.header}>
    <View style={styles.side}>
      <Touchable onPress={onBack} disabled={isBackDisabled} style={[styles.back, isBackDisabled && styles.dimmed]}>
        <Icon name="chevron-left" size={18} color={COLORS.ACCENT} />
        <TaveText style={styles.backText}>{back}</TaveText>
      </Touchable>
    </View>
    <View style={styles.middle}>{children}</View>
    <View style={[styles.side, styles.right]}>{right}</View>
  </View>
);

export const Title = ({ style, ...props }: TextProps) => (
  <TaveText role="heading" {...props} style={[styles.title, style]} />
);

/** Under a title. */
export const Subtitle = ({ style, ...props }: TextProps) => <TaveText {...props} style={[styles.subtitle, style]} />;

/** Takes the room that is left, as far as that suits a picture. */
export const Illustration = ({ source }: { source: ImageSourcePropType }) => (
  <View style={styles.room}>
    <Image source={source} resizeMode="contain" aria-hidden style={styles.picture} />
  </View>
);

/** What a screen is there for. */
export const LargeButton = ({ containerStyle, textStyle, ...props }: ComponentProps<typeof TaveButton>) => (
  <TaveButton {...props} containerStyle={[styles.button, containerStyle]} textStyle={[styles.label, textStyle]} />
);

/** In the middle of a wide panel, as wide as is good to read. */
export const column = (maxWidth: number) =>
  ({ width: "100%", maxWidth, alignSelf: "center", paddingHorizontal: SPACE.XL }) as const;

const styles = StyleSheet.create({
  panel: { flex: 1, borderRadius: RADIUS, overflow: "hidden", backgroundColor: WHITE },
  header: {
    minHeight: 96,
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.M,
    paddingVertical: SPACE.L,
    paddingHorizontal: SPACE.XL,
  },
  side: { flex: 1, minWidth: 88, alignItems: "flex-start" },
  right: { alignItems: "flex-end" },
  middle: { flexShrink: 1 },
  back: { height: 56, flexDirection: "row", alignItems: "center", gap: SPACE.M, paddingHorizontal: SPACE.S },
  backText: { color: COLORS.ACCENT },
  dimmed: { opacity: 0.4 },
  title: { fontSize: 32, textAlign: "center" },
  subtitle: { fontSize: 22, fontWeight: "500", textAlign: "center", color: GRAY },
  room: { flex: 1, minHeight: 120, alignSelf: "stretch", alignItems: "center", justifyContent: "center" },
  picture: { position: "absolute", width: "100%", height: "100%", maxWidth: 640 },
  button: { minHeight: 72, paddingHorizontal: SPACE.XL },
  label: { flexShrink: 1, fontSize: 24 },
});
