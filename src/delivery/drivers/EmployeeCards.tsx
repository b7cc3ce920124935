/*
 * Draws a strip of cards, one for each driver on shift, in the order that `lineUp` gives. The
 * drivers, their runs and whether to show them come from the store, while the orders come from the
 * parent and serve only to count what each driver still has to deliver. A press on a card hands
 * its driver to the one `DriverRunModal` that the cards share.
 */
import { type ComponentRef, memo, useCallback, useDeferredValue, useMemo, useRef } from "react";
import { ScrollView, StyleSheet } from "react-native";
import { useSelector } from "react-redux";
import type { DeliveryOrder } from "@/records/delivery";
import type { Timesheet } from "@/records/staff";
import type { RootState } from "@/store/reducer";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { Shifting } from "@/ui/lists/Shifting";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import DriverRunModal from "./DriverRunModal";
import { lineUp, type StripEntry } from "./driverStrip";

/** The drivers on shift, along the foot of the map. */
export function EmployeeCards({ orders }: { orders: DeliveryOrder[] }) {
  const drivers = useSelector(({ delivery }: RootState) => delivery.activeDrivers);
  const runs = useSelector(({ delivery }: RootState) => delivery.runs);
  const showDrivers = useSelector(({ delivery }: RootState) => delivery.showDrivers);
  const dialog = useRef<ComponentRef<typeof DriverRunModal>>(null);
  // Stays the same function from render to render. A new one each time would make `memo` on `Card`
  // useless.
  const open = useCallback((driver: Timesheet) => dialog.current?.open(driver), []);
  // `lineUp` sorts the runs and searches them for every driver, so it is repeated only when one of
  // the two lists changes, not with each change of the orders.
  const line = useMemo(() => lineUp(drivers, runs), [drivers, runs]);
  // The first render draws the start of the line, and a deferred one the whole of it: of 20
  // drivers, 8 are there at once and 12 follow. Later changes of the line are deferred too.
  const drawn = useDeferredValue(line, line.slice(0, MOST_IN_SIGHT));
  // Has to stay below the hooks, which must run in the same order on every render.
  if (!showDrivers) return null;

  // Goes through all orders once for each card drawn. A date that is undefined counts as
  // undelivered, like null: of three orders of one driver, one of them with a date, two are
  // counted.
  const countOpen = (employee: number) =>
    orders.filter(({ DELIVERY }) => DELIVERY.EMPLOYEE_ID === employee && DELIVERY.DATE_DELIVERED == null).length;
  return (
    <>
      <ScrollView horizontal style={styles.strip} contentContainerStyle={styles.cards}>
        <Shifting>
          {drawn.map(({ driver, isOut, status }) => (
            <Card key={driver.ID} {...{ driver, isOut, status }} count={countOpen(driver.EMPLOYEE_ID)} onPress={open} />
          ))}
        </Shifting>
      </ScrollView>
      <DriverRunModal ref={dialog} />
    </>
  );
}

/** More don't fit beside each other: the rest is drawn once the screen shows. */
const MOST_IN_SIGHT = 8;

interface CardProps extends StripEntry {
  /** Of the orders that the driver has yet to deliver. */
  count: number;
  /**
   * Is given the driver, so that one function can serve all cards.
   */
  onPress: (driver: Timesheet) => void;
}

/**
 * Drawn anew only when one of its props changes. As the count is a plain number, a change to one
 * driver's orders leaves the other cards alone.
 */
const Card = memo(({ driver, isOut, status, count, onPress }: CardProps) => (
  <Touchable style={styles.card} onPress={() => onPress(driver)}>
    <TaveText numberOfLines={1} style={styles.name}>
      {driver.FULL_NAME}
    </TaveText>
    <TaveText style={styles.status}>{status}</TaveText>
    <TaveText style={[styles.band, isOut && styles.out]}>{`${count} Deliveries`}</TaveText>
  </Touchable>
));

/**
 * Fills the band of a driver on a run, whereas `IN_STORE` is the colour of the text on the others'
 * bands.
 */
const ON_RUN = "#7077cf";
const IN_STORE = "#636363";

const styles = StyleSheet.create({
  strip: { position: "absolute", left: 0, bottom: 0, maxWidth: "100%" },
  cards: { gap: SPACE.M, padding: SPACE.M },
  card: { width: 250, borderRadius: RADIUS, overflow: "hidden", backgroundColor: WHITE, boxShadow: "0 1px 4px #0004" },
  name: { marginTop: SPACE.M, marginHorizontal: SPACE.L, fontSize: 18 },
  status: {
    marginHorizontal: SPACE.L,
    marginBottom: SPACE.M,
    fontSize: 14,
    fontWeight: "400",
    color: COLORS.TEXT_DARK_GRAY,
  },
  band: { padding: SPACE.S, fontSize: 15, textAlign: "center", color: IN_STORE, backgroundColor: COLORS.BORDER },
  out: { color: WHITE, backgroundColor: ON_RUN },
});
