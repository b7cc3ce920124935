import type { ComponentProps, ReactNode } from "react";
import { View } from "react-native";
import { object, string } from "yup";
import type { Cents } from "@/records/common";
import { type LocationSettings, locationSetting } from "@/records/settings";
import type { WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import type { FormState } from "@/ui/fields/formState";
import { ModalText } from "@/ui/fields/ModalText";
import { PinField } from "@/ui/fields/PinField";
import { TaveForm } from "@/ui/fields/TaveForm";
import { toDollars } from "@/values/money";
import { asyncTimeout } from "@/values/wait";
import { dialogStyles, StaffDialog } from "../../common/StaffDialog";
import { type Alert, tellFailure } from "../../common/tellFailure";

export interface CashProps extends WithActions {
  settings: LocationSettings;
}

interface Props extends CashProps {
  /** Reads again what the dialog's card shows. Never fails. */
  syncState: () => Promise<unknown>;
}

const REFUSALS = {
  EMPLOYEE_INVALID: "Please enter a valid employee PIN",
  CASH_DRAWER_ALREADY_OPEN: "A cash drawer for this device has already been opened.",
  CASH_DRAWER_CLOSED: "This drawer has been closed already.",
};

/** So long a dialog waits for its card's new figures before it closes all the same. */
const RELOAD_MS = 1000;

interface Form<Values> {
  values: Values;
  /** What an empty field says, by field. */
  required: Partial<Record<keyof Values, string>>;
  renderFields: (options: FormState) => ReactNode;
  /** Before "Submit". */
  extraButton?: ReactNode;
  /** The PIN is null where none is asked for. */
  onSubmit: (values: Values, pin: string | null) => unknown;
}

/** A dialog that books cash. It sends once, and after a failure it stays, with its entries. */
export abstract class CashDialog<More = object, State = object> extends StaffDialog<Props & More, State> {
  protected override onClosed() {
    this.tellStillSending();
  }

  protected needsPin(): boolean {
    return locationSetting(this.props.settings, "REQUIRE_EMPLOYEE_PIN_CASH_DRAWER_EVENT") === "1";
  }

  /** The card is read again also after a failure: it may have been booked all the same, or changed elsewhere. */
  protected book(write: () => Promise<unknown>, other: Alert, known: Record<string, Alert> = {}) {
    return this.sending.run({
      send: async () => {
        await write();
        await Promise.race([this.props.syncState(), asyncTimeout(RELOAD_MS)]);
      },
      done: this.close,
      failed: (failure) => {
        this.props.syncState();
        return tellFailure(failure, { ...REFUSALS, ...known }, other, "the reloaded figures and events");
      },
    });
  }

  /** For a first count: no event tells that another register has made it meanwhile, and this one would replace it. */
  protected async checkIsFirst<Now>(read: Promise<Now>, isCounted: (now: Now) => boolean, error: string) {
    const now = await read.catch(() => null);
    if (now && isCounted(now)) throw { success: false, error };
  }

  protected renderForm<Values extends object>({ values, required, renderFields, extraButton, onSubmit }: Form<Values>) {
    const needsPin = this.needsPin();
    const messages = Object.entries({ ...required, ...(needsPin && { employeePin: "Employee PIN is required" }) });
    return (
      <TaveForm
        values={{ ...values, employeePin: "" }}
        schema={object(Object.fromEntries(messages.map(([name, text]) => [name, string().required(String(text))])))}
        onSubmit={(entered) => onSubmit(entered, needsPin ? entered.employeePin : null)}
        style={dialogStyles.form}
      >
        {({ handleSubmit, options }) => (
          <>
            {renderFields(options)}
            {needsPin && (
              <PinField
                label="Employee PIN"
                placeholder="Enter your PIN"
                name="employeePin"
                options={options}
                onSubmitEditing={handleSubmit}
              />
            )}
            <View style={dialogStyles.buttons}>
              {extraButton}
              <TaveButton flex loading={this.sending.isBusy} onPress={handleSubmit}>
                Submit
              </TaveButton>
            </View>
          </>
        )}
      </TaveForm>
    );
  }
}

/** What a money field starts with: nothing for 0. */
export const startText = (amount: Cents | null | undefined): string => (amount ? toDollars(Math.abs(amount)) : "");

export const MoneyField = (props: ComponentProps<typeof ModalText>) => (
  <ModalText dollars placeholder="$0.00" containerStyle={dialogStyles.field} {...props} />
);

export const NotesField = ({ options }: { options: FormState }) => (
  <ModalText
    label="Optional Notes"
    placeholder="Enter notes"
    name="notes"
    options={options}
    containerStyle={dialogStyles.field}
  />
);
