import { useState } from "react";
import { View } from "react-native";
import { GIFT_CARD_LOG_TYPES } from "@/backoffice/constants";
import type { GiftCardLog } from "@/records/customers";
import { Table, type TableColumn } from "@/ui/table/Table";
import { TABLE_CELL_ACCENTS } from "@/ui/table/tableText";

interface Props {
  logs: GiftCardLog[];
  /** Its ticket is asked for. */
  onOpen: (log: GiftCardLog) => void;
}

/** With the table's frame. */
const FULL_WIDTH = 662;

/** Every change of a gift card's balance. */
export function GiftCardLogs({ logs, onOpen }: Props) {
  const [width, setWidth] = useState(FULL_WIDTH);
  return (
    <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      <Table columns={formatLogColumns(FULL_WIDTH - width, onOpen)} data={logs} />
    </View>
  );
}

/** In a narrow pane the amount gives up what it can spare, then the date: the way to the ticket stays in sight. */
function formatLogColumns(lack: number, onTouch: Props["onOpen"]): TableColumn<GiftCardLog>[] {
  const { DATE_TIME, DOLLARS } = TABLE_CELL_ACCENTS;
  const amount = Math.max(200 - lack, 100);
  const date = Math.max(400 - lack - amount, 160);
  return [
    { id: "DATE_CREATED", label: "Date of Transaction", width: date, accents: [DATE_TIME] },
    { id: "AMOUNT", label: "Amount", width: amount, accents: [DOLLARS] },
    { id: "TYPE", label: "Action Type", width: 160, format: (type) => GIFT_CARD_LOG_TYPES[String(type)] },
    { id: "TICKET_ID", label: "View Ticket", width: 100, onTouch },
  ];
}
