import { createSelector } from "@reduxjs/toolkit";
import { StyleSheet, View } from "react-native";
import { useDispatch, useSelector } from "react-redux";
import { PrintNotice } from "@/devices/printing/PrintNotice";
import type { Dispatch, RootState } from "@/store/reducer";
import { PALE_RED } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { dismissLate, printLate, selectWanted } from "./missedSends";

const selectLate = createSelector(
  [({ hardware }: RootState) => hardware.lateSends, ({ tickets }: RootState) => tickets.data],
  selectWanted,
);

/** Asks whether slips are still wanted of the orders that came while this device was away. */
export function LateSlips() {
  const sends = useSelector(selectLate);
  const dispatch = useDispatch<Dispatch>();
  if (sends.length === 0) return null;
  const numbers = [...new Set(sends.map(({ TICKET_NUMBER }) => `#${TICKET_NUMBER}`))];
  return (
    <View style={styles.place}>
      <PrintNotice
        button="Print"
        onPrint={() => dispatch(printLate(sends))}
        onDismiss={() => dispatch(dismissLate(sends))}
      >
        Late slips (ordered while this device was away): {numbers.join(", ")}
      </PrintNotice>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { alignItems: "center", paddingHorizontal: SPACE.L, backgroundColor: PALE_RED },
});
