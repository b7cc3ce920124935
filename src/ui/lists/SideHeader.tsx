/*
 * Draws a bar of fixed height with a menu button, which carries the unread dot, and a title cut to
 * one line. Pressing the button calls what `useOpenDrawer` returned.
 */
import { StyleSheet, View } from "react-native";
import { UnreadDot, useOpenDrawer } from "../buttons/DrawerButton";
import { Touchable } from "../buttons/Touchable";
import { COLORS, WHITE } from "../colors";
import { RADIUS, SPACE } from "../sizes";
import { Icon } from "../text/Icon";
import { TaveText } from "../text/TaveText";

/** The title of a side list, with the way to the side menu. */
export function SideHeader({ title }: { title: string }) {
  // Fetched while drawing, because a hook can't be called from within the press handler.
  const openDrawer = useOpenDrawer();
  return (
    <View style={styles.header}>
      <Touchable room aria-label="Menu" style={styles.menu} onPress={openDrawer}>
        <Icon name="bars" size={24} color={COLORS.TEXT_LIGHT_BLACK} />
        <UnreadDot left={-6} top={-10} />
      </Touchable>
      <TaveText numberOfLines={1}>{title}</TaveText>
    </View>
  );
}

const styles = StyleSheet.create({
  header: {
    flexDirection: "row",
    alignItems: "center",
    height: 64,
    paddingHorizontal: 20,
    marginBottom: SPACE.L,
    borderRadius: RADIUS,
    backgroundColor: WHITE,
  },
  menu: { marginRight: 20 },
});
