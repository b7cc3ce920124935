/*
 * Lists the legacy printers in a table and holds the three dialogs that change them. The component
 * is connected to the store, and the same printers, devices and actions are passed on to each
 * dialog. The dialogs are always rendered and are opened through refs: a row's edit opens the
 * editor with that printer, an edit without a printer opens the form for a new one, and the cog
 * opens the options for all. The PIN section stands below the table.
 */
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import type { Time } from "@/records/common";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { ignore } from "@/values/ignore";
import { RecordTable } from "../RecordTable";
import { LegacyPrinterModal } from "./LegacyPrinterModal";
import { PrinterAddModal } from "./PrinterAddModal";
import { PrinterGlobalSettingsModal } from "./PrinterGlobalSettingsModal";
import { PrintersPin } from "./PrintersPin";

/**
 * The part of the state that the page and its dialogs share. LegacyProps is derived from it, so a
 * field added here reaches the dialogs' types too.
 */
const pick = ({ hardware, shop }: RootState) => ({ printers: hardware.printers, devices: shop.devices });

export interface LegacyProps extends ReturnType<typeof pick>, WithActions {}

/** The printers that print straight from the ticket, and the PIN that guards the page on which they stand. */
class Printers extends Component<LegacyProps & { title: string; description: string }> {
  private readonly editor = createRef<LegacyPrinterModal>();
  private readonly adding = createRef<PrinterAddModal>();
  private readonly global = createRef<PrinterGlobalSettingsModal>();

  /** No event tells what other devices have changed, and the editor saves the whole record. */
  override componentDidMount() {
    // A failed refresh is ignored: the page goes on with the printers that the store already has.
    this.props.actions.catchUp().catch(ignore);
  }

  /**
   * What remains after title and description is spread into each dialog. The note under a row is
   * the name of the host device, or nothing if no device has that ID.
   */
  override render() {
    const { title, description, ...shared } = this.props;
    const heading = (
      <View style={styles.heading}>
        <TaveText style={styles.title}>{title}</TaveText>
        <SquareButton
          icon="cog"
          label="Global Printer Settings"
          white
          buttonSize={48}
          onPress={() => this.global.current?.open()}
        />
      </View>
    );
    return (
      <SettingsGroup label={heading} description={description}>
        <RecordTable
          heads={["Instance Name", "First Paired", "Last Updated"]}
          items={shared.printers}
          cells={({ NAME, DATE_CREATED, DATE_UPDATED }) => [NAME, when(DATE_CREATED), when(DATE_UPDATED)]}
          note={({ DEVICE_ID }) => shared.devices.find(({ ID }) => ID === DEVICE_ID)?.NAME}
          onEdit={(printer) => (printer ? this.editor.current?.open(printer) : this.adding.current?.open())}
          addText="Add Printer"
        />
        <PrintersPin />
        <LegacyPrinterModal ref={this.editor} {...shared} />
        <PrinterAddModal ref={this.adding} {...shared} />
        <PrinterGlobalSettingsModal ref={this.global} {...shared} />
      </SettingsGroup>
    );
  }
}

/**
 * An absent time gives null, and so does 0. Hours are on the twelve-hour clock: 14:05 reads
 * 2:05pm.
 */
const when = (time?: Time | null) => (time ? dayjs(time).format("MM/DD/YY h:mma") : null);

const styles = StyleSheet.create({
  heading: { flexDirection: "row", alignItems: "center" },
  title: { flex: 1, fontSize: 36 },
});

export const LegacyPrinters = setupReduxConnection(pick)(Printers);
