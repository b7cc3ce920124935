import { Component, type ReactNode } from "react";
import { KeyboardAvoidingView, ScrollView, StyleSheet, View } from "react-native";
import { Logo } from "@/access/Logo";
import { isLive } from "@/backoffice/config";
import { logBreadcrumb, logMessage } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { errorReports } from "@/platform/errorReports";
import { launchScreen } from "@/platform/launchScreen";
import { updates } from "@/platform/updates";
import { getStore } from "@/running";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS, WHITE } from "@/ui/colors";
import { ModalText } from "@/ui/fields/ModalText";
import { TaveText } from "@/ui/text/TaveText";

interface State {
  error: Error | null;
  description: string;
}

/** Stands in for the whole app when drawing it has failed, until it restarts. */
export class ErrorBoundary extends Component<{ children: ReactNode }, State> {
  override state: State = { error: null, description: "" };

  static getDerivedStateFromError = (error: Error) => ({ error });

  override componentDidCatch(error: Error) {
    errorReports.sendException(error, { level: "fatal" });
    launchScreen.hide(); // when not even the start has worked
  }

  private report() {
    logBreadcrumb("ERROR_DESCRIPTION", { description: this.state.description });
    logMessage("ERROR_BOUNDARY");
  }

  private readonly reload = () => {
    this.report();
    updates.restart();
  };

  /** The device's settings decide at the back office which versions it is offered. */
  private readonly leaveBeta = async () => {
    this.report();
    const deviceSettings = getStore()?.getState().shop.deviceSettings ?? {};
    // The back office takes the map whole: one that isn't loaded yet would wipe what it has.
    if (Object.keys(deviceSettings).length === 0) return;
    const SETTINGS = { ...deviceSettings, POINT_OF_SALE_STAGING: "0", POINT_OF_SALE_QE: "0" };
    try {
      await request("settings/device", "PATCH", { SETTINGS });
    } catch {
      return; // "Reload" is still there
    }
    updates.restart();
  };

  override render() {
    if (!this.state.error) return this.props.children;
    return (
      <KeyboardAvoidingView behavior="padding" style={styles.page}>
        <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
          <Logo />
          <View style={styles.texts}>
            <TaveText style={styles.title}>Oops, looks like something went wrong!</TaveText>
            <TaveText style={styles.line}>
              We’ll have you back in action shortly. If possible, enter a short description of what you were doing prior
              to this. Then, simply select ‘Reload’ to get back to normal.
            </TaveText>
          </View>
          <View style={styles.form}>
            <ModalText
              label="Description"
              hideHeader
              placeholder="Enter Description"
              value={this.state.description}
              onChangeText={(description: string) => this.setState({ description })}
            />
            <View style={styles.buttons}>
              <TaveButton flex onPress={this.reload}>
                Reload
              </TaveButton>
              {!isLive() && (
                <TaveButton flex alt onPress={this.leaveBeta}>
                  {"Report & Leave Beta"}
                </TaveButton>
              )}
            </View>
          </View>
        </ScrollView>
      </KeyboardAvoidingView>
    );
  }
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: WHITE },
  content: { flexGrow: 1, alignItems: "center", padding: 32 },
  texts: { width: "100%", maxWidth: 800, marginTop: 72, alignItems: "center" },
  title: { fontSize: 32, textAlign: "center" },
  line: {
    marginTop: 16,
    fontSize: 22,
    lineHeight: 32,
    fontWeight: "400",
    textAlign: "center",
    color: COLORS.TEXT_DARK_GRAY,
  },
  form: { width: "100%", maxWidth: 650, marginTop: 40 },
  buttons: { flexDirection: "row", gap: 16, marginTop: 24 },
});
