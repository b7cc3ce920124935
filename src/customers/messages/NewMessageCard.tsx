/*
 * Takes a phone number and passes it to onStart in its stored form, which is how the thread is
 * then found. The keyboard's submit key and the button both run start, so both meet the same
 * check.
 */
import { useRef, useState } from "react";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { ModalText } from "@/ui/fields/ModalText";
import { CardTitle } from "@/ui/layout/CardTitle";
import { SPACE } from "@/ui/sizes";
import { toStoredPhone } from "@/values/phone";
import { FormPane } from "../FormPane";

/** Asks for the number that a conversation begins with. */
export function NewMessageCard({ onStart, onBack }: { onStart: (phone: string) => void; onBack: () => void }) {
  const [phone, setPhone] = useState("");
  const field = useRef<ModalText>(null);
  const start = () => {
    const number = toStoredPhone(phone);
    // The stored form has 11 digits, one more than the ten that are typed; a shorter entry shows
    // the error and starts nothing.
    if (number.length === 11) onStart(number);
    else field.current?.setError("Please enter a valid phone");
  };
  return (
    <FormPane onBack={onBack}>
      <CardTitle title="New Message" />
      <ModalText
        ref={field}
        phone
        autoFocus
        label="Enter customer number"
        placeholder="999 888 7777"
        value={phone}
        onChangeText={(text) => {
          // The error goes at the next keystroke and returns only with another failed start.
          field.current?.clearError();
          setPhone(text);
        }}
        onSubmitEditing={start}
      />
      <TaveButton onPress={start} containerStyle={{ marginTop: SPACE.XXL }}>
        Start
      </TaveButton>
    </FormPane>
  );
}
