import { Image } from "react-native";

/** The product's own banner, also on the error screen and in the side menu. */
export const Logo = ({ width = 174 }) => (
  <Image
    source={require("../../assets/images/landing/banner.png")}
    style={{ width, height: 62 }}
    resizeMode="contain"
    accessibilityLabel="Tavero"
  />
);
