/*
 * Collects a name, a phone number and, where the location's settings ask for it, a birthday, and
 * sends them to the back office as a new patron. The name and phone live in the form and are
 * checked by the schema, while the birthday lives in the component's state. Both meet in
 * createPatron, whose answer goes to the caller through onCreate.
 */
import { Component } from "react";
import { object, string } from "yup";
import { addPatron } from "@/backoffice/patrons";
import { systemAlert } from "@/platform/alert";
import type { Patron } from "@/records/customers";
import { locationSetting } from "@/records/settings";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Submission } from "@/ui/dialogs/Submission";
import { ModalText } from "@/ui/fields/ModalText";
import { TaveForm } from "@/ui/fields/TaveForm";
import { CardTitle } from "@/ui/layout/CardTitle";
import { SPACE } from "@/ui/sizes";
import { toStoredPhone } from "@/values/phone";
import { BirthDatePicker, type Birthday, NO_BIRTHDAY } from "./BirthDatePicker";

/**
 * The setting is compared with the text "1", so any other value leaves the birthday picker out.
 */
const pick = ({ shop }: RootState) => ({
  asksBirthday: locationSetting(shop.settings, "ENABLE_CUSTOMER_BIRTHDAY_SIGNUP") === "1",
});

interface Props extends ReturnType<typeof pick>, WithActions {
  /** Gets the new patron, or the one who had the phone number already. */
  onCreate: (patron: Patron | null) => void;
}

const EMPTY = { name: "", phone: "" };

/**
 * The name is trimmed before its length is measured, so " A " counts as one character and is
 * refused. The phone is measured with its punctuation: "(123) 123-1234" has 10 digits and 14
 * characters.
 */
const rules = object({
  name: string().trim().required("Full name is required").min(2, "Full name must be at least 2 characters"),
  phone: string().required("Phone is required").length(14, "Phone number must be 10 digits"),
});

/** The form for a new patron. */
class PatronCreate extends Component<Props, Birthday> {
  /**
   * Where no birthday is asked for, this stays as it is and its birthDateUTC is what gets sent.
   * Switching the birthday on or off resets to it too, so a date picked earlier is dropped.
   */
  override state = NO_BIRTHDAY;
  private readonly creating = new Submission(this);

  private readonly createPatron = ({ name, phone }: typeof EMPTY) =>
    this.creating.run({
      send: () => addPatron(name, toStoredPhone(phone), this.state.birthDateUTC),
      // An existing patron is handed on just like a new one, after the alert. A null answer is
      // passed on as well, so onCreate has to cope with it.
      done: (patron) => {
        if (patron?.PATRON_EXISTS) systemAlert("Patron Already Exists");
        this.props.onCreate(patron);
      },
      failed: () => void systemAlert("Error creating patron. Please restart the app and try again."),
    });

  override render() {
    return (
      <TaveForm values={EMPTY} schema={rules} onSubmit={this.createPatron}>
        {({ handleSubmit, options }) => (
          <>
            <CardTitle title="New Patron" />
            <ModalText
              name="name"
              options={options}
              label="Enter Full Name"
              placeholder="Sam Rivera"
              autoCapitalize="words"
            />
            <ModalText
              phone
              name="phone"
              options={options}
              label="Enter Phone Number"
              placeholder="(123) 123-1234"
              onSubmitEditing={handleSubmit}
            />
            {this.props.asksBirthday && (
              <BirthDatePicker
                {...this.state}
                onBirthDateChange={(birthDateUTC) => this.setState({ birthDateUTC })}
                onAddBirthDateChange={(addBirthDate) => this.setState({ ...NO_BIRTHDAY, addBirthDate })}
              />
            )}
            <TaveButton loading={this.creating.isBusy} onPress={handleSubmit} containerStyle={{ marginTop: SPACE.XXL }}>
              Create Patron
            </TaveButton>
          </>
        )}
      </TaveForm>
    );
  }
}

export default setupReduxConnection(pick)(PatronCreate);
