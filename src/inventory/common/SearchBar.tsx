import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";

/** Above the rows of a full dialog: a search box, and perhaps a choice that narrows them. */
export const SearchBar = ({ children }: { children: ReactNode }) => <View style={searchStyles.bar}>{children}</View>;

export const searchStyles = StyleSheet.create({
  bar: {
    flexDirection: "row",
    gap: SPACE.M,
    paddingVertical: SPACE.L,
    paddingHorizontal: SPACE.XL,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  choice: { width: 260 },
});
