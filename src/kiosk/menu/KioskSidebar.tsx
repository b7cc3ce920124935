/*
 * Draws the column beside the menu: a logo from the settings, a scrolling list of category tabs,
 * and a button to leave. It holds no state of its own; the chosen category comes in as a prop and
 * a press goes out through a handler.
 */
import { memo } from "react";
import { Image, ScrollView, StyleSheet, View } from "react-native";
import { getObjectImage } from "@/backoffice/images";
import { RegisterCategory } from "@/register/products/RegisterSidebar";
import type { KioskState } from "@/store/slices/kiosk";
import { Touchable } from "@/ui/buttons/Touchable";
import { VEILS, WHITE } from "@/ui/colors";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

/**
 * Just these two parts of the kiosk's state are taken. With the whole of it as a prop, any change
 * to the cart would defeat the memo.
 */
interface Props extends Pick<KioskState, "categories" | "settings"> {
  /** The `ID` of the chosen one. */
  category: number | null;
  /**
   * This and `onExit` must be the same functions from render to render, or the memo never holds.
   */
  onCategory: (ID: number) => void;
  onExit: () => void;
}

/** The logo, the categories and the way out. Neither a letter in the search nor a change of the cart redraws them. */
export const KioskSidebar = memo(({ categories, settings, category, onCategory, onExit }: Props) => {
  // A category needs the kiosk flag and at least one product; a missing list counts as an empty
  // one. Whether those products are available right now is not looked at here.
  const offered = categories.filter(({ PRODUCTS, KIOSK_ENABLED }) => KIOSK_ENABLED === 1 && PRODUCTS?.length);
  return (
    <View style={styles.side}>
      <Image
        source={{ uri: getObjectImage(settings, "KIOSK_LOGO", "appicon.png") }}
        resizeMethod="resize"
        aria-hidden
        style={styles.logo}
      />
      <ScrollView
        role="tablist"
        aria-label="Categories"
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        contentContainerStyle={styles.tabs}
      >
        {offered.map(({ ID, NAME }) => (
          <RegisterCategory key={ID} page={ID} label={NAME} active={ID === category} onPress={onCategory} />
        ))}
      </ScrollView>
      <Touchable onPress={onExit} style={styles.exit}>
        <TaveText style={styles.exitText}>Exit Order</TaveText>
      </Touchable>
    </View>
  );
});

/**
 * The percentage takes over on narrow screens: of a width of 700, 22% is 154, less than the fixed
 * 175.
 */
const styles = StyleSheet.create({
  side: { width: 175, maxWidth: "22%" },
  logo: {
    width: 82,
    height: 82,
    alignSelf: "center",
    marginTop: SPACE.S,
    marginBottom: SPACE.XL,
    borderRadius: RADIUS,
  },
  tabs: { gap: SPACE.S },
  exit: {
    marginHorizontal: SPACE.M,
    marginTop: SPACE.M,
    paddingVertical: SPACE.M,
    borderWidth: 1,
    borderRadius: RADIUS,
    borderColor: VEILS.LINE_ON_DARK,
  },
  exitText: { fontSize: 20, textAlign: "center", color: WHITE },
});
