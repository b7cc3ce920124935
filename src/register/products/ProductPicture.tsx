import { useState } from "react";
import { getObjectImage } from "@/backoffice/images";
import { Picture } from "@/platform/Picture";
import type { Shown } from "./productMarks";

/** The small copy of a product's picture, or the picture that it names as its small one. */
export function ProductPicture({ product, height }: { product: Shown; height: number }) {
  const small = getObjectImage(product, "LOGO", "appicon.png", true);
  const [missing, setMissing] = useState<string>();
  const uri = small === missing ? getObjectImage(product, "LOGO_LOW", "appicon.png") : small;
  return <Picture uri={uri} width="100%" height={height} onError={() => setMissing(small)} />;
}
