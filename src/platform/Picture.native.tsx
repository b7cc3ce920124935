import { Image } from "react-native";
import type { PictureProps } from "./contracts";

export const Picture = ({ uri, width, height, onLoad, onError }: PictureProps) => (
  <Image
    key={uri}
    source={{ uri }}
    resizeMode="contain"
    // Android holds a photo whole otherwise, some 50 MB of it for each tile in sight. What is printed wants every dot.
    resizeMethod={onLoad ? "auto" : "resize"}
    aria-hidden
    fadeDuration={0}
    onLoad={onLoad}
    onError={onError}
    style={{ width, height }}
  />
);
