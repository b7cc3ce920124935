/*
 * Draws receipt templates filled with a sample ticket, in two groups. Regular templates get one
 * card each with the whole ticket; item-specific ones get a row of cards, one for each product
 * line. Each card parses its own template and shows a message in place of the receipt if parsing
 * or drawing fails, so one bad template doesn't take the others down.
 */
import { memo, type ReactNode } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import type { ReceiptTemplate } from "@/records/printers";
import type { TicketRecord } from "@/records/tickets";
import { COLORS, ERROR, WHITE } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { Boundary } from "../../pictures/Boundary";
import { parseTemplate } from "../../templates/blocks";
import { PrintReceipt, RECEIPT_WIDTH } from "../../templates/PrintReceipt";
import { SAMPLE_TICKET } from "./sampleTicket";

/** Every template as it would print a sample ticket. */
export const ReceiptPreviews = memo(function ReceiptPreviews({ templates }: { templates: ReceiptTemplate[] }) {
  // The comparison is strict, so a template whose ITEM_SPECIFIC is neither 0 nor 1 appears in
  // neither group.
  const ofKind = (flag: number) => templates.filter(({ ITEM_SPECIFIC }) => ITEM_SPECIFIC === flag);
  // Lines of other types get no card of their own, and don't count towards ITEM_TOTAL.
  const lines = SAMPLE_TICKET.ITEMS.filter(({ TYPE }) => TYPE === "PRODUCT");
  // Copies of the ticket that hold a single line each. With two product lines they are numbered 1
  // and 2, both with ITEM_TOTAL 2. The sample itself is left unchanged, as the regular cards use
  // it whole.
  const units = lines.map((line, at) => ({
    ...SAMPLE_TICKET,
    ITEMS: [line],
    ITEM_NUMBER: at + 1,
    ITEM_TOTAL: lines.length,
  }));
  return (
    <View style={styles.previews}>
      <TaveText>Regular Receipts</TaveText>
      <Cards>
        {ofKind(0).map((template) => (
          <View key={template.ID} style={styles.named}>
            <Name {...template} />
            <Card template={template} ticket={SAMPLE_TICKET} />
          </View>
        ))}
      </Cards>
      <TaveText style={styles.second}>Item Specific</TaveText>
      {ofKind(1).map((template) => (
        <View key={template.ID}>
          <Name {...template} />
          <Cards>
            {units.map((unit) => (
              <Card key={unit.ITEM_NUMBER} template={template} ticket={unit} />
            ))}
          </Cards>
        </View>
      ))}
    </View>
  );
});

/**
 * Receipts have a fixed width, so a row scrolls sideways instead of squeezing them.
 */
const Cards = ({ children }: { children: ReactNode }) => (
  <ScrollView horizontal contentContainerStyle={styles.cards}>
    {children}
  </ScrollView>
);

const Name = ({ NAME, TYPE }: ReceiptTemplate) => (
  <TaveText style={styles.name}>
    {NAME} - {TYPE}
  </TaveText>
);

/**
 * Two failures are told apart: a falsy result from parseTemplate gives the JSON message, while an
 * error thrown during drawing is caught by the boundary.
 */
function Card({ template: { CONTENT }, ticket }: { template: ReceiptTemplate; ticket: TicketRecord }) {
  const receipt = parseTemplate(CONTENT);
  // With CONTENT as its key the boundary is mounted afresh when the template's text changes, so a
  // mended template is drawn again instead of staying on the fallback.
  return (
    <View style={styles.card}>
      {receipt ? (
        <Boundary key={CONTENT} fallback={<Problem text="One of this template's blocks can't be drawn." />}>
          <PrintReceipt receipt={receipt} ticket={ticket} />
        </Boundary>
      ) : (
        <Problem text="This template can't be read: it is no valid JSON." />
      )}
    </View>
  );
}

const Problem = ({ text }: { text: string }) => (
  <TaveText style={styles.problem}>{text} Nothing prints from it until it is mended at the back office.</TaveText>
);

/**
 * The width of "named" is that of a whole card: the receipt, the padding on both sides and two
 * borders of 1. A change to the card's padding or border has to be made there too.
 */
const styles = StyleSheet.create({
  previews: { gap: SPACE.M },
  second: { marginTop: SPACE.L },
  cards: { alignItems: "flex-start", gap: 10 },
  named: { width: RECEIPT_WIDTH + 2 * SPACE.S + 2 },
  name: { marginBottom: SPACE.S, fontSize: 16, fontWeight: "500" },
  card: { padding: SPACE.S, borderWidth: 1, borderColor: COLORS.BORDER, overflow: "hidden", backgroundColor: WHITE },
  problem: { width: RECEIPT_WIDTH, fontSize: 14, fontWeight: "400", color: ERROR },
});
