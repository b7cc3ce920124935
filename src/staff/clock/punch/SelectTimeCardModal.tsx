import { StyleSheet, View } from "react-native";
import type { ClockValidation, Timesheet } from "@/records/staff";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { Fact, factStyles } from "../../common/Fact";
import { PAUSE_MS, StaffDialog } from "../../common/StaffDialog";

interface Props {
  onSelect: (card: Timesheet, validation: ClockValidation) => void;
}

/** Lets an employee with several open cards choose one. */
export class SelectTimeCardModal extends StaffDialog<Props, { validation: ClockValidation | null }> {
  override state: { validation: ClockValidation | null } = { validation: null };

  open = (validation: ClockValidation) => this.show({ validation });

  protected override title = () => "Select Shift";

  protected override renderBody() {
    const validation = this.state.validation!;
    const select = (card: Timesheet) => {
      this.close();
      setTimeout(this.props.onSelect, PAUSE_MS, card, validation);
    };
    return (
      <>
        <UntilLock end={this.close} />
        <TaveText style={factStyles.text}>Multiple Active Time Cards Found - Please Select One To Continue</TaveText>
        <Fact label="Employee Name">{validation.employee.FULL_NAME}</Fact>
        {validation.cards.map((card) => (
          <View key={card.ID} style={styles.row}>
            <View style={styles.card}>
              <Fact label={dayjs(card.DATE_START).format("M/DD/YY h:mma")}>{card.ROLE_NAME}</Fact>
            </View>
            <TaveButton onPress={() => select(card)}>Select Time Card</TaveButton>
          </View>
        ))}
      </>
    );
  }
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", gap: SPACE.L },
  card: { flex: 1 },
});
