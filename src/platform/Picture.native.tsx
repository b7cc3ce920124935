import { Image } from "react-native";
import type { PictureProps } from "./contracts";

export const Picture = ({ uri, width, height, onLoad, onError }: PictureProps) => (
  <Image
    key={uri}
    source={{ uri }}
    resizeMode="contain"
    aria-hidden
    fadeDuration={0}
    onLoad={onLoad}
    onError={onError}
    style={{ width, height }}
  />
);
