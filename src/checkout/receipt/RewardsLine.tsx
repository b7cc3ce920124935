import { StyleSheet, View } from "react-native";
import type { TicketRecord } from "@/records/tickets";
import { COLORS } from "@/ui/colors";
import { Spinner } from "@/ui/layout/Spinner";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { TopLink } from "../TopLink";

/** How far the customer is with the points of a sale. */
export type RewardsMode = "BLUR" | "CLAIMED" | "LINK_CARD" | "LINK_CARD_COMPLETE";

export function beginRewards(ticket: TicketRecord | null): RewardsMode {
  if (ticket?.LAST_FOUR && ticket.POINTS_CARD_LINKED) return "LINK_CARD_COMPLETE";
  if (!ticket?.ACCOUNT_ID) return "BLUR";
  return ticket.LAST_FOUR ? "LINK_CARD" : "CLAIMED";
}

interface Props {
  ticket: TicketRecord | null;
  mode: RewardsMode;
  /** What the location calls its points. */
  word: string;
  /** Who claimed them. */
  name: string;
  sending: boolean;
  /** The phone number for them is being typed. */
  isClaiming: boolean;
  onClaim: () => void;
  onLinkCard: () => void;
}

/** What the sale earns, and who gets it. */
export const RewardsLine = (props: Props) => (
  <View style={styles.line}>{props.sending ? <Spinner color={COLORS.ACCENT} /> : <RewardsText {...props} />}</View>
);

function RewardsText({ ticket, mode, word, name, isClaiming, onClaim, onLinkCard }: Props) {
  const { POINTS_EARNED, ACCOUNT_ID, LAST_FOUR = "Card" } = ticket ?? {};
  const points = `${POINTS_EARNED} ${word}`;
  if (!POINTS_EARNED) return <Note>{`No ${word} to claim`}</Note>;
  if (mode === "LINK_CARD") {
    return <TopLink onPress={onLinkCard}>{`Link ${LAST_FOUR} to Account to Auto Claim Rewards`}</TopLink>;
  }
  if (mode === "LINK_CARD_COMPLETE") return <Note>{`Claimed ${points} via ${LAST_FOUR}`}</Note>;
  if (mode === "CLAIMED" || ACCOUNT_ID) return <Note>{`${name} claimed ${points}`}</Note>;
  return isClaiming ? null : <TopLink onPress={onClaim}>{`Claim ${points}`}</TopLink>;
}

const Note = ({ children }: { children: string }) => <TaveText style={styles.note}>{children}</TaveText>;

const styles = StyleSheet.create({
  line: { minHeight: 44, alignItems: "center", justifyContent: "center", marginTop: SPACE.L },
  note: { fontSize: 18, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
});
