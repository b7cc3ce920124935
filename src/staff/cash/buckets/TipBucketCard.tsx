import { useRef } from "react";
import { View } from "react-native";
import type { Cents } from "@/records/common";
import type { TipBucket } from "@/records/staff";
import type { WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { FormError } from "@/ui/fields/FormError";
import { TOO_MUCH } from "@/ui/fields/isBarcode";
import { ModalText } from "@/ui/fields/ModalText";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { decimalToDollars, isTooMuch, readAmount, toDollars } from "@/values/money";
import { dialogStyles, StaffDialog } from "../../common/StaffDialog";
import { tellFailure } from "../../common/tellFailure";
import { dollars } from "../cashFigures";
import { cardStyles, FlexTextRow } from "../FlexTextRow";

/** One pay-in of cash tips. */
export function TipBucketCard({ bucket, actions }: WithActions & { bucket: TipBucket }) {
  const confirm = useRef<ConfirmModal>(null);
  const editor = useRef<EditTipBucketModal>(null);
  const tellNot = (what: string) => (failure: unknown) =>
    tellFailure(failure, {}, `An error occurred ${what} this tip bucket.`, "the tip buckets");
  const remove = async () => {
    if (await confirm.current!.open("Delete Tip Bucket", "Are you sure you want to delete this tip bucket")) {
      actions.removeTipBucket(bucket).catch(tellNot("deleting"));
    }
  };
  const date = dayjs(bucket.DATE_CREATED);
  return (
    <View style={cardStyles.card}>
      <TaveText style={cardStyles.title}>Tip Bucket</TaveText>
      <View>
        <FlexTextRow borderBottom label="Date" value={date.format("dddd, MMMM Do")} />
        <FlexTextRow borderBottom label="Time" value={date.format("h:mm A")} />
        <FlexTextRow borderBottom label="Pay-in Employee" value={bucket.EMPLOYEE_NAME} />
        <FlexTextRow borderBottom label="Pay-in Device" value={bucket.DEVICE_NAME || "No Cash Drawer Payin"} />
        <FlexTextRow borderBottom bold label="Amount" value={dollars(bucket.AMOUNT)} />
      </View>
      <View style={dialogStyles.buttons}>
        <TaveButton remove flex onPress={remove}>
          Delete
        </TaveButton>
        <TaveButton flex onPress={() => editor.current?.open(bucket)}>
          Edit
        </TaveButton>
      </View>
      <ConfirmModal ref={confirm} />
      <EditTipBucketModal
        ref={editor}
        onSave={(amount) => actions.changeTipBucket(bucket, amount).catch(tellNot("changing"))}
      />
    </View>
  );
}

interface State {
  text: string;
  error: string | null;
}

class EditTipBucketModal extends StaffDialog<{ onSave: (amount: Cents) => void }, State> {
  override state: State = { text: "", error: null };

  open = ({ AMOUNT }: TipBucket) => this.show({ text: toDollars(AMOUNT), error: null });

  private readonly save = () => {
    const { text } = this.state;
    if (isTooMuch(decimalToDollars(text))) return this.setState({ error: TOO_MUCH });
    const cents = text.trim() ? readAmount(text) : null;
    if (cents === null) return this.setState({ error: "Please enter an amount, such as 12.50" });
    this.props.onSave(cents);
    this.close();
  };

  protected override title = () => "Edit Tip Bucket";

  protected override renderBody() {
    return (
      <>
        <View>
          <ModalText
            label="Amount"
            placeholder="0.00"
            keyboardType="decimal-pad"
            maxLength={12}
            value={this.state.text}
            onChangeText={(text: string) => this.setState({ text, error: null })}
            onSubmitEditing={this.save}
            containerStyle={dialogStyles.field}
          />
          <FormError error={this.state.error} />
        </View>
        <View style={dialogStyles.buttons}>
          <TaveButton alt flex onPress={this.close}>
            Cancel
          </TaveButton>
          <TaveButton flex onPress={this.save}>
            Save Amount
          </TaveButton>
        </View>
      </>
    );
  }
}
