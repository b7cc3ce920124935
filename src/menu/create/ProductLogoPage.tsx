/*
 * Lets the user choose a picture, from presets or the device, and a colour for the tile with
 * letters. Both strips are drawn by the same square function, which reads the choice from the
 * wizard's form and writes it back there. Before the user goes off to pick a picture, hold offers
 * all entries under the id "new", the one that the wizard asks for when it opens.
 */
import type { ReactNode } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { Picture } from "@/platform/Picture";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { FormError } from "@/ui/fields/FormError";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { darken } from "@/values/colors";
import { ProductImageSelector } from "../fields/ProductImageSelector";
import { type ProductValues, presetImages } from "./productValues";
import type { WizardForm } from "./WizardModal";

/** For a tile with letters in the place of a picture. */
// biome-ignore format: a table
const PRODUCT_COLORS = [
  "5CAABC", "438ABE", "B195CD", "75B673", "ADCF7A", "7FC19D",
  "EC9760", "E99235", "DA755E", "C25B7E", "F1BC52", "EBC149",
];

interface Props {
  /**
   * The form is shared by all steps, so the values held here include those of the earlier pages.
   */
  options: WizardForm<ProductValues>;
  onUploading: (isUploading: boolean) => void;
}

/** What a new product's tile looks like. */
export function ProductLogoPage({ options, onUploading }: Props) {
  // Draws one choice of a strip, which acts as a radio button. The value is both the React key and
  // what is stored, so it must be unique within its strip. A colour is stored without the "#",
  // which is added only for drawing.
  const square = (name: "logo" | "color", value: string, label: string, content: ReactNode) => {
    // Compares with the form rather than keeping a choice of its own, so a logo that comes from
    // the device leaves every preset unmarked.
    const isChosen = options.values[name] === value;
    return (
      <Touchable
        key={value}
        role="radio"
        aria-label={label}
        aria-checked={isChosen}
        onPress={() => options.setFieldValue(name, value)}
        style={[styles.frame, isChosen && styles.chosen]}
      >
        <View style={[styles.square, name === "color" && { backgroundColor: `#${value}` }]}>{content}</View>
      </Touchable>
    );
  };
  // Logo and colour are separate values, and choosing one leaves the other as it was. Only the
  // logo has a rule in the wizard, hence the single FormError.
  return (
    <>
      <TaveText style={styles.heading}>Select a preset logo or an image from your device.</TaveText>
      <ProductImageSelector
        options={options}
        name="logo"
        hold={() => ({ id: "new", entries: options.values })}
        onUploading={onUploading}
      />
      <FormError options={options} name="logo" />
      <Strip label="Preset logos">
        {presetImages.map((uri) => square("logo", uri, nameOf(uri), <Picture uri={uri} width={SIZE} height={SIZE} />))}
      </Strip>
      <TaveText style={styles.heading}>Select an icon for display on the POS</TaveText>
      <TaveText style={styles.optional}>Optional</TaveText>
      <Strip label="Icon colors">
        {PRODUCT_COLORS.map((color, at) =>
          square(
            "color",
            color,
            `Color ${at + 1}`,
            <TaveText style={[styles.letters, { color: `#${darken(color, 0.3)}` }]}>AA</TaveText>,
          ),
        )}
      </Strip>
    </>
  );
}

/**
 * The radiogroup role ties the squares together for screen readers, which need the label to tell
 * the two strips apart.
 */
const Strip = ({ label, children }: { label: string; children: ReactNode }) => (
  <ScrollView horizontal role="radiogroup" aria-label={label} style={styles.strip}>
    {children}
  </ScrollView>
);

/** "bakery" of ".../default-product-bakery.jpg". */
const nameOf = (uri: string) => uri.replace(/^.*-|\.\w+$/g, "");

/**
 * Used for the square and for the picture inside it, which have to agree for the preset to fill
 * its tile.
 */
const SIZE = 100;

/**
 * The frame has its border at all times and only the colour changes, so choosing a square doesn't
 * shift its neighbours. Padding and border add 3 each, which is why the outer radius is 6 more
 * than the inner one: a square of 100 takes up 112.
 */
const styles = StyleSheet.create({
  heading: { marginTop: SPACE.XL, fontWeight: "500" },
  optional: { fontSize: 16, fontWeight: "400", color: COLORS.TEXT_LIGHT_GRAY },
  strip: { flexGrow: 0, marginTop: SPACE.L },
  frame: { padding: 3, borderWidth: 3, borderRadius: RADIUS + 6, borderColor: "transparent" },
  chosen: { borderColor: COLORS.ACCENT },
  square: {
    width: SIZE,
    height: SIZE,
    alignItems: "center",
    justifyContent: "center",
    overflow: "hidden",
    borderRadius: RADIUS,
    backgroundColor: COLORS.BACKGROUND,
  },
  letters: { fontSize: 40, lineHeight: 48 },
});
