/*
 * Lays a row of buttons over the map: the settings, a switch for the strip of drivers, and the
 * removing and adding of a driver. The first two only dispatch to the store, from which other
 * components take the change. The other two open the same `DriverModal`, mounted here, and tell it
 * by a constant which of the two tasks is meant.
 */
import { type ComponentRef, useRef } from "react";
import { StyleSheet, View } from "react-native";
import { useDispatch, useSelector } from "react-redux";
import { DELIVERY_CARD_TYPES } from "@/records/delivery";
import type { RootState } from "@/store/reducer";
import { updateDeliveryCard, updateDeliveryShowDrivers } from "@/store/slices/delivery";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { SPACE, TOUCH } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import DriverModal, { ADD_DRIVER, REMOVE_DRIVER } from "../drivers/DriverModal";

/** The buttons that float over the map's top. */
export function MapButtons() {
  const dispatch = useDispatch();
  // `EmployeeCards` reads the same flag, so the word on the button and the strip on the map change
  // together.
  const showDrivers = useSelector(({ delivery }: RootState) => delivery.showDrivers);
  // The dialog is opened by a call and not by a prop, hence the ref. Until it is mounted, a press
  // does nothing.
  const drivers = useRef<ComponentRef<typeof DriverModal>>(null);
  return (
    <View style={styles.row}>
      <Touchable
        aria-label="Delivery Settings"
        style={[styles.button, styles.round]}
        onPress={() => dispatch(updateDeliveryCard(DELIVERY_CARD_TYPES.SETTINGS))}
      >
        <Icon name="sliders-h" size={18} color={COLORS.TEXT_LIGHT_BLACK} />
      </Touchable>
      <Touchable style={styles.button} onPress={() => dispatch(updateDeliveryShowDrivers(!showDrivers))}>
        <Icon name="car" size={18} color={COLORS.TEXT_LIGHT_BLACK} />
        <TaveText style={styles.label}>{`${showDrivers ? "Hide" : "Show"} Active Drivers`}</TaveText>
      </Touchable>
      <Touchable style={[styles.button, styles.right]} onPress={() => drivers.current?.open(REMOVE_DRIVER)}>
        <TaveText style={styles.label}>- Remove Driver</TaveText>
      </Touchable>
      <Touchable style={styles.button} onPress={() => drivers.current?.open(ADD_DRIVER)}>
        <TaveText style={styles.label}>+ Add Driver</TaveText>
      </Touchable>
      <DriverModal ref={drivers} />
    </View>
  );
}

/**
 * The row is as wide as the map, so `box-none` lets touches between the buttons through to the
 * map, while the buttons still take their own. The auto margin of `right` uses up what room its
 * line has left, which pushes the two driver buttons to the right edge and leaves the others at
 * the left. `round` comes after `button` where both apply, so its padding of 0 wins; as wide as it
 * is high, with half of that as radius, the button is a circle.
 */
const styles = StyleSheet.create({
  row: {
    position: "absolute",
    top: SPACE.XL,
    left: SPACE.M,
    right: SPACE.M,
    flexDirection: "row",
    flexWrap: "wrap",
    justifyContent: "flex-end", // of a second row: at the left are the map's own buttons
    gap: SPACE.S,
    pointerEvents: "box-none",
  },
  button: {
    height: TOUCH,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: SPACE.S,
    paddingHorizontal: SPACE.L,
    borderRadius: TOUCH / 2,
    backgroundColor: WHITE,
    boxShadow: "0 1px 4px #0004",
  },
  round: { width: TOUCH, paddingHorizontal: 0 },
  right: { marginLeft: "auto" },
  label: { fontSize: 16 },
});
