import { memo, type ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import { useSelector } from "react-redux";
import type { TicketRecord } from "@/records/tickets";
import type { RootState } from "@/store/reducer";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { textStyle } from "@/ui/fonts";
import { List } from "@/ui/lists/List";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { useWholeWords } from "@/ui/text/useWholeWords";
import { dayjs } from "@/values/dates";
import { toDollars } from "@/values/money";
import { filterSavedTickets, type SavedTicketTab } from "./savedTickets";
import { useMinute } from "./useMinute";

interface Props {
  /** See `filterSavedTickets`. */
  devices?: number[];
  tab?: SavedTicketTab | null;
  /** The `UNIQUE_ID` of one to leave out, and of the one that is drawn as chosen. */
  except?: string;
  chosen: string | null;
  onChoose: (ticket: TicketRecord) => void;
  /** For pulling the list down. */
  onRefresh?: () => void;
}

/** The saved tickets, a row each. They follow the store and the clock. */
export function SavedTicketRows({ devices, tab, except, chosen, onChoose, onRefresh }: Props) {
  const open = useSelector(({ tickets }: RootState) => tickets.data);
  const queue = useSelector(({ offline }: RootState) => offline.tickets);
  const isOnline = useSelector(({ hardware }: RootState) => hardware.connected);
  const now = useMinute();
  const tickets = filterSavedTickets(open, { queue, devices, tab }).filter(({ UNIQUE_ID }) => UNIQUE_ID !== except);
  return (
    <View style={styles.list}>
      <Columns cells={HEADINGS.map(renderHeading)} />
      <List
        key={tab}
        data={tickets}
        extraData={`${chosen} ${now}`}
        keyExtractor={({ UNIQUE_ID }) => UNIQUE_ID}
        renderItem={({ item }) => (
          <Row
            ticket={item}
            age={dayjs(item.DATE_CREATED).from(now)}
            isChosen={item.UNIQUE_ID === chosen}
            onPress={onChoose}
          />
        )}
        ListEmptyComponent={
          <TaveText style={styles.nothing}>{isOnline || open.length > 0 ? "No saved tickets" : UNKNOWN}</TaveText>
        }
        refreshing={false}
        onRefresh={onRefresh}
      />
    </View>
  );
}

interface RowProps {
  ticket: TicketRecord;
  age: string;
  isChosen: boolean;
  onPress: (ticket: TicketRecord) => void;
}

const Row = memo(({ ticket, age, isChosen, onPress }: RowProps) => {
  const { TICKET_NUMBER, NAME, DATE_SCHEDULED, TICKET_TYPE_NAME, PAYMENT_INTENT } = ticket;
  const text = (value: string | null | undefined, style = styles.text) => (
    <Text numberOfLines={2} style={[style, isChosen && styles.white]}>
      {value}
    </Text>
  );
  return (
    <Touchable aria-selected={isChosen} onPress={() => onPress(ticket)} style={[styles.row, isChosen && styles.chosen]}>
      <Columns
        cells={[
          text(`#${TICKET_NUMBER} ${NAME}`, styles.name),
          <>
            {text(age)}
            {text(DATE_SCHEDULED ? dayjs(DATE_SCHEDULED).format("h:mma MM/DD") : "ASAP", styles.small)}
          </>,
          text(TICKET_TYPE_NAME),
          <Total key="total" isChosen={isChosen}>
            {toDollars(PAYMENT_INTENT?.TOTAL, true)}
          </Total>,
        ]}
      />
    </Touchable>
  );
});

/** Upright, the column is too narrow for five digits. */
function Total({ isChosen, children }: { isChosen: boolean; children: string }) {
  const { fontSize, onLayout } = useWholeWords(children, line.fontSize);
  return (
    <View onLayout={onLayout}>
      <Text style={[styles.text, { fontSize }, isChosen && styles.white]}>{children}</Text>
    </View>
  );
}

const HEADINGS = ["NAME", "MADE/SCHEDULED", "TYPE", "SUBTOTAL"];

const renderHeading = (heading: string) => <Text style={styles.heading}>{heading}</Text>;

const Columns = ({ cells: [name, made, type, total] }: { cells: ReactNode[] }) => (
  <View style={styles.columns}>
    <View style={styles.wide}>{name}</View>
    <View style={styles.medium}>{made}</View>
    <View style={styles.narrow}>{type}</View>
    <View style={styles.narrow}>{total}</View>
  </View>
);

/** The device keeps none over a restart. */
const UNKNOWN = "You are offline. The saved tickets show once the connection is back.";

const line = { fontSize: 18, lineHeight: 24, color: COLORS.TEXT_LIGHT_BLACK };

const styles = StyleSheet.create({
  list: { flex: 1 },
  nothing: {
    marginTop: 120,
    paddingHorizontal: SPACE.XL,
    fontSize: 20,
    fontWeight: "400",
    textAlign: "center",
    color: COLORS.TEXT_DARK_GRAY,
  },
  columns: { flexDirection: "row", alignItems: "center", gap: SPACE.L, paddingHorizontal: SPACE.XL },
  wide: { flex: 4 },
  medium: { flex: 3.5 },
  narrow: { flex: 2 },
  heading: textStyle({ marginBottom: SPACE.S, fontSize: 14, fontWeight: "700", color: COLORS.TEXT_DARK_GRAY }),
  row: { minHeight: 64, justifyContent: "center", borderTopWidth: 1, borderColor: COLORS.BORDER },
  chosen: { backgroundColor: COLORS.ACCENT },
  text: textStyle(line),
  name: textStyle({ ...line, fontWeight: "700" }),
  small: textStyle({ ...line, fontSize: 14 }),
  white: { color: WHITE },
});
