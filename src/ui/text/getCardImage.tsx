import { Image, type ImageSourcePropType } from "react-native";

const brands: Record<string, { source: ImageSourcePropType; height: number }> = {
  mastercard: { source: require("../../../assets/images/card/types/mastercard.png"), height: 35.5 },
  visa: { source: require("../../../assets/images/card/types/visa.png"), height: 15.25 },
  "american express": { source: require("../../../assets/images/card/types/american.png"), height: 14.5 },
  discover: { source: require("../../../assets/images/card/types/discover.png"), height: 8.25 },
};

/** The logo of a card's brand, if it is one of the four, however it is written. */
export function getCardImage(brand: string) {
  const card = brands[brand.toLowerCase()];
  return card ? (
    <Image source={card.source} aria-label={brand} resizeMode="cover" style={{ width: 50, height: card.height }} />
  ) : null;
}
