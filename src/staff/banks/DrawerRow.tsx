/*
 * Shows one drawer of a bank as a line that expands in place. The name leads away through
 * `onShow`, while the rest of the header toggles `isExpanded`, which decides whether the `Figures`
 * box is drawn and, for a drawer that is opened and not yet closed, the pay in and pay out
 * buttons. Those buttons reach the `EventModal` through a ref. The dialog is rendered outside the
 * expanded part, so it stays mounted when the row is collapsed.
 */
import { type ComponentProps, useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import type { CashDrawer } from "@/records/staff";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { TextLink } from "@/ui/buttons/TextLink";
import { Touchable } from "@/ui/buttons/Touchable";
import { SPACE, TOUCH } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { cashSalesOf, depositOf, dollars, less, openedAt } from "../cash/cashFigures";
import { EventModal } from "../cash/dialogs/EventModal";
import { cardStyles } from "../cash/FlexTextRow";
import { nameOf } from "./bankFigures";
import { CashEventRow, Chevron, ReportRow, reportStyles } from "./reportRows";

/**
 * Takes in the props of `EventModal`, so that whatever the dialog needs is asked of the caller.
 * `DrawerRow` keeps back `drawer` and `onShow` and spreads the rest onto the dialog.
 */
interface Props extends ComponentProps<typeof EventModal> {
  drawer: CashDrawer;
  /** Leads to the drawer's own card. */
  onShow: () => void;
}

/** One drawer of a bank. It opens to show its figures. */
export function DrawerRow({ drawer, onShow, ...dialog }: Props) {
  // Held by the row itself, so several drawers of a bank can stand open at once.
  const [isExpanded, setExpanded] = useState(false);
  // Null until the dialog has mounted, hence the `?.` at both buttons.
  const event = useRef<EventModal>(null);
  const started = openedAt(drawer.DATE_OPEN, "h:mma");
  return (
    <View style={[reportStyles.line, styles.row]}>
      <View style={styles.header}>
        <TextLink inRow style={styles.name} onPress={onShow}>
          {nameOf(drawer)}
        </TextLink>
        <Touchable
          aria-label={`Figures of ${nameOf(drawer)}`}
          aria-expanded={isExpanded}
          onPress={() => setExpanded(!isExpanded)}
          style={[styles.header, styles.toggle]}
        >
          <TaveText style={cardStyles.quiet}>{started}</TaveText>
          <Chevron isOpen={isExpanded} />
        </Touchable>
      </View>
      {isExpanded && drawer.DATE_OPEN != null && drawer.DATE_CLOSE == null && (
        <View style={styles.header}>
          <TaveButton alt flex onPress={() => event.current?.open(true)}>
            Pay In
          </TaveButton>
          <TaveButton alt flex onPress={() => event.current?.open(false)}>
            Pay Out
          </TaveButton>
        </View>
      )}
      {isExpanded && <Figures drawer={drawer} started={started} />}
      <EventModal ref={event} {...dialog} drawer={drawer} />
    </View>
  );
}

/**
 * Drawn for a drawer that hasn't been opened yet as well: only the buttons ask for `DATE_OPEN`.
 */
function Figures({ drawer, started }: { drawer: CashDrawer; started: string }) {
  const { AMOUNT_OPEN, AMOUNT_EXPECTED, AMOUNT_CLOSE } = drawer;
  // Goes by the drawer's own closing date, not the bank's. While it is open, "Expected in Drawer"
  // is followed directly by the deposit and draws the dividing line; once closed, the two closing
  // rows come in between and the line is left out.
  const isOpen = drawer.DATE_CLOSE == null;
  return (
    <View style={reportStyles.box}>
      <ReportRow label="Started" value={started} />
      <ReportRow bold label="Starting Cash" value={`$${toDollars(AMOUNT_OPEN)}`} />
      <CashEventRow events={drawer.PAYINS ?? []} />
      <ReportRow label="Cash Sales" value={`$${toDollars(cashSalesOf(drawer))}`} />
      <ReportRow bold borderBottom={isOpen} label="Expected in Drawer" value={`$${toDollars(AMOUNT_EXPECTED)}`} />
      {!isOpen && (
        <>
          <ReportRow bold label="Close Amount" value={dollars(AMOUNT_CLOSE)} />
          <ReportRow bold label="Close/Open Difference" value={dollars(less(AMOUNT_CLOSE, AMOUNT_OPEN))} />
        </>
      )}
      <ReportRow bold={isOpen} label="Expected Deposit Amount" value={dollars(depositOf(drawer))} />
    </View>
  );
}

/**
 * `name` may shrink and `toggle` grows, so a long name gives way and the touch area takes up the
 * room that is left beside it.
 */
const styles = StyleSheet.create({
  row: { gap: SPACE.M, paddingBottom: SPACE.M },
  header: { flexDirection: "row", alignItems: "center", gap: SPACE.M },
  name: { flexShrink: 1 },
  toggle: { flexGrow: 1, height: TOUCH, justifyContent: "flex-end", paddingRight: SPACE.L },
});
