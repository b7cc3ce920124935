/*
 * Shows settings rows with their groups and sections, then form fields that need no typing. The
 * rows stand outside the form and take their own value or key. The fields below share Formik's
 * options and find their values by name. Submitting does nothing, so changes live only in the
 * form.
 */
import { Formik } from "formik";
import { ScrollView } from "react-native";
import { EditableCounter } from "@/ui/fields/EditableCounter";
import { ModalSelector } from "@/ui/fields/ModalSelector";
import { ModalToggle } from "@/ui/fields/ModalToggle";
import { ModalDatePicker } from "@/ui/pickers/ModalDatePicker";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsItem } from "@/ui/settings/SettingsItem";
import { SettingsSection } from "@/ui/settings/SettingsSection";

/**
 * The value is the index, so the initial printer 1 selects Kitchen.
 */
const printers = ["Receipt", "Kitchen", "Bar", "Label", "Pastry"].map((label, value) => ({ label, value }));
/**
 * The shape must follow the field names: the counter's stock.count is a dotted path, which Formik
 * resolves to the count inside stock. A flat key of that name would not be the same field.
 */
const values = { printer: 1, tracked: 1, stock: { count: "12" }, pickup: Date.now() };

/** A settings page, and the fields that take no text. */
export default function Settings() {
  // The first row names a setting by iKey and passes no value, while the other two pass the value
  // 1 directly. They also show a row with onForce and a disabled one.
  return (
    <ScrollView style={{ flex: 1 }} contentContainerStyle={{ padding: 24 }}>
      <SettingsGroup label="Checkout Screens" description="What customers see while they pay.">
        <SettingsSection title="Order Type Screen" description="Asked before the payment.">
          <SettingsItem text="Ask for a name" description="Kitchen tickets carry it." iKey="ASK_NAME" />
          <SettingsItem
            text="Force Offline Mode"
            description="Sales wait on this device."
            value="1"
            onForce={() => {}}
          />
          <SettingsItem text="Reader Tipping" description="While no reader is connected." value="1" disabled />
        </SettingsSection>
      </SettingsGroup>
      <Formik initialValues={values} onSubmit={() => {}}>
        {(options) => (
          <SettingsSection title="Fields">
            <ModalToggle
              name="tracked"
              options={options}
              label="Track stock"
              description="Counts down with each sale."
            />
            <EditableCounter name="stock.count" options={options} label="Stock" />
            <ModalSelector label="Printer" name="printer" options={options} data={printers} fill />
            <ModalDatePicker label="Pick-up" name="pickup" options={options} time="datetime" minuteInterval={15} />
          </SettingsSection>
        )}
      </Formik>
    </ScrollView>
  );
}
