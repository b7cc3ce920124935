/*
 * Shows text fields inside a form and on their own. TaveForm hands its options to the named
 * fields, which ties them to the initial values and the schema, and its isValid picks the caption
 * of the button. The fields below the form take a fixed value or none.
 */
import { ScrollView } from "react-native";
import { object, string } from "yup";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { ModalText } from "@/ui/fields/ModalText";
import { ModalTextInput } from "@/ui/fields/ModalTextInput";
import { TaveForm } from "@/ui/fields/TaveForm";
import { TextField } from "@/ui/fields/TextField";
import { Row } from "@/ui/layout/Row";
import { Icon } from "@/ui/text/Icon";

/**
 * Only the name is required, and it starts empty in the form, so the values break the schema until
 * something is typed. The price has no rule here.
 */
const schema = object({ name: string().required("Name is required"), phone: string() });

/**
 * A field's name must match a key of values, as it is the link to the form. The disabled field has
 * a value instead of a name and options, so it stays outside the form's values.
 */
export default () => (
  <ScrollView contentContainerStyle={{ padding: 24 }}>
    <TaveForm values={{ name: "", phone: "2125550123", price: "12.50" }} schema={schema} onSubmit={() => {}}>
      {({ handleSubmit, options, isValid }) => (
        <>
          <Row style={{ gap: 24 }}>
            <ModalText label="Name" name="name" options={options} placeholder="Ada" flex />
            <ModalText label="Phone" name="phone" options={options} phone flex />
          </Row>
          <Row style={{ gap: 24 }}>
            <ModalText
              label="Price"
              name="price"
              options={options}
              dollars
              description="What one costs."
              flex
              rightAccessory={<Icon name="times" size={16} color={COLORS.TEXT_DARK_GRAY} onTouch={() => {}} />}
            />
            <ModalText label="Disabled" value="Can't be changed" disabled flex />
          </Row>
          <TaveButton onPress={handleSubmit} containerStyle={{ marginTop: 32 }}>
            {isValid ? "Save" : "Save (not valid)"}
          </TaveButton>
        </>
      )}
    </TaveForm>
    <ModalTextInput
      label="Search"
      value="Latte"
      leftAccessory={<Icon name="search" size={20} color={COLORS.TEXT_DARK_GRAY} mr={12} />}
    />
    <ModalTextInput label="Hidden" hideHeader simple value="Simple" />
    <TextField mt={24} placeholder="A bare field" size={18} />
  </ScrollView>
);
