import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, SHADOWS, WHITE } from "@/ui/colors";
import { useBackButton } from "@/ui/dialogs/useBackButton";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";

/** What can be done to all tickets at once. It stays open until the work was agreed to, or a tap beside it. */
export function KitchenMenu({ onCompleteAll }: { onCompleteAll: (hide: () => void) => void }) {
  const [isOpen, setOpen] = useState(false);
  const hide = () => setOpen(false);
  useBackButton(isOpen, setOpen);
  return (
    <View style={styles.place}>
      {isOpen && <Touchable still aria-hidden tabIndex={-1} onPress={hide} style={styles.around} />}
      <SquareButton icon="ellipsis-v" label="More" onPress={() => setOpen(!isOpen)} />
      {isOpen && (
        <View role="menu" style={styles.menu}>
          <Touchable role="menuitem" onPress={() => onCompleteAll(hide)} style={styles.entry}>
            <Icon name="check-double" size={22} color={COLORS.ACCENT} />
            <TaveText>Complete All</TaveText>
          </Touchable>
        </View>
      )}
    </View>
  );
}

const FAR = 4000;

const styles = StyleSheet.create({
  place: { zIndex: 1 },
  around: { position: "absolute", inset: -FAR },
  menu: {
    position: "absolute",
    top: 72,
    right: 0,
    minWidth: 240,
    borderRadius: RADIUS,
    backgroundColor: WHITE,
    boxShadow: SHADOWS.MENU,
  },
  entry: { height: 72, flexDirection: "row", alignItems: "center", gap: SPACE.M, paddingHorizontal: SPACE.XL },
});
