import { type ReactNode, useRef } from "react";
import { ScrollView, View } from "react-native";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { AmountModal } from "@/ui/dialogs/AmountModal";
import { showAlert, showConfirm } from "@/ui/dialogs/alerts";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { FullCenterModal } from "@/ui/dialogs/FullCenterModal";
import { FullModal } from "@/ui/dialogs/FullModal";
import { FullTabModal } from "@/ui/dialogs/FullTabModal";
import { Modal } from "@/ui/dialogs/Modal";
import { PinModal } from "@/ui/dialogs/PinModal";
import { TabModal } from "@/ui/dialogs/TabModal";
import { TaveModal } from "@/ui/dialogs/TaveModal";
import { TextFieldModal } from "@/ui/dialogs/TextFieldModal";
import { TaveText } from "@/ui/text/TaveText";
import { ignore } from "@/values/ignore";
import { asyncTimeout } from "@/values/wait";

const text = <TaveText style={{ padding: 24, fontWeight: "400" }}>What the dialog is about stands here.</TaveText>;
const discount = {
  title: "Custom Price Discount",
  label: "Pre-Tax Discount Amount",
  placeholder: "$1.50",
  dollars: true,
  submitText: "Update",
  check: () => "Price is required.",
  onSubmit: () => {},
  remove: { text: "Remove Discount", onPress: () => {} },
};
const tabs = [
  { label: "Details", value: 0 },
  { label: "Modifiers", value: 1 },
  { label: "Notes", value: 2 },
];

export default function Dialogs() {
  const bottom = useRef<Modal>(null);
  const title = useRef<Modal>(null);
  const tave = useRef<TaveModal>(null);
  const full = useRef<FullModal>(null);
  const compact = useRef<FullModal>(null);
  const center = useRef<FullCenterModal>(null);
  const tab = useRef<TabModal>(null);
  const fullTab = useRef<FullTabModal>(null);
  const confirm = useRef<ConfirmModal>(null);
  const small = useRef<ConfirmModal>(null);
  const field = useRef<TextFieldModal>(null);
  const pin = useRef<PinModal>(null);
  const amount = useRef<AmountModal>(null);
  return (
    <ScrollView contentContainerStyle={{ padding: 24, gap: 12, flexDirection: "row", flexWrap: "wrap" }}>
      <Opener name="Alert" open={() => showAlert("Printer not found", "Check that it is switched on.")} />
      <Opener
        name="Question"
        open={() => showConfirm("Barcode not Found", "Would you like to assign it to a new product?").catch(ignore)}
      />
      <Opener name="Modal" open={() => bottom.current?.open()} />
      <Opener name="Title" open={() => title.current?.open()} />
      <Opener name="TaveModal" open={() => tave.current?.open()} />
      <Opener name="FullModal" open={() => full.current?.open()} />
      <Opener name="Compact" open={() => compact.current?.open()} />
      <Opener name="FullCenterModal" open={() => center.current?.open()} />
      <Opener name="TabModal" open={() => tab.current?.open()} />
      <Opener name="FullTabModal" open={() => fullTab.current?.open()} />
      <Opener name="ConfirmModal" open={() => confirm.current?.open("Close the ticket?", "It is still unpaid.")} />
      <Opener name="Small" open={() => small.current?.open("Close the ticket?", "It is still unpaid.")} />
      <Opener name="TextFieldModal" open={() => field.current?.open("Table 4").catch(ignore)} />
      <Opener name="PinModal" open={() => pin.current?.open()} />
      <Opener name="AmountModal" open={() => amount.current?.open(discount)} />

      <Modal ref={bottom} height={270} grabber backTimes header={{ label: "Notes", done: (close) => close() }}>
        {text}
      </Modal>
      <Modal ref={title} header={{ label: "Notes", twoColumn: true }}>
        {text}
      </Modal>
      <TaveModal ref={tave}>{text}</TaveModal>
      <FullModal ref={full} title="Edit Ticket" subTitle="Table 4" coloredHeader onPress={() => asyncTimeout(1000)}>
        {text}
      </FullModal>
      <FullModal
        ref={compact}
        title="Edit Ticket"
        extraButtons={
          <TaveButton remove onPress={() => {}} containerStyle={{ marginRight: 16 }}>
            Delete
          </TaveButton>
        }
      >
        {text}
      </FullModal>
      <FullCenterModal ref={center}>{text}</FullCenterModal>
      <TabModal ref={tab} tabs={tabs}>
        {text}
      </TabModal>
      <FullTabModal ref={fullTab} tabs={tabs}>
        {() => text}
      </FullTabModal>
      <ConfirmModal ref={confirm} />
      <ConfirmModal ref={small} hideLogo />
      <TextFieldModal ref={field} label="Name" icon />
      <AmountModal ref={amount} />
      <PinModal ref={pin} onSubmit={(_pin, _close, setError) => setError("You do not have permission to do that.")} />
    </ScrollView>
  );
}

const Opener = ({ name, open }: { name: string; open: () => unknown }): ReactNode => (
  <View>
    <TaveButton onPress={open}>{name}</TaveButton>
  </View>
);
