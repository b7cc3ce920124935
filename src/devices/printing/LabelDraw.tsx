import { createElement } from "react";
import { StyleSheet, View } from "react-native";
import { useSelector } from "react-redux";
import type { RootState } from "@/store/reducer";

/** Draws what waits to become a picture where nobody sees it. */
export function LabelDraw() {
  const views = useSelector(({ label }: RootState) => label.temp);
  return (
    <View style={styles.offScreen} pointerEvents="none" aria-hidden>
      {views.map(({ id, component }) => createElement(component, { key: id }))}
    </View>
  );
}

const styles = StyleSheet.create({ offScreen: { position: "absolute", left: -10_000 } });
