import { object, string } from "yup";
import { checkEmployee } from "@/backoffice/employees";
import { type StoreBank, TIP_PERMISSIONS } from "@/records/staff";
import type { WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { PinField } from "@/ui/fields/PinField";
import { TaveForm } from "@/ui/fields/TaveForm";
import { decimalToDollars } from "@/values/money";
import { dialogStyles, StaffDialog } from "../../common/StaffDialog";
import { tell, tellFailure } from "../../common/tellFailure";
import { MoneyField } from "../dialogs/CashDialog";

const rules = object({
  amount: string().required("Amount is required"),
  pin: string().required("Employee pin is required"),
});

/** Takes in collected cash tips, on their own or into a store bank. */
export class TipBucketModal extends StaffDialog<WithActions & { bank?: Pick<StoreBank, "ID"> }> {
  open = () => this.show({});

  private readonly submit = ({ amount, pin }: { amount: string; pin: string }) => {
    const { bank, actions } = this.props;
    let hasLeft = false;
    return this.sending.run({
      send: async () => {
        if (!(await checkEmployee(pin, TIP_PERMISSIONS))) throw { success: false, error: "EMPLOYEE_NOT_ALLOWED" };
        hasLeft = true;
        await actions.payInTips(decimalToDollars(amount), pin, bank?.ID);
      },
      done: () => {
        this.close();
        if (!bank) tell(["Tip Bucket Confirmed", "Tip bucket amount has been entered successfully!"]);
      },
      failed: (failure) =>
        tellFailure(
          failure,
          { EMPLOYEE_NOT_ALLOWED: ["Permission Denied", "You do not have sufficient permissions to confirm tips"] },
          "An error occurred paying in these tips.",
          hasLeft ? "the tip buckets" : undefined,
        ),
    });
  };

  protected override onClosed() {
    this.tellStillSending();
  }

  protected override title = () => "Tip Bucket Payin";

  protected override renderBody() {
    return (
      <TaveForm values={{ amount: "", pin: "" }} schema={rules} onSubmit={this.submit} style={dialogStyles.form}>
        {({ handleSubmit, options }) => (
          <>
            <MoneyField label="Enter Amount" name="amount" options={options} />
            <PinField label="Enter Employee Pin" name="pin" options={options} onSubmitEditing={handleSubmit} />
            <TaveButton loading={this.sending.isBusy} onPress={handleSubmit}>
              Submit
            </TaveButton>
          </>
        )}
      </TaveForm>
    );
  }
}
