import { Component, createRef, memo, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { Unconfirmed } from "@/backoffice/sendOnce";
import type { Ingredient } from "@/records/stock";
import { countOf, expectedOf } from "@/store/actions/stock/counting";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import type { Count } from "@/store/slices/counting";
import { showAlert } from "@/ui/dialogs/alerts";
import { FullModal } from "@/ui/dialogs/FullModal";
import { type Message, Submission } from "@/ui/dialogs/Submission";
import { EditableCounter } from "@/ui/fields/EditableCounter";
import { SearchBox } from "@/ui/fields/SearchBox";
import { SPACE } from "@/ui/sizes";
import { readNumber } from "@/values/readNumber";
import { unreadable } from "../common/messages";
import { explain } from "../common/numbers";
import { openCount } from "../common/openCount";
import { Cells, type Column, Entry, RowList } from "../common/RowList";
import { SearchBar } from "../common/SearchBar";
import { BY_NAME, useSearched } from "../common/useSearched";
import { cutFigure, shownStock, withoutNoise } from "./figures";
import { unitNameOf } from "./units";

const pick = (state: RootState) => ({ ingredients: state.supply.data, count: countOf(state, "ingredients") });

/** Takes a count of all ingredients, in their display units. */
class InventoryCountModal extends Component<ReturnType<typeof pick> & WithActions, { search: string }> {
  private readonly modal = createRef<FullModal>();
  private readonly publishing = new Submission();

  override state = { search: "" };

  open = () => openCount(this.props.count, this.show, this.props.actions.endCount);

  private readonly show = () => {
    this.publishing.abandon();
    this.modal.current?.open();
  };

  /** Not while it is published: the dialog would close as if that had been counted, too. */
  private readonly type = ({ ID }: Ingredient, typed: string) => {
    if (!this.publishing.isBusy) this.props.actions.noteCount("ingredients", ID, typed);
  };

  private readonly complete = () => {
    const { count, ingredients, actions } = this.props;
    const wrong = ingredients.find(({ ID }) => isWrong(count.rows[ID]?.typed));
    if (wrong) return showAlert(...unreadable(wrong.NAME));
    return this.publishing.run({
      send: () => actions.publishCount(count),
      done: () => this.modal.current?.close(),
      failed: (failure) =>
        failure instanceof Unconfirmed
          ? UNCONFIRMED
          : ["Count Failed", "An error occurred when publishing this count."],
    });
  };

  override render() {
    const { search } = this.state;
    const { count, ingredients } = this.props;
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
              ingredients={ingredients}
              search={search}
              renderRow={(item) => <CountItem item={item} row={count.rows[item.ID]} onChange={this.type} />}
            />
          </>
        )}
      </FullModal>
    );
  }
}

export default setupReduxConnection(pick)(InventoryCountModal);

const UNCONFIRMED: Message = [
  "No Answer",
  "The back office did not answer, but the count may have been booked. Try again: it won't be booked twice. Or go back, check the stock and start over.",
];

const isWrong = (typed = "") => typed.trim() !== "" && readNumber(typed) === null;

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
  row: Count["rows"][number] | undefined;
  onChange: (item: Ingredient, typed: string) => void;
}

const CountItem = memo(({ item, row, onChange }: ItemProps) => {
  const typed = row?.typed;
  const expected = row?.expected ?? expectedOf(item) ?? null; // a counted one is compared with what there was then
  const counted = typed === undefined ? expected : readNumber(typed);
  const unit = unitNameOf(item);
  const variance = () => (expected ? `${cutFigure((counted! / expected) * 100)}%` : "Not Calculable");
  return (
    <Cells columns={COLUMNS}>
      {item.NAME ?? ""}
      {counted === null ? "Not counted" : variance()}
      {counted === null || expected === null ? "-" : `${cutFigure(counted - expected)} ${unit}`}
      {expected === null ? "-" : `${withoutNoise(expected)} ${unit}`}
      <Entry error={isWrong(typed) && explain(typed)}>
        <View style={styles.count}>
          <EditableCounter
            decimal
            hideButtons
            label={item.NAME}
            value={typed ?? shownStock(item)}
            onChange={(text) => onChange(item, text)}
          />
        </View>
      </Entry>
    </Cells>
  );
});

/** Below its heading: the box keeps its distance from buttons that aren't there. */
const styles = StyleSheet.create({ count: { marginLeft: -SPACE.M } });
