import FontAwesome5 from "@expo/vector-icons/FontAwesome5";
import { DMSans_400Regular } from "@expo-google-fonts/dm-sans/400Regular";
import { DMSans_500Medium } from "@expo-google-fonts/dm-sans/500Medium";
import { DMSans_600SemiBold } from "@expo-google-fonts/dm-sans/600SemiBold";
import { DMSans_700Bold } from "@expo-google-fonts/dm-sans/700Bold";
import { loadAsync } from "expo-font";
import { type StyleProp, StyleSheet, type TextStyle } from "react-native";

// The whole Montserrat weighs six times as much; this is its Latin part.
const Montserrat_400Regular = require("../../assets/fonts/Montserrat_400Regular.ttf");
const Montserrat_700Bold = require("../../assets/fonts/Montserrat_700Bold.ttf");

const icons = FontAwesome5.font as Record<string, number>;

/** For the start-up: texts and icons can be drawn once it resolves. */
export const loadFonts = () =>
  loadAsync({
    DMSans_400Regular,
    DMSans_500Medium,
    DMSans_600SemiBold,
    DMSans_700Bold,
    Montserrat_400Regular,
    Montserrat_700Bold,
    "FontAwesome5Free-Solid": icons["FontAwesome5Free-Solid"]!,
    "FontAwesome5Free-Regular": icons["FontAwesome5Free-Regular"]!,
  });

/** By face, from light to bold: the lightest weight that each file serves. */
const files: Record<string, [number, string][]> = {
  "DM Sans": [
    [0, "DMSans_400Regular"],
    [500, "DMSans_500Medium"],
    [600, "DMSans_600SemiBold"],
    [700, "DMSans_700Bold"],
  ],
  Montserrat: [
    [0, "Montserrat_400Regular"],
    [600, "Montserrat_700Bold"],
  ],
};

/**
 * Styles one over the other, as a text element needs them: every weight of a face is a font file and family of its own,
 * and a weight beside it would make the platform embolden the bold.
 */
export function textStyle(...styles: StyleProp<TextStyle>[]): TextStyle {
  const { fontWeight, ...style } = StyleSheet.flatten(styles);
  const face = files[style.fontFamily ?? "DM Sans"];
  if (!face) return { ...style, fontWeight };
  const weight = fontWeight === "bold" ? 700 : Number.parseInt(String(fontWeight ?? 400), 10) || 400;
  return { ...style, fontFamily: face.findLast(([least]) => weight >= least)![1] };
}
