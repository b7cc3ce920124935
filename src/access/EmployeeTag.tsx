/*
 * Shows the signed-in employee's short name as a button that opens the PIN lock. The employee
 * comes from the store, so the name changes once somebody else is accepted.
 */
import { memo } from "react";
import { StyleSheet, View } from "react-native";
import { useSelector } from "react-redux";
import type { RootState } from "@/store/reducer";
import { Touchable } from "@/ui/buttons/Touchable";
import { MarlText } from "@/ui/text/MarlText";
import { openPinLock } from "./PinLock";
import { shortName } from "./shortName";

/** Who is signed in at the register. A tap lets somebody else take over. */
export const EmployeeTag = memo(function EmployeeTag() {
  // Only the employee is selected, so other changes in the store don't render the tag again.
  const employee = useSelector(({ shop }: RootState) => shop.employee);
  // With nobody signed in there is nothing to tap, just a thin gap.
  if (!employee) return <View style={styles.empty} />;
  return (
    <Touchable style={styles.tag} onPress={openPinLock}>
      <MarlText dm style={styles.text}>{`Cashier: ${shortName(employee.FULL_NAME)}`}</MarlText>
    </Touchable>
  );
});

const styles = StyleSheet.create({
  empty: { height: 12 },
  tag: { minHeight: 44, alignItems: "center", justifyContent: "center" },
  text: { fontSize: 16, fontWeight: "500" },
});
