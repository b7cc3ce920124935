/*
 * Writes the name of each control that is used into a visible log, so a test can read which ones
 * responded and in what order. The handlers come from one helper, and the dialogs add their
 * answers once their promises resolve.
 */
import { useRef, useState } from "react";
import { ScrollView, Text } from "react-native";
import { Checkmark } from "@/ui/Checkmark";
import { ConfirmModal } from "@/ui/ConfirmModal";
import { FullModal } from "@/ui/FullModal";
import { Icon } from "@/ui/Icon";
import { ModalSelector } from "@/ui/ModalSelector";
import { PillButton } from "@/ui/PillButton";
import { SquareButton } from "@/ui/SquareButton";
import { Switch } from "@/ui/Switch";
import { TabStrip } from "@/ui/TabStrip";
import { TaveButton } from "@/ui/TaveButton";

export default function Keys() {
  const [log, setLog] = useState<string[]>([]);
  // Returns a handler and ignores what the control passes to it. The updater form appends to the
  // latest log, so an answer that arrives late drops no earlier entry. Pressing tave and then pill
  // shows "tave pill".
  const add = (name: string) => () => setLog((log) => [...log, name]);
  // Shared by the page and the full modal, and the prefix tells them apart: confirm:true or
  // nested:true.
  const confirm = useRef<ConfirmModal>(null);
  const full = useRef<FullModal>(null);
  // The values of the check, the switch and the tab are fixed, so a press shows in the log and not
  // in the control's value.
  return (
    <ScrollView contentContainerStyle={{ padding: 24, gap: 8, alignItems: "flex-start" }}>
      <Text testID="log">{log.join(" ")}</Text>
      <TaveButton onPress={add("tave")}>tave</TaveButton>
      <PillButton label="pill" onTouch={add("pill")} />
      <Icon name="times" size={20} color="black" label="icon" onTouch={add("icon")} />
      <SquareButton icon="bars" label="square" onPress={add("square")} />
      <Checkmark label="check" value={false} onPress={add("check")} />
      <Switch label="switch" value={false} onPress={add("switch")} />
      <ModalSelector label="choice" data={[{ label: "radio", value: 1 }]} onChange={add("radio")} />
      <TabStrip tabs={[{ label: "tab", value: 1 }]} value={1} onChange={add("tab")} />
      <TaveButton onPress={() => confirm.current?.open("Sure?").then((yes) => add(`confirm:${yes}`)())}>ask</TaveButton>
      <TaveButton onPress={() => full.current?.open()}>full</TaveButton>
      <ConfirmModal ref={confirm} />
      <FullModal ref={full} title="Full" onPress={add("saved")}>
        <TaveButton onPress={() => confirm.current?.open("Nested?").then((yes) => add(`nested:${yes}`)())}>nested</TaveButton>
      </FullModal>
    </ScrollView>
  );
}
