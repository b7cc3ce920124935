/*
 * Shows a banner while the store says that an update is there, and starts its installation on a
 * press. The store holds whether there is an offer and whether it is mandatory; the component
 * itself holds only whether an installation is under way. Dismissing clears the offer in the
 * store, which makes the next render return nothing.
 */
import { Component } from "react";
import { StyleSheet, View } from "react-native";
import { LOG_SEVERITY, logException } from "@/backoffice/log";
import { systemAlert } from "@/platform/alert";
import { isSelling } from "@/store/isSelling";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS, PALE_GREEN, PALE_RED, VEILS } from "@/ui/colors";
import { installUpdate } from "./updates";

/**
 * `isSelling` is worked out from the whole state, so the banner changes its form when a sale
 * begins or ends.
 */
const pick = (state: RootState) => ({ ...state.entry, isSelling: isSelling(state) });

/** Offers a new version of the app. A mandatory one blocks the register until it is installed, but never a sale. */
class UpdateBanner extends Component<ReturnType<typeof pick> & WithActions, { installing: boolean }> {
  override state = { installing: false };

  private readonly handleCodepushRestart = async () => {
    // A second press during an installation must not start another.
    if (this.state.installing) return;
    this.setState({ installing: true });
    try {
      // A function and not the value: whoever calls it later reads the flag as it is then, and a
      // dismissal in between has made it false.
      await installUpdate(() => this.state.installing);
    } catch (failure) {
      logException("CODE_PUSH_UPDATE_ERROR_1", failure, LOG_SEVERITY.fatal);
      // Without this the button would keep loading, and the check at the top would swallow each
      // further try.
      this.setState({ installing: false });
      systemAlert("Update Not Installed", "The new version could not be downloaded. Please try again.");
    }
  };

  private readonly dismissCodepushUpdate = () => {
    this.props.actions.updateHasCodepushUpdate(false, false);
    this.setState({ installing: false });
  };

  override render() {
    const { hasCodepushUpdate, isMandatoryUpdate, isSelling } = this.props;
    const { installing } = this.state;
    if (!hasCodepushUpdate) return null;
    const offer = `Tavero Update${isMandatoryUpdate ? " Required" : ""} - Click to Install`;
    const banner = (
      <View style={[styles.banner, { backgroundColor: isMandatoryUpdate ? PALE_RED : PALE_GREEN }]}>
        <TaveButton
          alt
          loading={installing}
          containerStyle={styles.button}
          textStyle={styles.label}
          onPress={this.handleCodepushRestart}
        >
          {installing ? "Installing Update" : offer}
        </TaveButton>
        {!isMandatoryUpdate && (
          <SquareButton
            icon="times"
            white
            label="Dismiss update"
            buttonSize={32}
            iconSize={14}
            iconColor={COLORS.ACCENT}
            style={styles.framed}
            containerStyle={styles.close}
            onPress={this.dismissCodepushUpdate}
          />
        )}
      </View>
    );
    // A mandatory update covers its parent with the layer. During a sale the same red banner
    // stands in the normal flow, still without a dismiss button, and the layer comes once the sale
    // is over.
    return isMandatoryUpdate && !isSelling ? <View style={styles.layer}>{banner}</View> : banner;
  }
}

const styles = StyleSheet.create({
  layer: {
    position: "absolute",
    inset: 0,
    zIndex: 100,
    paddingTop: 40,
    backgroundColor: VEILS.BEHIND_UPDATE,
  },
  banner: {
    minWidth: "65%",
    height: 50,
    marginVertical: 4,
    alignSelf: "center",
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 12,
  },
  button: { flexDirection: "row-reverse", paddingVertical: 6, paddingHorizontal: 24 },
  label: { fontSize: 16 },
  close: { position: "absolute", right: 10 },
  framed: { borderWidth: 2, borderColor: COLORS.ACCENT },
});

export default setupReduxConnection(pick)(UpdateBanner);
