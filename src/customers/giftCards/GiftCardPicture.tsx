/*
 * Shows the picture of a gift card, either one bundled with the app or one loaded by its key from
 * the back office's images. The form of `logo` alone decides which.
 */
import { Image } from "react-native";
import { getUrl } from "@/backoffice/images";
import { RADIUS } from "@/ui/sizes";

/** The card pictures that come with the app. */
const LOGOS = [
  { ID: 1, IMAGE: require("../../../assets/images/giftcards/GiftCard1.png") },
  { ID: 2, IMAGE: require("../../../assets/images/giftcards/GiftCard2.png") },
  { ID: 3, IMAGE: require("../../../assets/images/giftcards/GiftCard3.png") },
  { ID: 4, IMAGE: require("../../../assets/images/giftcards/GiftCard4.png") },
  { ID: 5, IMAGE: require("../../../assets/images/giftcards/GiftCard5.png") },
  { ID: 6, IMAGE: require("../../../assets/images/giftcards/GiftCard6.png") },
  { ID: 7, IMAGE: require("../../../assets/images/giftcards/GiftCard7.png") },
  { ID: 8, IMAGE: require("../../../assets/images/giftcards/GiftCard8.png") },
  { ID: 9, IMAGE: require("../../../assets/images/giftcards/GiftCard9.png") },
  { ID: 12, IMAGE: require("../../../assets/images/giftcards/GiftCard12.png") },
  { ID: 13, IMAGE: require("../../../assets/images/giftcards/GiftCard13.png") },
  { ID: 14, IMAGE: require("../../../assets/images/giftcards/GiftCard14.png") },
];

/** A card's `LOGO` is the number of one of `LOGOS`, or the key of a picture that the location has uploaded. */
export function GiftCardPicture({ logo, width }: { logo: string | number | null; width: number }) {
  // Number and text become the same key, so 12 and "12" find the same picture; null becomes an
  // empty key.
  const key = String(logo ?? "");
  // An unlisted number such as 10 falls back to the first picture, and so does an empty key.
  const own = LOGOS.find(({ ID }) => String(ID) === key) ?? LOGOS[0]!;
  // Only a key with something other than digits in it is loaded by URL.
  const source = /^\d*$/.test(key) ? own.IMAGE : { uri: getUrl(key) };
  // The height follows from the width: 176 wide gives 110 high.
  return <Image source={source} aria-hidden style={{ width, height: width / 1.6, borderRadius: RADIUS }} />;
}
