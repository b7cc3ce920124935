import { Component, createRef, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { systemAlert } from "@/platform/alert";
import { searchAdvice } from "@/platform/localNetwork";
import type { Labeler } from "@/records/printers";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { Submission } from "@/ui/dialogs/Submission";
import { type Load, NotLoaded } from "@/ui/lists/Loading";
import { PAGE_END } from "@/ui/lists/PageContent";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { formatLabeler, labelDriver } from "../../labels/labelDriver";
import { LabelPrinterModal } from "./LabelPrinterModal";
import { printTestLabel } from "./printTestLabel";

const pick = ({ label, shop }: RootState) => ({ printers: label.devices, devices: shop.devices });

/** The page "Label Printers". Its list is the one that tickets print by. */
class LabelPrinterSettings extends Component<ReturnType<typeof pick> & WithActions, { load: Load }> {
  private readonly editor = createRef<LabelPrinterModal>();

  override state = { load: "loading" as Load };

  override componentDidMount() {
    this.load();
  }

  private readonly load = () => {
    this.setState({ load: "loading" });
    this.props.actions.loadLabelers().then(
      () => this.setState({ load: "done" }),
      () => this.setState({ load: "failed" }),
    );
  };

  override render() {
    const { printers, devices, actions } = this.props;
    const { load } = this.state;
    return (
      <Page onAdd={load === "done" ? () => this.editor.current?.open() : undefined}>
        <SettingsGroup
          label="Label Printers"
          description="Use label printers to create labels for items or to create custom labels for stock and more."
        >
          {load !== "done" ? (
            <NotLoaded loading={{ hasFailed: load === "failed", load: this.load }} what="The label printers" />
          ) : printers.length === 0 ? (
            <TaveText style={styles.none}>No label printer is set up. Tap the plus to look for one.</TaveText>
          ) : (
            printers.map((printer) => (
              <Entry
                key={printer.ID}
                printer={printer}
                onEdit={() => this.editor.current?.open(formatLabeler(printer), printer)}
              />
            ))
          )}
        </SettingsGroup>
        <LabelPrinterModal ref={this.editor} devices={devices} actions={actions} />
      </Page>
    );
  }
}

/** Fills the pane, so that the button stands in its corner. */
const Page = ({ onAdd, children }: { onAdd?: () => void; children: ReactNode }) => (
  <View style={styles.page}>
    {children}
    {onAdd && (
      <SquareButton
        icon="plus"
        label="Add Label Printer"
        style={styles.circle}
        containerStyle={styles.corner}
        onPress={onAdd}
      />
    )}
  </View>
);

class Entry extends Component<{ printer: Labeler; onEdit: () => void }> {
  private readonly testing = new Submission(this);

  private readonly testConnection = () => {
    const { NAME, IP_ADDRESS } = this.props.printer;
    const advice = searchAdvice ? ` ${searchAdvice}` : "";
    return this.testing.during(() =>
      labelDriver.ping(IP_ADDRESS).then(
        () => systemAlert("Printer is Online", `${NAME} is online and ready to print!`),
        () => systemAlert("Printer is Offline", `${NAME} was not able to be found or is offline!${advice}`),
      ),
    );
  };

  override render() {
    const { printer, onEdit } = this.props;
    return (
      <View style={styles.entry}>
        <Touchable room onPress={onEdit} style={styles.row}>
          <TaveText style={styles.title}>
            {printer.NAME} - {printer.IP_ADDRESS} ({printer.MODEL})
          </TaveText>
          <Icon name="pencil" size={18} color={COLORS.ACCENT} />
        </Touchable>
        <View style={styles.row}>
          <TaveButton
            loading={this.testing.isBusy}
            alt
            flex
            containerStyle={styles.button}
            onPress={this.testConnection}
          >
            Test Connection
          </TaveButton>
          <TaveButton alt flex containerStyle={styles.button} onPress={() => printTestLabel(printer)}>
            Test Print
          </TaveButton>
        </View>
      </View>
    );
  }
}

const styles = StyleSheet.create({
  page: { flexGrow: 1, zIndex: 1, marginBottom: -PAGE_END, paddingBottom: PAGE_END },
  corner: { position: "absolute", right: 0, bottom: 0 },
  circle: { borderRadius: 32 },
  none: { fontSize: 18, fontWeight: "400" },
  entry: { gap: SPACE.M, marginBottom: SPACE.XL },
  row: { flexDirection: "row", alignItems: "center", gap: SPACE.L },
  title: { flex: 1, fontSize: 24 },
  button: { paddingHorizontal: SPACE.L },
});

export default setupReduxConnection(pick)(LabelPrinterSettings);
