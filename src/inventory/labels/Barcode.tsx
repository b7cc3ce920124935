import Code128 from "jsbarcode/bin/barcodes/CODE128/CODE128_AUTO";
import { use } from "react";
import Svg, { Path } from "react-native-svg";
import { DotsPerUnit } from "@/devices/pictures/PrintedPicture";
import { BLACK } from "@/ui/colors";

const HEIGHT = 50;
/** Blank modules on either side, without which a scanner finds no start. */
const QUIET = 10;
const WIDEST_MODULE = 2;

/** The modules of a text in Code 128; null for one that it can't hold. */
export function encodeBarcode(text: string | null): string | null {
  if (!text || [...text].some((character) => character > "\x7f")) return null;
  const code = new Code128(text, {});
  return code.valid() ? code.encode().data : null;
}

/** Bars as wide as the room allows, each of whole dots: rounded ones would read as others. */
export function Barcode({ modules, width }: { modules: string; width: number }) {
  const dots = use(DotsPerUnit);
  const fitting = Math.min(width / (modules.length + 2 * QUIET), WIDEST_MODULE);
  const module = Math.floor(fitting * dots) / dots || fitting;
  const left = Math.round(((width - modules.length * module) / 2) * dots) / dots;
  const bars = [...modules.matchAll(/1+/g)].map(
    ({ index, 0: { length } }) => `M${left + index * module} 0h${length * module}v${HEIGHT}h${-length * module}z`,
  );
  return (
    <Svg width={width} height={HEIGHT} role="img" aria-label="Barcode">
      <Path d={bars.join("")} fill={BLACK} />
    </Svg>
  );
}
