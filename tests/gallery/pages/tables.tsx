/*
 * Shows a table of a thousand generated sales, and buttons that open a filter, a long text, a list
 * of actions and a popout with tables. The same columns and sales feed the main table and the
 * popout, which takes slices of them. Rows are made once when the module loads.
 */
import { useRef } from "react";
import { PillButton } from "@/ui/buttons/PillButton";
import { showActionModal } from "@/ui/dialogs/showActionModal";
import { showFilterModal } from "@/ui/dialogs/showFilterModal";
import { showTextViewModal } from "@/ui/dialogs/showTextViewModal";
import { Container } from "@/ui/layout/Container";
import { Row } from "@/ui/layout/Row";
import { showTablePopupModal } from "@/ui/table/showTablePopupModal";
import { Table, type TableColumn } from "@/ui/table/Table";

/**
 * Each id names the field of a sale that fills the column. The widths add up to 1370, and the
 * popout's second tab keeps the first four columns, up to the refunds.
 */
const columns: TableColumn<Sale>[] = [
  { id: "name", label: "Product", width: 220 },
  { id: "count", label: "Sold", width: 90 },
  { id: "price", label: "Price", width: 110, accents: ["dollars"] },
  { id: "refunds", label: "Refunded and voided amounts", width: 140, accents: ["dollars", "negative"] },
  { id: "total", label: "Total", width: 130, accents: ["dollars", "bold"] },
  { id: "share", label: "Share", width: 110, accents: ["percent"] },
  { id: "last", label: "Last sold", width: 180, accents: ["datetime"] },
  { id: "device", label: "Device", width: 150, onTouch: console.log },
  { id: "note", label: "Notes", width: 240, align: "left" },
];

/**
 * The index signature admits the other column fields and extras such as EXPAND_ROWS and ACCENTS,
 * but reads them as unknown.
 */
interface Sale {
  ID: number;
  name: string;
  [field: string]: unknown;
}

const drinks = ["Latte", "Flat White", "Cold Brew", "Mocha", "Cappuccino", "Iced Tea", "Croissant", "Caesar Wrap"];

/**
 * Values follow from the ID, so a row can be checked by eye: ID 5 is Iced Tea 5 with count 15, and
 * its total of 6750 is 15 × 450. Each fourth ID has no last sale. Each fifth can expand, through a
 * function that builds its child only when called. That child has the next ID, which is no
 * multiple of five, so nesting ends after one level.
 */
const sale = (ID: number): Sale => ({
  ID,
  name: `${drinks[ID % drinks.length]} ${ID}`,
  count: ID * 3,
  price: 450,
  refunds: 900,
  total: ID * 1350,
  share: 0.0123 * (ID % 9),
  last: ID % 4 ? 1760000000000 + ID * 1e7 : null,
  device: "Front Counter",
  note: "With a text that is a good deal longer than its column",
  ...(ID % 5 === 0 && { EXPAND_ROWS: () => [{ ...sale(ID + 1), ACCENTS: ["secondary"], name: "Small" }] }),
});

const sales = Array.from({ length: 1000 }, (_, index) => sale(index + 1));

/** The data table in a place of fixed height, and the dialogs with lists and texts. */
export default function Tables() {
  const filters = useRef(["Latte", "Mocha"]);
  // Only odd indexes get a description, so the list mixes entries with and without a second text.
  const places = drinks.map((label, id) => ({ id, label, description: id % 2 ? "Main Street 12" : undefined }));
  // Twelve characters repeated 200 times make 2,400, enough for a text that has to scroll on
  // common screens.
  const text = "Ring twice. ".repeat(200);
  return (
    <Container flex p={24} style={{ gap: 16 }}>
      <Row style={{ gap: 12 }}>
        <PillButton
          label="Filter"
          onTouch={() => showFilterModal(places, [], { label: "Locations", isSearchable: true, isSelectAll: true })}
        />
        <PillButton label="Text" onTouch={() => showTextViewModal("Notes", text)} />
        <PillButton
          label="Actions"
          onTouch={() =>
            showActionModal([
              { id: 1, label: "Print receipt", icon: "print" },
              { id: 2, label: "Refund", icon: "undo" },
              { id: 3, label: "Send to the kitchen", icon: "utensils" },
            ])
          }
        />
        <PillButton
          label="Popout"
          onTouch={() =>
            showTablePopupModal("Ada's Time Cards", [
              { label: "Sales", columns: columns as TableColumn[], rows: sales.slice(0, 30) },
              { label: "Refunds", columns: columns.slice(0, 4) as TableColumn[], rows: sales.slice(0, 3) },
            ])
          }
        />
      </Row>
      <Table columns={columns} data={sales} isFixedHeader isFixedColumnHeader isFooterIncluded>
        <Container py={16}>
          <PillButton label={filters.current.join(", ")} />
        </Container>
      </Table>
    </Container>
  );
}
