import { StyleSheet } from "react-native";
import type { CashDrawer } from "@/records/staff";
import { getStore } from "@/running";
import { Dropdown } from "@/ui/fields/Dropdown";
import { ModalElement } from "@/ui/fields/ModalElement";
import { SPACE } from "@/ui/sizes";

/** The one that is chosen to begin with: the only one that is open, or else this register's own. */
export const usualDrawer = (drawers: CashDrawer[]): CashDrawer | undefined => {
  const here = getStore()?.getState().shop.device?.ID;
  return drawers.length === 1 ? drawers[0] : drawers.find(({ DEVICE_ID }) => DEVICE_ID && DEVICE_ID === here);
};

interface Props {
  label: string;
  drawers: CashDrawer[];
  /** The `ID` of the one chosen. */
  value: number | null;
  onChange: (drawer: number | null) => void;
}

export const DrawerField = ({ label, drawers, value, onChange }: Props) => (
  <ModalElement simple label={label} containerStyle={styles.field}>
    <Dropdown
      items={drawers.map(({ ID, DEVICE_NAME }) => ({ value: ID, label: DEVICE_NAME || "Location Drawer" }))}
      value={value}
      onChange={onChange}
      placeholder="Click to select cash drawer"
      style={styles.list}
    />
  </ModalElement>
);

const styles = StyleSheet.create({ field: { marginTop: 0, marginBottom: SPACE.L }, list: { flex: 1 } });
