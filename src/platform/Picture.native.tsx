import { Image } from "react-native";
import type { PictureProps } from "./contracts";

export const Picture = ({ uri, width, height, onError }: PictureProps) => (
  <Image key={uri} source={{ uri }} resizeMode="contain" aria-hidden onError={onError} style={{ width, height }} />
);
