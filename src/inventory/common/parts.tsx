// What the panes of the stock screens are drawn from.
import { Component, type ComponentProps, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { Submission } from "@/ui/dialogs/Submission";
import { ShadowBox } from "@/ui/layout/ShadowBox";
import { EmptyPane } from "@/ui/lists/EmptyPane";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

/** What a screen shows while nothing is chosen. */
export const Dashboard = ({ title, text, children }: { title: string; text: string; children?: ReactNode }) => (
  <EmptyPane title={title} text={text} picture={require("../../../assets/images/empty/inventory.png")}>
    <View style={styles.dashboard}>{children}</View>
  </EmptyPane>
);

/** One subject of a card, with something at the right of its title. */
export const Box = ({ title, end, children }: { title: string; end?: ReactNode; children?: ReactNode }) => (
  <ShadowBox light role="group" aria-label={title} style={styles.box}>
    <View style={styles.top}>
      <TaveText style={styles.title}>{title}</TaveText>
      {end}
    </View>
    {children}
  </ShadowBox>
);

export const Note = ({ children }: { children: string }) => <TaveText style={styles.note}>{children}</TaveText>;

/** Two things of one width. */
export const Pair = ({ children }: { children: ReactNode }) => <View style={styles.pair}>{children}</View>;

/** Spins, and drops taps, until its work has ended. */
export class WorkButton extends Component<ComponentProps<typeof TaveButton> & { onPress: () => unknown }> {
  private readonly working = new Submission(this);

  private readonly work = () => this.working.during(this.props.onPress);

  override render() {
    const isBusy = this.props.loading || this.working.isBusy;
    return <TaveButton {...this.props} loading={isBusy} onPress={this.work} containerStyle={styles.button} />;
  }
}

const styles = StyleSheet.create({
  dashboard: { width: 500, maxWidth: "100%", gap: SPACE.L },
  box: { marginTop: SPACE.XL, padding: SPACE.XL, gap: SPACE.L },
  top: { flexDirection: "row", alignItems: "center", gap: SPACE.XL },
  title: { flex: 1 },
  note: { fontSize: 16, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
  pair: { flexDirection: "row", gap: SPACE.L },
  button: { paddingHorizontal: SPACE.L },
});

/** Leaves long words the room of a button that shares its row. */
export const tightButton = styles.button;
