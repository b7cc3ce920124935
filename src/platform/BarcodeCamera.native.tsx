/*
 * Scans through the tablet's camera once `useCamera` allows it, and passes the text of each code
 * to `onCode`. Nothing here filters repeats, so a code that stays in view may be handed over
 * again.
 */
import { type BarcodeType, CameraView } from "expo-camera";
import { StyleSheet } from "react-native";
import type { BarcodeCameraProps } from "./contracts";
import { useCamera } from "./useCamera";

/** All but QR codes. */
const barcodeTypes: BarcodeType[] = [
  "aztec",
  "codabar",
  "code128",
  "code39",
  "code93",
  "datamatrix",
  "ean13",
  "ean8",
  "itf14",
  "pdf417",
  "upc_a",
  "upc_e",
];

/** Shows what the camera sees, and hands over each barcode in it. */
export function BarcodeCamera({ front, qr, onCode, renderProblem }: BarcodeCameraProps) {
  const isAllowed = useCamera();
  // Null is not yet an answer: drawing nothing keeps the problem from flashing up before there is
  // one.
  if (isAllowed === null) return null;
  if (!isAllowed) return renderProblem("The camera can't be used. Allow it in this tablet's settings.");
  // `qr` switches between the two sets, so one camera never reads QR codes and the other kinds
  // together.
  return (
    <CameraView
      facing={front ? "front" : "back"}
      mute
      barcodeScannerSettings={{ barcodeTypes: qr ? ["qr"] : barcodeTypes }}
      onBarcodeScanned={({ data }) => onCode(data)}
      style={styles.preview}
    />
  );
}

const styles = StyleSheet.create({ preview: { flex: 1 } });
