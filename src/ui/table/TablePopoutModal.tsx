/*
 * Holds a title, a list of tables and the index of the one on view. `open` fills the state and
 * then opens the sheet; the pills, drawn only for two or more tables, change the index.
 */
import { Component, createRef } from "react";
import { PillBar } from "../buttons/PillBar";
import { Modal } from "../dialogs/Modal";
import { Container } from "../layout/Container";
import { WrenText } from "../text/WrenText";
import { Table, type TableColumn, type TableProps } from "./Table";

export interface PopoutTable {
  /** On its pill. */
  label: string;
  columns: TableColumn[];
  rows: object[];
  /**
   * Spread last onto the `Table`, so it can replace the fixed header and column, and even
   * `columns` and `data`.
   */
  tableProps?: Partial<TableProps>;
}

interface State {
  label: string;
  tables: PopoutTable[];
  /** Stays from one opening to the next. */
  chosen: number;
}

/** Shows one or more tables under a title. */
export class TablePopoutModal extends Component<object, State> {
  private readonly sheet = createRef<Modal>();

  override state: State = { label: "", tables: [], chosen: 0 };

  open(label: string, tables: PopoutTable[]) {
    // The index survives only if the new list reaches that far: 2 stays with three tables, but
    // falls back to 0 with two.
    this.setState(({ chosen }) => ({ label, tables, chosen: tables[chosen] ? chosen : 0 }));
    this.sheet.current?.open();
  }

  override render() {
    const { label, tables, chosen } = this.state;
    // Undefined for an empty list, which leaves the title alone. The index is also the table's
    // `key`, so another pill starts with rows folded.
    const table = tables[chosen];
    return (
      <Modal ref={this.sheet} label={label} header={{}} backTimes>
        <Container flex px={16} pb={16}>
          <WrenText size={21} height={28} my={12} semiBold>
            {label}
          </WrenText>
          {tables.length > 1 ? (
            <PillBar
              data={tables.map(({ label }, id) => ({ id, label }))}
              value={chosen}
              onChange={(chosen) => this.setState({ chosen })}
              py={8}
            />
          ) : null}
          {table ? (
            <Table
              key={chosen}
              isFixedHeader
              isFixedColumnHeader
              columns={table.columns}
              data={table.rows}
              {...table.tableProps}
            />
          ) : null}
        </Container>
      </Modal>
    );
  }
}
