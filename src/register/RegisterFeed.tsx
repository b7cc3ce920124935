/*
 * Frames the products: the register's actions on top, the given children below, then two notices
 * about connection and card reader. Each notice selects what it needs from the store itself, so
 * the panel passes nothing down to them. The offline banner takes up room in the column, while the
 * reader's progress is laid over the bottom edge.
 */
import { type ComponentRef, type ReactNode, useRef } from "react";
import { StyleSheet, View } from "react-native";
import { useSelector } from "react-redux";
import OfflineModal from "@/checkout/dialogs/OfflineModal";
import type { RootState } from "@/store/reducer";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, SHADOWS, WHITE } from "@/ui/colors";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { MarlText } from "@/ui/text/MarlText";
import { TaveText } from "@/ui/text/TaveText";
import RegisterActions from "./cart/RegisterActions";

/** The white panel with the products, and what has to be known about the devices. */
export const RegisterFeed = ({ children }: { children: ReactNode }) => (
  <View style={styles.panel}>
    <RegisterActions />
    {children}
    <OfflineBanner />
    <ReaderUpdate />
  </View>
);

/**
 * The banner shows when either condition holds: offline with 0 tickets, or online with 2 still
 * pending. The modal stands outside that condition, so it stays mounted when the banner goes, for
 * instance when the last pending order disappears while someone is looking at the list.
 */
function OfflineBanner() {
  const modal = useRef<ComponentRef<typeof OfflineModal>>(null);
  // A list that is not there counts as 0. Selecting the length rather than the list means a new
  // array with the same count causes no render.
  const count = useSelector(({ offline }: RootState) => offline.tickets?.length ?? 0);
  const isOnline = useSelector(({ hardware }: RootState) => hardware.connected);
  return (
    <>
      <OfflineModal ref={modal} />
      {(!isOnline || count > 0) && (
        <Touchable onPress={() => modal.current?.open()} style={styles.banner}>
          <MarlText dm style={styles.offline}>
            {`You are offline or have pending offline orders, tap to view (${count})`}
          </MarlText>
        </Touchable>
      )}
    </>
  );
}

/**
 * The stored value is a fraction of 1. With 0.425 the label reads 42% and the bar is 42.5% wide;
 * truncating keeps 0.999 at 99%, so the label never says 100% too early.
 */
function ReaderUpdate() {
  const percent = useSelector(({ hardware }: RootState) => hardware.updatePercent);
  // Null means there is no update to show. The test has to be for null itself, because 0 is a real
  // value and shows an empty bar.
  if (percent === null) return null;
  return (
    <View style={styles.update}>
      <View style={styles.updateText}>
        <Icon name="exclamation-circle" size={24} color={COLORS.WARNING_ORANGE} />
        <TaveText style={styles.updateLabel}>{`Card Reader Updating . . . ${Math.trunc(percent * 100)}%`}</TaveText>
      </View>
      <View style={styles.track}>
        <View style={[styles.progress, { width: `${percent * 100}%` }]} />
      </View>
    </View>
  );
}

/**
 * The panel clips its content, so the banner and the progress overlay follow its rounded corners.
 */
const styles = StyleSheet.create({
  panel: { flex: 1, overflow: "hidden", borderRadius: RADIUS, backgroundColor: WHITE },
  banner: { paddingVertical: SPACE.M, paddingHorizontal: SPACE.L, backgroundColor: COLORS.SCHEDULE_RED },
  offline: { fontSize: 16, fontWeight: "600", textAlign: "center", color: WHITE },
  update: {
    position: "absolute",
    left: 0,
    right: 0,
    bottom: 0,
    gap: SPACE.M,
    padding: SPACE.L,
    backgroundColor: WHITE,
    boxShadow: SHADOWS.BOTTOM_BAR,
  },
  updateText: { flexDirection: "row", alignItems: "center", justifyContent: "center", gap: SPACE.M },
  updateLabel: { fontSize: 18 },
  track: { height: 8, overflow: "hidden", borderRadius: 4, backgroundColor: COLORS.NON_ACTIVE },
  progress: { height: 8, borderRadius: 4, backgroundColor: COLORS.ACCENT },
});
