import { Component, createRef, memo, type ReactNode } from "react";
import { IngredientCountRequests } from "@/backoffice/SupplyRequests";
import type { Ingredient } from "@/records/stock";
import { showAlert } from "@/ui/dialogs/alerts";
import { FullModal } from "@/ui/dialogs/FullModal";
import { Submission } from "@/ui/dialogs/Submission";
import { EditableCounter } from "@/ui/fields/EditableCounter";
import { SearchBox } from "@/ui/fields/SearchBox";
import { dayjs } from "@/values/dates";
import { readNumber } from "@/values/readNumber";
import { unreadable } from "../common/messages";
import { NO_NUMBER } from "../common/numbers";
import { Cells, type Column, Entry, RowList } from "../common/RowList";
import { SearchBar } from "../common/SearchBar";
import { BY_NAME, useSearched } from "../common/useSearched";
import { cutFigure, shownStock } from "./figures";
import { unitNameOf } from "./units";

interface State {
  search: string;
  /** What was typed, by the ingredient's `ID`. The other rows follow the store: a count must not undo their sales. */
  changes: Record<number, string>;
}

/** Takes a count of all ingredients, in their display units. */
export class InventoryCountModal extends Component<{ ingredients: Ingredient[] }, State> {
  private readonly modal = createRef<FullModal>();
  private readonly publishing = new Submission();

  override state: State = { search: "", changes: {} };

  open = () => {
    this.publishing.abandon();
    this.setState({ changes: {} });
    this.modal.current?.open();
  };

  /** Not while it is published: the dialog would close as if that had been counted, too. */
  private readonly change = ({ ID }: Ingredient, typed: string) => {
    if (!this.publishing.isBusy) this.setState(({ changes }) => ({ changes: { ...changes, [ID]: typed } }));
  };

  private readonly complete = () => {
    const { changes } = this.state;
    const wrong = this.props.ingredients.find(({ ID }) => isWrong(changes[ID]));
    if (wrong) return showAlert(...unreadable(wrong.NAME));
    const NAME = `Inventory Count on ${dayjs().format("MM/DD/YYYY")}`;
    const describe = () => ({
      NAME,
      DESCRIPTION: "Completed on the point of sale.",
      INGREDIENTS: Object.fromEntries(this.props.ingredients.map((item) => [item.ID, countOf(item, changes[item.ID])])),
    });
    return this.publishing.run({
      send: async () => {
        const draft = { ...describe(), EXECUTED_ON: null, STATUS: "DRAFT", TYPE: "STANDARD" };
        const { ID } = await IngredientCountRequests.createCount(draft);
        await IngredientCountRequests.execute(ID, { ...describe(), EXECUTED_ON: Date.now() });
      },
      done: () => this.modal.current?.close(),
      failed: ["Count Failed", "An error occurred when publishing this count."],
    });
  };

  override render() {
    const { search, changes } = this.state;
    return (
      <FullModal ref={this.modal} title="Inventory Count" coloredHeader buttonText="Complete" onPress={this.complete}>
        {() => (
          <>
            <SearchBar>
              <SearchBox
                flex
                value={search}
                onChange={(typed) => this.setState({ search: typed })}
                placeholder="Search for an item or ingredient"
              />
            </SearchBar>
            <CountRows
              ingredients={this.props.ingredients}
              search={search}
              renderRow={(item) => <CountItem item={item} typed={changes[item.ID]} onChange={this.change} />}
            />
          </>
        )}
      </FullModal>
    );
  }
}

const isWrong = (typed = "") => typed.trim() !== "" && readNumber(typed) === null;

function expectedOf({ DISPLAY_STOCK }: Ingredient): number | null {
  const stock = Number.parseFloat(String(DISPLAY_STOCK));
  return Number.isNaN(stock) ? null : stock;
}

/** Null: not counted, which leaves its stock alone. */
const countOf = (item: Ingredient, typed: string | undefined) =>
  typed === undefined ? expectedOf(item) : readNumber(typed);

const COLUMNS: Column[] = [
  ["Product Name", 2.4],
  ["Variance", 1.6],
  ["Difference", 1.8],
  ["Expected Quantity", 2],
  ["Counted Quantity", 1.7],
];

function CountRows(props: { ingredients: Ingredient[]; search: string; renderRow: (item: Ingredient) => ReactNode }) {
  const { ingredients, search, renderRow } = props;
  const found = useSearched(ingredients, search, BY_NAME);
  return (
    <RowList
      columns={COLUMNS}
      rows={found?.items ?? ingredients}
      question={found?.search}
      renderRow={renderRow}
      empty="No ingredients"
    />
  );
}

interface ItemProps {
  item: Ingredient;
  typed: string | undefined;
  onChange: (item: Ingredient, typed: string) => void;
}

const CountItem = memo(({ item, typed, onChange }: ItemProps) => {
  const [expected, counted, unit] = [expectedOf(item), countOf(item, typed), unitNameOf(item)];
  const variance = () => (expected ? `${cutFigure((counted! / expected) * 100)}%` : "Not Calculable");
  return (
    <Cells columns={COLUMNS}>
      {item.NAME ?? ""}
      {counted === null ? "Not counted" : variance()}
      {counted === null || expected === null ? "-" : `${cutFigure(counted - expected)} ${unit}`}
      {expected === null ? "-" : `${shownStock(item)} ${unit}`}
      <Entry error={isWrong(typed) && NO_NUMBER}>
        <EditableCounter
          decimal
          hideButtons
          label={item.NAME}
          value={typed ?? shownStock(item)}
          onChange={(text) => onChange(item, text)}
        />
      </Entry>
    </Cells>
  );
});
