import { useLayoutEffect, useRef, useState } from "react";
import { StyleSheet, type TextStyle, View } from "react-native";
import { getObjectImage } from "@/backoffice/images";
import { PrintedPicture } from "@/devices/pictures/PrintedPicture";
import { PrintedText } from "@/devices/pictures/PrintedText";
import type { Time } from "@/records/common";
import type { LabelTemplate } from "@/records/printers";
import type { RootState } from "@/store/reducer";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { dayjs } from "@/values/dates";
import { Barcode, encodeBarcode } from "./Barcode";

type Shop = Pick<RootState["shop"], "location" | "employee"> & {
  /** When somebody asked for it: a printer that was off may come to it an hour later. */
  time?: Time;
};
type Line = LabelTemplate["LINES"][number];

const WIDTH = 360;
/** The frame's room and border, on both sides. */
const FRAME = 2 * (SPACE.M + 1);

/** A prep label, on the screen and on paper. */
export function Label({ label, shop }: { label: LabelTemplate; shop: Shop }) {
  const frame = useRef<View>(null);
  const [width, setWidth] = useState(WIDTH);
  // A roll may leave it less room. Measured at once: the picture is taken before any `onLayout`.
  useLayoutEffect(() => setWidth(Math.round(frame.current?.getBoundingClientRect?.().width || WIDTH)), []);
  return (
    <View ref={frame} style={styles.frame}>
      {label.LINES.map((line, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a line has only its place
        <LabelLine key={at} line={line} shop={shop} width={width - FRAME} />
      ))}
    </View>
  );
}

function LabelLine({ line, shop, width }: { line: Line; shop: Shop; width: number }) {
  if (line.TYPE === "IMAGE") {
    return <PrintedPicture uri={getObjectImage(line, "CONTENT", "appicon.png")} width={width} height={40} />;
  }
  const [paddingTop = 0, paddingRight = 0, paddingBottom = 0, paddingLeft = 0] = line.PADDING.split(" ").map(
    (part) => Number.parseInt(part, 10) || 0,
  );
  const padding = { paddingTop, paddingRight, paddingBottom, paddingLeft };
  const modules = line.TYPE === "BARCODE" ? encodeBarcode(line.CONTENT) : null;
  if (!modules) return <PrintedText style={[styleOf(line), padding]}>{textOf(line, shop)}</PrintedText>;
  return (
    <View style={padding}>
      <Barcode modules={modules} width={width - paddingLeft - paddingRight} />
    </View>
  );
}

const styleOf = ({ FONT_SIZE, FONT_STYLE: letters }: Line): TextStyle => ({
  fontSize: Number(FONT_SIZE),
  fontWeight: letters.includes("b") ? "700" : "400",
  textDecorationLine: letters.includes("u") ? "underline" : letters.includes("s") ? "line-through" : "none",
});

function textOf({ TYPE, CONTENT }: Line, { location, employee, time }: Shop): string {
  if (TYPE === "DATE") return dayjs(time).format("h:mma dddd MMM Do YYYY");
  if (TYPE === "EMPLOYEE") return employee?.FULL_NAME ?? "Sample Employee";
  if (TYPE === "DEVICE") return `${location?.NAME ?? ""}s Device`;
  return TYPE === "BARCODE" ? "Invalid  Barcode" : (CONTENT ?? "");
}

const styles = StyleSheet.create({
  frame: { width: WIDTH, maxWidth: "100%", padding: SPACE.M, borderWidth: 1, borderColor: COLORS.BORDER },
});
