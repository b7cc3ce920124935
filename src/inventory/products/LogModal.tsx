/*
 * Lists the log entries that the store holds, narrowed by product, event type and search text. The
 * modal keeps the search and the type in its state and hands them to `Entries`, which filters,
 * sorts and passes the rows on to `RowList`. The search runs over distinct pairs of name and
 * category instead of over the entries, and its hits are matched back to the entries through the
 * key that `nameOf` builds. When a product is given, its name fills the search box, which is then
 * read-only, and the entries are chosen by `INVENTORY_ID`.
 */
import { Component, createRef, memo, useMemo } from "react";
import type { Product } from "@/records/menu";
import { type InventoryLogEntry, STOCK_LOG_LABELS } from "@/records/stock";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { COLORS } from "@/ui/colors";
import { FullModal } from "@/ui/dialogs/FullModal";
import { Dropdown } from "@/ui/fields/Dropdown";
import { SearchBox } from "@/ui/fields/SearchBox";
import { TaveText } from "@/ui/text/TaveText";
import { Cells, type Column, cellText, formatRowTime, RowList } from "../common/RowList";
import { SearchBar, searchStyles } from "../common/SearchBar";
import { BY_NAME_OR_CATEGORY, type Named, useSearched } from "../common/useSearched";

const pick = ({ inventory }: RootState) => ({ consumptions: inventory.consumptions });

type Props = ReturnType<typeof pick> & WithActions & { product?: Product };

interface State {
  search: string;
  /** Null: all. */
  type: number | null;
}

/** The changes of the counts, the latest first: of all products, or of one. */
class LogModal extends Component<Props, State> {
  private readonly modal = createRef<FullModal>();

  override state: State = { search: "", type: null };

  open = () => this.modal.current?.open();

  override render() {
    const { consumptions, product } = this.props;
    const { search, type } = this.state;
    return (
      <FullModal ref={this.modal} title="Inventory Log" coloredHeader hideButton>
        {() => (
          <>
            <SearchBar>
              <SearchBox
                flex
                readOnly={product !== undefined}
                value={product?.NAME ?? search}
                onChange={(typed) => this.setState({ search: typed })}
                placeholder="Search for products or categories"
              />
              <Dropdown<number | null>
                placeholder="Event Type"
                items={TYPES}
                rows={TYPES.length}
                value={type}
                onChange={(chosen) => this.setState({ type: chosen })}
                style={searchStyles.choice}
              />
            </SearchBar>
            <Entries all={consumptions} stock={product && (product.INVENTORY_ID ?? null)} search={search} type={type} />
          </>
        )}
      </FullModal>
    );
  }
}

export default setupReduxConnection(pick)(LogModal);

/**
 * A label's position in `STOCK_LOG_LABELS` is its `TYPE`, so reordering the labels would change
 * what the filter selects. Null comes first and switches the filter off.
 */
const TYPES = [{ label: "All Types", value: null }, ...STOCK_LOG_LABELS.map((label, value) => ({ label, value }))];

const COLUMNS: Column[] = [
  ["Time", 2],
  ["Product", 2.5],
  ["Event Type", 1.8],
  ["Expiration", 2],
  ["Current Stock", 1.4],
];

/** `stock`: only the entries with this `INVENTORY_ID`. */
function Entries({ all, stock, search, type }: State & { all: InventoryLogEntry[]; stock?: number | null }) {
  const isSearching = search.trim() !== "";
  // The names are collected once a search has begun, not for each letter typed. Until then the
  // shared `NO_NAMES` keeps the reference the same between renderings.
  const names = useMemo(() => (isSearching ? namesIn(all) : NO_NAMES), [all, isSearching]);
  const found = useSearched(names, search, BY_NAME_OR_CATEGORY);
  const rows = useMemo(() => {
    // Without a search result `wanted` is falsy and the second filter lets everything pass; an
    // empty result gives an empty set, which lets nothing pass.
    const wanted = found && new Set(found.items.map(({ ID }) => ID));
    // `filter` makes a new array, so the `sort` at the end doesn't reorder the store's own. `type
    // ?? TYPE` compares an entry with itself when no type is chosen, and still works for type 0.
    return all
      .filter(({ INVENTORY_ID, TYPE }) => (stock === undefined || INVENTORY_ID === stock) && (type ?? TYPE) === TYPE)
      .filter((entry) => !wanted || wanted.has(nameOf(entry)))
      .sort((a, b) => b.ID - a.ID);
  }, [all, stock, type, found]);
  return (
    <RowList
      columns={COLUMNS}
      rows={rows}
      question={`${type} ${found?.search}`}
      renderRow={(entry) => <LogRow entry={entry} />}
      empty="No entries"
    />
  );
}

const NO_NAMES: Named[] = [];
/**
 * The line break keeps the two parts apart: "A" with "BC" and "AB" with "C" would otherwise share
 * a key.
 */
const nameOf = ({ NAME, CATEGORY_NAME }: InventoryLogEntry) => `${NAME}\n${CATEGORY_NAME}`;

/** A log repeats few names many times: each is searched once. */
const namesIn = (entries: InventoryLogEntry[]): Named[] =>
  Array.from(new Map(entries.map((entry) => [nameOf(entry), entry])), ([ID, { NAME, CATEGORY_NAME }]) => {
    // The joined key serves as `ID`, which is what `Entries` looks up again with `nameOf`.
    return { ID, NAME, CATEGORY_NAME };
  });

const LogRow = memo(({ entry }: { entry: InventoryLogEntry }) => {
  // A negative quantity brings its own minus sign, so just the plus is added: 5 more on a stock of
  // 12 reads "12 (+5)". A quantity of 0 is shown in red without a sign.
  const isAdded = entry.QUANTITY > 0;
  return (
    <Cells columns={COLUMNS}>
      {formatRowTime(entry.DATE_CREATED)}
      {entry.NAME}
      {STOCK_LOG_LABELS[entry.TYPE] ?? "-"}
      {formatRowTime(entry.DATE_EXPIRED)}
      <TaveText style={cellText}>
        {`${entry.STOCK} `}
        <TaveText style={[cellText, { color: isAdded ? COLORS.MONEY_GREEN : COLORS.RED }]}>
          {`(${isAdded ? "+" : ""}${entry.QUANTITY})`}
        </TaveText>
      </TaveText>
    </Cells>
  );
});
