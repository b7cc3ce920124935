/*
 * Draws one notice: an icon, the message, a button that prints and a cross that dismisses. It
 * decides nothing about the prints themselves, but calls what its props hand in. Its own state is
 * only the running print, held by a Submission, and the moment it was created, which is passed to
 * Standing around the cross. That moment stays the same when the message changes.
 */
import { Component, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { Standing } from "@/ui/buttons/Standing";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { Submission } from "@/ui/dialogs/Submission";
import { SPACE, TOUCH } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { MarlText } from "@/ui/text/MarlText";

interface Props {
  children: ReactNode;
  /** What the button says. */
  button: string;
  /**
   * May return a promise: the result goes to the Submission, whose isBusy drives the button's
   * loading state.
   */
  onPrint: () => unknown;
  onDismiss: () => void;
}

/** Says below the screens what is missing on paper, until somebody prints or dismisses it. */
export class PrintNotice extends Component<Props> {
  private readonly printing = new Submission(this);
  /** It comes by itself, where somebody may just be tapping a product: "Dismiss" would lose the slip unread. */
  private readonly since = performance.now();

  /**
   * Reads the prop at the press, so it prints what the notice owes by then, not what it owed at
   * first.
   */
  private readonly print = () => this.printing.during(this.props.onPrint);

  override render() {
    const { children, button, onDismiss } = this.props;
    return (
      <View role="alert" style={styles.notice}>
        <Icon name="print" size={22} color={COLORS.TICKET_BACK} solid />
        <MarlText dm numberOfLines={2} style={styles.text}>
          {children}
        </MarlText>
        <TaveButton
          loading={this.printing.isBusy}
          containerStyle={styles.button}
          textStyle={styles.label}
          onPress={this.print}
        >
          {button}
        </TaveButton>
        <Standing since={this.since}>
          <SquareButton
            icon="times"
            white
            label="Dismiss"
            buttonSize={TOUCH}
            iconSize={16}
            style={styles.dismiss}
            onPress={onDismiss}
          />
        </Standing>
      </View>
    );
  }
}

/**
 * A long message shrinks, so that both buttons keep their room. FailedPrints counts a row as TOUCH
 * plus twice SPACE.S: change the height or padding here and there together.
 */
const styles = StyleSheet.create({
  notice: { maxWidth: "100%", flexDirection: "row", alignItems: "center", gap: SPACE.M, paddingVertical: SPACE.S },
  text: { flexShrink: 1, fontSize: 16, fontWeight: "600" },
  button: { height: TOUCH, paddingVertical: 0, paddingHorizontal: SPACE.L },
  label: { fontSize: 16 },
  dismiss: { backgroundColor: "transparent" },
});
