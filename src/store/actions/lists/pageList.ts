import { listOf } from "@/backoffice/fillGaps";
import { request } from "@/backoffice/request";
import { FIRST_CURSOR } from "@/records/common";
import type { ListSliceState } from "@/store/listSlice";
import { type RootState, updateSlice } from "@/store/reducer";
import type { Store } from "@/store/setupStore";
import { keysOf } from "@/values/lists";
import { decimalToDollars } from "@/values/money";

/** The slices that `updateSlice` may write into, the lists among them. */
export type ListSliceName = keyof Parameters<typeof updateSlice>[0] & keyof RootState;

/** A slice may lack some of it. */
interface ListSlice extends Partial<Omit<ListSliceState<object>, "filter">> {
  /** A text in the place of a list is a choice, too. */
  filter?: Record<string, unknown[] | string>;
  /** The sections, where a slice keeps them apart from its records. */
  listData?: object[];
  /** Whoever changes records at the back office raises it, and the list loads afresh. */
  sync?: number;
}

export const getListSlice = (state: RootState, name: ListSliceName) => state[name] as ListSlice;

/** Whether the list shows an answer to a search or a filter instead of everything. */
export const isSearching = ({ search, filter }: ListSlice) =>
  Boolean(search?.trim()) || Object.values(filter ?? {}).some((values) => values.length > 0);

/** Shows everything again. */
export const emptySearch = (name: ListSliceName, { filter }: ListSlice) =>
  updateSlice({
    [name]: { search: "", filter: Object.fromEntries(keysOf(filter).map((key) => [key, []])) },
  });

export interface PagedList {
  sliceName: ListSliceName;
  route: string;
  /** The rows come from the screen: nothing is asked for. */
  isGiven?: boolean;
  /** Each page comes oldest first. */
  reverseData?: boolean;
  /** The sections go to `listData`, and `data` keeps the plain records. */
  useListData?: boolean;
  ignoreReset?: boolean;
  /** Others replace the rows, too: a page follows the last row that is held. */
  followsRows?: boolean;
  /** Makes sections of all records loaded so far. */
  toSections?: (records: object[]) => object[];
}

type Row = { ID: number };

/** Whoever sends more at once has sent everything. */
const PAGE_SIZE = 25;
const SEARCH_DELAY = 500;

/** Loads a list into its slice, a page at a time, from the newest record down. */
export class ListPager {
  /** A page is on its way, or will be once the screen is in view. */
  isLoading: boolean;
  /** The last page did not come. */
  hasFailed = false;
  private isDone = false;
  private cursor = FIRST_CURSOR;
  private resets = 0;
  private delayedReset?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly store: Pick<Store, "dispatch" | "getState">,
    public list: PagedList,
    /** Hears of each start and end of loading. */
    private readonly onChange: () => void = () => {},
  ) {
    this.isLoading = !list.isGiven;
  }

  /** Starts again at the first page. */
  reset() {
    this.stop();
    this.clear();
    this.isLoading = false;
    this.isDone = false;
    this.hasFailed = false;
    this.cursor = FIRST_CURSOR;
    return this.loadData();
  }

  clear() {
    this.write({ serverData: [], [this.list.useListData ? "listData" : "data"]: [] });
  }

  /** The search or the filter has changed. While a page loads, more letters are likely to follow. */
  searchAgain() {
    if (this.isLoading) {
      clearTimeout(this.delayedReset);
      this.delayedReset = setTimeout(() => this.reset(), SEARCH_DELAY);
    } else if (!this.list.ignoreReset) {
      this.reset();
    }
  }

  /** Drops what is under way: replies that were asked for before count no longer. */
  stop() {
    clearTimeout(this.delayedReset);
    this.resets++;
  }

  /** The rows have been replaced: a page that failed, or is on its way, no longer holds up the next. */
  resume() {
    if (!this.list.followsRows) return;
    this.stop();
    this.isDone = this.hasFailed = false;
    this.setLoading(false);
  }

  /** The connection is back: a page that did not come is asked for again. */
  retry() {
    if (!this.hasFailed) return;
    this.isDone = this.hasFailed = false;
    return this.loadData();
  }

  /** Asks for the next page, unless one is on its way or there is none. */
  async loadData() {
    const { isGiven, reverseData } = this.list;
    if (this.isLoading || this.isDone || isGiven) return;
    this.setLoading(true);
    const asked = this.resets;
    const isSearch = isSearching(this.slice);
    if (this.list.followsRows) this.cursor = (this.slice.data as Row[]).at(-1)?.ID ?? FIRST_CURSOR;
    let page: Row[];
    try {
      page = await listOf(this.requestPage(isSearch));
    } catch {
      if (asked !== this.resets) return;
      this.isDone = this.hasFailed = true; // the list keeps what it has, and asks for no more until the next reset
      return this.setLoading(false);
    }
    if (asked !== this.resets) return;
    if (page.length > 0) {
      this.cursor = page[reverseData ? 0 : page.length - 1]!.ID;
      this.isDone = page.length > PAGE_SIZE;
      const news = this.withoutHeld(page);
      if (news.length > 0) this.add(reverseData ? news.toReversed() : news, isSearch);
    }
    this.setLoading(false);
  }

  private requestPage(isSearch: boolean) {
    const { route } = this.list;
    if (!isSearch) return request<Row[]>(`${route}/${this.cursor}`, "GET");
    const { search = "", filter = {} } = this.slice;
    return request<Row[]>(`${route}/search/${this.cursor}`, "POST", {
      SEARCH: toSearch(search),
      ADVANCED: filter,
    });
  }

  /** Others may have brought some of them, and a back office may send all that it has found each time. */
  private withoutHeld(page: Row[]) {
    const { serverData = [], data = [] } = this.slice;
    const held = new Set(((this.list.toSections ? serverData : data) as Row[]).map(({ ID }) => ID));
    return page.filter(({ ID }) => !held.has(ID));
  }

  private add(page: Row[], isSearch: boolean) {
    const { toSections, useListData } = this.list;
    const { serverData = [], data = [] } = this.slice;
    if (!toSections) return this.write({ data: [...data, ...page] });
    const records = [...serverData, ...page];
    const sections = toSections(records);
    if (!useListData) this.write({ serverData: records, data: sections });
    // A search leaves `data` alone, so that the record chosen before it stays on show.
    else this.write({ serverData: records, listData: sections, ...(!isSearch && { data: this.withChosen(records) }) });
  }

  /** The chosen record may lie on a page that hasn't come yet. */
  private withChosen(records: object[]) {
    const { data = [], selected } = this.slice;
    const isChosen = (record: object) => (record as { ID: unknown }).ID === selected;
    return records.some(isChosen) ? records : [...records, ...data.filter(isChosen)];
  }

  private setLoading(isLoading: boolean) {
    this.isLoading = isLoading;
    this.onChange();
  }

  private get slice() {
    return getListSlice(this.store.getState(), this.list.sliceName);
  }

  private write(fields: ListSlice) {
    this.store.dispatch(updateSlice({ [this.list.sliceName]: fields }));
  }
}

/** An amount is searched for in cents: "4.50" as "450". */
const toSearch = (text: string) =>
  /^\s*-?\$?[\d,]*\.\d*\s*$/.test(text) && /\d/.test(text) ? String(decimalToDollars(text)) : text;
