import type { ReactNode, Ref } from "react";
import { StyleSheet } from "react-native";
import { Grabber } from "@/ui/dialogs/Grabber";
import { Sheet, type SheetProps } from "@/ui/dialogs/Sheet";
import { SPACE } from "@/ui/sizes";

interface Props extends Pick<SheetProps, "label" | "height"> {
  ref: Ref<Sheet>;
  children: () => ReactNode;
}

/** The frame of both editors of a dashboard. Without a height it reaches nearly to the top. */
export const DashboardSheet = ({ children, ...sheet }: Props) => (
  <Sheet {...sheet} inset={{ top: sheet.height ? 0 : 125, left: SPACE.XL, right: SPACE.XL }} style={styles.sheet}>
    {() => (
      <>
        <Grabber />
        {children()}
      </>
    )}
  </Sheet>
);

const styles = StyleSheet.create({ sheet: { borderBottomLeftRadius: 0, borderBottomRightRadius: 0 } });
