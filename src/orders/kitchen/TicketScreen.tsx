/*
 * Puts the received tickets and those in progress into two columns side by side, under a header
 * with their counts and above or behind a set of buttons. Each render sorts the tickets from the
 * props anew; scheduled ones get no column, only a count on their button and a place in the
 * dialogs. Handlers, notices, the loading state and the dialogs come from KitchenBase, and the
 * Redux connection at the end supplies the props.
 */
import { StyleSheet, View } from "react-native";
import { officeTime } from "@/backoffice/officeTime";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import { FloatingButton } from "@/ui/buttons/FloatingButton";
import { COLORS, WHITE } from "@/ui/colors";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { KitchenBase, type KitchenProps, OFF_COLORS, pickKitchen } from "./KitchenBase";
import { TicketColumn } from "./TicketColumn";

/** What a kitchen looks at all day: the orders that nobody has begun, beside those in the making. */
class TicketScreen extends KitchenBase<KitchenProps> {
  /**
   * Reads the clock when it is called, not at the last render, so its answer can be newer than the
   * columns on the screen.
   */
  protected override allToComplete() {
    return this.props.kitchen.allToComplete(this.props.tickets, officeTime());
  }

  override render() {
    const { kitchen, tickets, landscape } = this.props;
    // One sort at one moment feeds both columns, the counts in the header and the scheduled
    // button, so that they agree with each other.
    const { received, inProgress, scheduled } = kitchen.sort(tickets, officeTime());
    // What both columns share. A reload from either one shows as loading in both. The object is
    // new at each render, but it is spread into single props, so the memo of TicketColumn still
    // compares the values themselves.
    const column = {
      completeRef: this.completeRef,
      onPress: this.openTicket,
      reload: this.reloadTicket,
      loading: this.state.loading,
    };
    const { quote, mobileIsOff, deliveryIsOff } = this.notices;
    // False in portrait, which a style array ignores: the buttons keep their own height and shadow
    // there.
    const low = landscape && styles.low;
    // In landscape the buttons are a strip below the columns. In portrait they float over them,
    // and "box-none" lets touches between the buttons through to the cards. TicketColumn leaves
    // room at its end to scroll clear of them: if the floating rows grow taller, its TIGHT_END has
    // to grow as well.
    return (
      <BackgroundScreen>
        <View style={styles.header}>
          {this.drawerButton}
          <TaveText
            style={[styles.title, !landscape && styles.small]}
          >{`Received Tickets (${received.length})`}</TaveText>
          <View style={styles.badges}>
            {mobileIsOff && <Off text="Mobile Off" color={OFF_COLORS.mobile} />}
            {deliveryIsOff && <Off text="Delivery Off" color={OFF_COLORS.delivery} />}
          </View>
          <TaveText
            style={[styles.title, styles.right, !landscape && styles.small]}
          >{`In-Progress tickets (${inProgress.length})`}</TaveText>
          {this.menu}
        </View>
        <View style={styles.panel}>
          <View style={styles.columns}>
            <View style={styles.column}>
              <TicketColumn
                {...column}
                tickets={received}
                started={false}
                empty={this.whyEmpty("New orders appear here.")}
              />
            </View>
            <View style={styles.column}>
              <TicketColumn
                {...column}
                tickets={inProgress}
                started
                empty={this.whyEmpty("Orders that are being made appear here.")}
              />
            </View>
          </View>
          <View style={[styles.buttons, landscape ? styles.strip : styles.tight]} pointerEvents="box-none">
            <FloatingButton
              dot
              text={`Scheduled ${landscape ? "Orders" : ""} (${scheduled.length})`}
              style={[low, landscape ? styles.left : styles.narrow, this.isAnyOverdue(scheduled) && styles.overdue]}
              onPress={this.openScheduled}
            />
            <FloatingButton text="Recently Completed" style={low} onPress={this.openCompleted} />
            <FloatingButton text={quote} style={low} onPress={this.openQuote} />
          </View>
        </View>
        {this.renderDialogs(scheduled, { onlyAnswers: true })}
      </BackgroundScreen>
    );
  }
}

/**
 * A pill in the header for something that is switched off. The caller picks the colour, so that
 * two of them can be told apart.
 */
const Off = ({ text, color }: { text: string; color: string }) => (
  <View style={[styles.off, { backgroundColor: color }]}>
    <Icon name="exclamation-triangle" solid size={14} color={WHITE} />
    <TaveText style={styles.offText}>{text}</TaveText>
  </View>
);

/**
 * The panel hides its overflow because the cards would otherwise scroll over its rounded corners.
 * The automatic margin of left takes up the free width of the strip, which pushes the other two
 * buttons to the right end.
 */
const styles = StyleSheet.create({
  header: { flexDirection: "row", alignItems: "center", gap: SPACE.L, marginBottom: SPACE.M, zIndex: 1 },
  title: { fontSize: 28, color: WHITE },
  small: { fontSize: 24 },
  right: { flex: 1, textAlign: "right" },
  badges: { gap: SPACE.XS },
  off: {
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.S,
    paddingVertical: SPACE.XS,
    paddingHorizontal: SPACE.M,
    borderRadius: 100,
  },
  offText: { fontSize: 16, color: WHITE },
  panel: { flex: 1, overflow: "hidden", borderRadius: RADIUS, backgroundColor: WHITE },
  columns: { flex: 1, flexDirection: "row" },
  column: { flex: 1 },
  buttons: { flexDirection: "row", gap: SPACE.M },
  // Below the columns: over them, the buttons would lie right on the arrows of the lowest cards.
  strip: { paddingVertical: SPACE.S, paddingHorizontal: SPACE.M, borderTopWidth: 1, borderColor: COLORS.BORDER },
  tight: {
    position: "absolute",
    left: SPACE.M,
    right: SPACE.M,
    bottom: SPACE.M,
    flexWrap: "wrap",
    justifyContent: "flex-end",
  },
  low: { height: 48, boxShadow: "none" },
  overdue: { backgroundColor: COLORS.RED },
  left: { marginRight: "auto" },
  narrow: { width: 214, marginLeft: "50%", paddingHorizontal: SPACE.L }, // no other one fits beside it
});

export default setupReduxConnection(pickKitchen)(TicketScreen);
