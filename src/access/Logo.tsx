import { Image } from "react-native";

/** The product's own banner, also on the error screen and in the side menu. */
export const Logo = () => (
  <Image
    source={require("../../assets/images/landing/banner.png")}
    style={{ width: 174, height: 62 }}
    accessibilityLabel="Tavero"
  />
);
