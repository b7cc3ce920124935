import { Component } from "react";
import { StyleSheet, View } from "react-native";
import { COLORS, PALE_ACCENT, WHITE } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { displayNavigate, getRestingScreen } from "./displayNavigate";
import { Link, Page, texts } from "./parts";
import { finishedTicketOf, patronOf, pointsWordOf, type RouteProps, SUCCESS_MS, withSale } from "./sale";

/** Thanks the customer and tells of the sale's points, or confirms for a moment that they were claimed. */
class DisplayOrderComplete extends Component<RouteProps<"Complete">> {
  private move?: ReturnType<typeof setTimeout>;

  override componentDidMount() {
    if (this.props.route.params?.checkmark)
      this.move = setTimeout(() => displayNavigate(getRestingScreen()), SUCCESS_MS);
  }

  override componentWillUnmount() {
    clearTimeout(this.move);
  }

  override render() {
    const { display, route } = this.props;
    if (route.params?.checkmark) {
      return (
        <Page style={styles.page}>
          <View style={styles.halo}>
            <Icon name="certificate" size={132} color={COLORS.ACCENT} />
            <Icon name="check" size={52} color={WHITE} style={StyleSheet.absoluteFill} />
          </View>
          <TaveText role="heading" style={styles.thanks}>{`Claimed ${pointsWordOf(display)}!`}</TaveText>
        </Page>
      );
    }
    const name = patronOf(display)?.FULL_NAME?.split(" ")[0];
    return (
      <Page style={styles.page}>
        <View style={styles.halo}>
          <Icon name="shopping-bag" size={104} color={COLORS.ACCENT} />
        </View>
        <TaveText role="heading" numberOfLines={2} style={styles.thanks}>
          {name ? `Thank You, ${name}` : "Thank You"}
        </TaveText>
        {this.renderRewardsText()}
      </Page>
    );
  }

  private renderRewardsText() {
    const { display } = this.props;
    const ticket = finishedTicketOf(display);
    if (!ticket) return null;
    const word = pointsWordOf(display);
    const earned = ticket.POINTS_EARNED ? `${ticket.POINTS_EARNED} ${word}` : null;
    if (patronOf(display)) {
      const text = earned ? `You earned ${earned} for this order` : `No ${word} earned for this order`;
      return <TaveText style={styles.points}>{text}</TaveText>;
    }
    if (ticket.LAST_FOUR && ticket.POINTS_CARD_LINKED) {
      return <TaveText style={styles.points}>{`Rewards Claimed via ${ticket.LAST_FOUR}`}</TaveText>;
    }
    if (!earned) return null;
    const claim = () => displayNavigate("Phone", { mode: "Attach", ticketId: ticket.ID });
    return <Link onPress={claim}>{`Press here to claim ${earned} for this order`}</Link>;
  }
}

const HALO = 220;

const styles = StyleSheet.create({
  page: { alignItems: "center", justifyContent: "center" },
  halo: { width: HALO, height: HALO, justifyContent: "center", borderRadius: HALO / 2, backgroundColor: PALE_ACCENT },
  thanks: { ...texts.title, maxWidth: "100%", marginTop: 40, marginBottom: SPACE.L, fontSize: 64 },
  points: { fontSize: 28, fontWeight: "400", textAlign: "center" },
});

export default withSale(DisplayOrderComplete);
