import { createElement } from "react";
import { StyleSheet, View } from "react-native";
import { useSelector } from "react-redux";
import type { RootState } from "@/store/reducer";
import { printDrawing } from "../pictures/printDrawing";
import { setPainter } from "./printJob";

setPainter(printDrawing);

/**
 * Draws what waits to become a picture, labels and receipts alike, where nobody sees it. It has to be mounted wherever a
 * device prints.
 */
export function LabelDraw() {
  const views = useSelector(({ label }: RootState) => label.temp);
  return (
    <View style={styles.offScreen} pointerEvents="none" aria-hidden>
      {views.map(({ id, component }) => createElement(component, { key: id }))}
    </View>
  );
}

// Without a size of its own: a long receipt must not make the page scroll.
const styles = StyleSheet.create({
  offScreen: { position: "absolute", left: -10_000, width: 0, height: 0, overflow: "hidden" },
});
