/*
 * Shows one picker for each type in a list and a button that opens the picker as a dialog, logging
 * what either gives back.
 */
import { ScrollView } from "react-native";
import { PillButton } from "@/ui/buttons/PillButton";
import { Container } from "@/ui/layout/Container";
import { Picker } from "@/ui/pickers/Picker";
import { showPickerModal } from "@/ui/pickers/showPickerModal";
import { WrenText } from "@/ui/text/WrenText";

/**
 * The const assertion keeps the literal types that Picker's type prop takes. TIME_SECONDS starts
 * from a clock text such as 12:45 PM, the other types from a timestamp.
 */
const types = ["DATETIME", "TIME", "TIME_SECONDS", "DATE", "MONTH", "WEEK_INTERVAL"] as const;

/** Every kind of wheels, and the dialog that asks with them. */
export default function Pickers() {
  return (
    <ScrollView style={{ flex: 1 }} contentContainerStyle={{ padding: 24, gap: 12 }}>
      <Container width={240}>
        <PillButton label="Ask for a time" onTouch={() => showPickerModal("TIME", Date.now()).then(console.log)} />
      </Container>
      {types.map((type) => (
        <Container key={type}>
          <WrenText bold>{type}</WrenText>
          <Picker type={type} value={type === "TIME_SECONDS" ? "12:45 PM" : Date.now()} onChange={console.log} />
        </Container>
      ))}
    </ScrollView>
  );
}
