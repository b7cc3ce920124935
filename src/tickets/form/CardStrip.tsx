import { ScrollView, StyleSheet } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { ShadowBox } from "@/ui/layout/ShadowBox";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

interface Props<Item> {
  heading: string;
  items: Item[];
  /** What its card says; the first is its title. */
  linesOf: (item: Item) => string[];
  onPress: (item: Item) => void;
}

/** A row of small cards that scrolls sideways. */
export const CardStrip = <Item,>({ heading, items, linesOf, onPress }: Props<Item>) => (
  <>
    <TaveText role="heading" style={styles.heading}>
      {heading}
    </TaveText>
    <ScrollView
      horizontal
      keyboardShouldPersistTaps="handled"
      style={styles.strip}
      contentContainerStyle={styles.cards}
    >
      {items.length === 0 && <TaveText style={styles.text}>None so far</TaveText>}
      {items.map((item, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the list is only ever replaced as a whole
        <Touchable key={place} onPress={() => onPress(item)} style={styles.touch}>
          <ShadowBox light style={styles.card}>
            {linesOf(item).map((line, at) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: as above
              <TaveText key={at} numberOfLines={at ? 2 : 1} style={at ? styles.text : styles.title}>
                {line}
              </TaveText>
            ))}
          </ShadowBox>
        </Touchable>
      ))}
    </ScrollView>
  </>
);

const styles = StyleSheet.create({
  heading: { fontWeight: "500" },
  strip: { flexGrow: 0, marginHorizontal: -SPACE.S },
  cards: { gap: SPACE.M, padding: SPACE.S },
  touch: { width: 250, borderRadius: RADIUS },
  card: { flex: 1, marginTop: 0, paddingVertical: SPACE.M, paddingHorizontal: SPACE.L },
  title: { fontSize: 17, lineHeight: 24 },
  text: { fontSize: 15, lineHeight: 20, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
});
