import { StyleSheet } from "react-native";
import type { ChecklistInstance } from "@/records/checklists";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { TaveText } from "@/ui/text/TaveText";
import { PlannedTimes } from "../../checklists/RunStatus";
import { StaffDialog } from "../../common/StaffDialog";

interface State {
  /** Some back offices name the run itself. */
  instance: (ChecklistInstance & { NAME?: string }) | null;
}

/** Offers whoever has just clocked in the checklist of their role. */
export class RoleChecklistModal extends StaffDialog<{ onOpen: (run: ChecklistInstance) => void }, State> {
  override state: State = { instance: null };

  open = (instance: ChecklistInstance) => this.show({ instance });

  protected override title = () => "Checklist for Role";

  protected override renderBody() {
    const instance = this.state.instance!;
    const accept = () => {
      this.close();
      this.props.onOpen(instance);
    };
    return (
      <>
        <TaveText style={styles.name}>{instance.NAME ?? instance.CHECKLIST.NAME}</TaveText>
        <PlannedTimes run={instance} format="h:mm a" />
        <TaveButton onPress={accept}>Open Checklist</TaveButton>
      </>
    );
  }
}

const styles = StyleSheet.create({ name: { fontSize: 32, textAlign: "center" } });
