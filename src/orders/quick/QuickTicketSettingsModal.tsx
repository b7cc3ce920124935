import { createRef, PureComponent } from "react";
import { FullModal } from "@/ui/dialogs/FullModal";
import { SheetColumn } from "@/ui/dialogs/SheetColumn";
import { SettingsChoice } from "@/ui/settings/SettingsChoice";

const choices = ["4", "8"].map((value) => ({ label: value, value }));

/** How many tickets this device's quick screen lays out. */
export class QuickTicketSettingsModal extends PureComponent {
  private readonly sheet = createRef<FullModal>();

  open = () => this.sheet.current?.open();

  override render() {
    return (
      <FullModal ref={this.sheet} title="Ticket Screen Settings" hideButton>
        <SheetColumn>
          <SettingsChoice
            device
            iKey="QUICK_KDS_NUM_TICKETS"
            label="Number of Tickets"
            placeholder="Select Number of Tickets"
            choices={choices}
          />
        </SheetColumn>
      </FullModal>
    );
  }
}
