import { Component } from "react";
import { StyleSheet, View } from "react-native";
import { resetOrders, ungroupOrders } from "@/backoffice/delivery";
import type { DeliveryOrder } from "@/records/delivery";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { Submission } from "@/ui/dialogs/Submission";
import { SPACE } from "@/ui/sizes";
import { whyNot } from "../messages";
import { sendSelected } from "./selection";

interface Props {
  selected: DeliveryOrder[];
  /** The view is that of the orders which drivers have. */
  isRouted: boolean;
  clearSelectedOrders: () => void;
  onAssign: () => void;
  onGroup: () => void;
}

/** What can be done with the selected orders. */
export class DeliveryButtons extends Component<Props> {
  private readonly resetting = new Submission(this);
  private readonly ungrouping = new Submission(this);

  resetSelectedOrders = () => this.send(this.resetting, resetOrders);
  ungroupSelectedOrders = () => this.send(this.ungrouping, ungroupOrders);

  private send(submission: Submission, ask: (orders: number[]) => Promise<unknown>) {
    return submission.run({ send: () => sendSelected(this.props.selected, ask), failed: whyNot });
  }

  override render() {
    if (this.props.selected.length === 0) return null;
    return (
      <View style={styles.bar}>
        <TaveButton alt {...look} onPress={this.props.clearSelectedOrders}>
          Clear
        </TaveButton>
        {this.renderButtons()}
      </View>
    );
  }

  renderButtons() {
    const { selected, isRouted, onAssign, onGroup } = this.props;
    const button = (label: string, onPress: () => void, submission?: Submission) => (
      <TaveButton key={label} {...look} loading={submission?.isBusy} onPress={onPress}>
        {label}
      </TaveButton>
    );
    if (isRouted) return button("Un-Assign", this.resetSelectedOrders, this.resetting);
    if (selected.some(({ DELIVERY }) => DELIVERY.DELIVERY_GROUP_ID != null)) {
      return button("Un-Group", this.ungroupSelectedOrders, this.ungrouping);
    }
    return [button("Assign", onAssign), button("Group", onGroup)];
  }
}

const styles = StyleSheet.create({
  bar: { flexDirection: "row", gap: SPACE.S, padding: SPACE.M, borderTopWidth: 1, borderColor: COLORS.BORDER },
  button: { flex: 1, paddingHorizontal: 0 },
  label: { fontSize: 17 },
});

const look = { containerStyle: styles.button, textStyle: styles.label };
