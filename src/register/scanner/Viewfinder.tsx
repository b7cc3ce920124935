/*
 * Lays a white frame over a camera's picture to show where the code belongs. `Viewfinder` puts the
 * barcode camera inside `CameraFrame`, which takes other cameras as children too. The frame lets
 * touches through to what lies beneath, and a problem is drawn over everything as plain text.
 */
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { BarcodeCamera } from "@/platform/BarcodeCamera";
import type { BarcodeCameraProps } from "@/platform/contracts";
import { COLORS, WHITE } from "@/ui/colors";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

/** What the camera sees, under a frame to hold a barcode in; or why it sees nothing. */
export const Viewfinder = (props: Omit<BarcodeCameraProps, "renderProblem">) => (
  <CameraFrame isSquare={props.qr}>
    <BarcodeCamera {...props} renderProblem={renderProblem} />
  </CameraFrame>
);

/** The same around any camera. */
export const CameraFrame = ({ isSquare, children }: { isSquare?: boolean; children: ReactNode }) => (
  <View style={styles.preview}>
    {children}
    <View style={styles.finder} pointerEvents="none">
      <View style={[styles.frame, isSquare && styles.square]} />
    </View>
  </View>
);

/**
 * Defined once outside the components, so the camera gets the same function on each render.
 */
export const renderProblem = (text: string) => (
  <View style={styles.problem}>
    <TaveText style={styles.problemText}>{text}</TaveText>
  </View>
);

/**
 * The frame shrinks with its parent: at a width of 400, 80% allows 320 instead of 420. `square`
 * comes later in the style list and replaces width and height, while the limit of 80% still holds.
 */
const styles = StyleSheet.create({
  preview: { flex: 1, backgroundColor: COLORS.TEXT_BLACK },
  finder: { ...StyleSheet.absoluteFill, alignItems: "center", justifyContent: "center" },
  frame: { width: 420, maxWidth: "80%", height: 220, borderWidth: 4, borderRadius: RADIUS, borderColor: WHITE },
  square: { width: 280, height: 280 },
  problem: {
    ...StyleSheet.absoluteFill,
    zIndex: 1, // over the finder, which has nothing to find
    alignItems: "center",
    justifyContent: "center",
    padding: SPACE.XXL,
    backgroundColor: COLORS.TEXT_BLACK,
  },
  problemText: { maxWidth: 560, fontWeight: "500", lineHeight: 32, textAlign: "center", color: WHITE },
});
