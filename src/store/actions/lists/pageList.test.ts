import { request } from "@/backoffice/request";
import { reducer, updateSlice } from "@/store/reducer";
import { setupStore } from "@/store/setupStore";
import { ListPager, type PagedList } from "./pageList";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));

const store = setupStore();
const patrons = () => store.getState().patrons;
const update = (fields: Partial<ReturnType<typeof patrons>>) => store.dispatch(updateSlice({ patrons: fields }));

/** What was asked for, and the way to answer it when the test wants to. */
let asked: {
  path: string;
  body?: object;
  reply: (ids: number[] | null) => Promise<void>;
  fail: () => Promise<void>;
}[] = [];

beforeEach(() => {
  jest.useFakeTimers();
  asked = [];
  update(reducer(undefined, { type: "start" }).patrons);
  jest.mocked(request).mockImplementation((path, _method, body) => {
    return new Promise<never>((resolve, reject) => {
      const then = (settle: () => void) => async () => {
        settle();
        await jest.advanceTimersByTimeAsync(0);
      };
      const reply = (ids: number[] | null) => then(() => resolve((ids?.map((ID) => ({ ID })) ?? null) as never))();
      asked.push({ path, ...(body && { body }), reply, fail: then(reject) });
    });
  });
});
afterEach(() => jest.useRealTimers());

const open = (list: Partial<PagedList> = {}) => {
  const pager = new ListPager(store, { sliceName: "patrons", route: "patrons", ...list });
  pager.reset();
  return pager;
};
const paths = () => asked.map(({ path }) => path);
const ids = () => patrons().data.map(({ ID }) => ID);

test("pages follow each other until one holds more than 25", async () => {
  const pager = open();
  pager.loadData(); // the first is still on its way
  await asked[0]?.reply([9, 8]);
  pager.loadData();
  const before = patrons().data;
  await asked[1]?.reply([]);
  expect(patrons().data).toBe(before); // a new list would make the screen ask again
  pager.loadData();
  await asked[2]?.reply(Array.from({ length: 26 }, (_, index) => 7 - index));
  pager.loadData();
  expect(paths()).toEqual(["patrons/100000000", "patrons/8", "patrons/8"]);
  expect(ids()).toHaveLength(28);
});

test("pages that come oldest first are turned round, and grouped with what was there", async () => {
  const toSections = (records: object[]) => [{ title: "all", data: records }];
  const pager = open({ reverseData: true, toSections });
  await asked[0]?.reply([5, 6, 7]);
  pager.loadData();
  await asked[1]?.reply([3, 4]);
  expect(paths()[1]).toBe("patrons/5");
  expect(patrons().data).toEqual([{ title: "all", data: [7, 6, 5, 4, 3].map((ID) => ({ ID })) }]);
});

test("a search that is answered whole each time shows every record once, and one without a hit is over", async () => {
  const pager = open();
  for (const page of [[9, 8], [9, 8], null]) {
    pager.loadData();
    await asked.at(-1)?.reply(page);
  }
  expect([ids(), pager.isLoading, pager.hasFailed]).toEqual([[9, 8], false, false]);
});

test("a reply to the last search doesn't reach the list of the next one", async () => {
  const pager = open();
  for (const search of ["a", "ad", "ada"]) {
    update({ search });
    pager.searchAgain();
    await jest.advanceTimersByTimeAsync(200);
  }
  expect(asked).toHaveLength(1);
  await jest.advanceTimersByTimeAsync(500);
  expect(asked).toHaveLength(2);
  await asked[0]?.reply([9, 8]);
  expect(patrons().data).toEqual([]);
  await asked[1]?.reply([4]);
  expect(ids()).toEqual([4]);
  pager.loadData();
  expect(paths().slice(1)).toEqual(["patrons/search/100000000", "patrons/search/4"]);
});

test("after a failed page the list waits for its next reset", async () => {
  const pager = open();
  await asked[0]?.fail();
  pager.loadData();
  expect([asked.length, pager.isLoading, pager.hasFailed]).toEqual([1, false, true]);
  pager.reset();
  await asked[1]?.reply([3]);
  expect(ids()).toEqual([3]);
});

test.each([
  ["4.50", "450"],
  ["$1,234.50", "123450"],
  ["j.smith", "j.smith"],
  ["12 Main St.", "12 Main St."],
  ["...", "..."],
  [" ada ", " ada "],
])("%j is searched for as %j", (search, SEARCH) => {
  update({ search });
  open();
  expect(asked[0]?.body).toEqual({ SEARCH, ADVANCED: {} });
});

test("blanks are no search, a chosen filter is", () => {
  update({ search: "  ", filter: { TYPE: [] } });
  open();
  update({ filter: { TYPE: [2] } });
  open();
  expect(asked.map(({ path, body }) => [path, body])).toEqual([
    ["patrons/100000000", undefined],
    ["patrons/search/100000000", { SEARCH: "  ", ADVANCED: { TYPE: [2] } }],
  ]);
});

test("a list that others reload goes on below its last row, also after a page that failed, and shows each record once", async () => {
  const pager = open({ followsRows: true });
  update({ data: [{ ID: 9 }] as never }); // just made on this device
  await asked[0]!.reply([9, 8]);
  expect(ids()).toEqual([9, 8]);
  pager.loadData();
  await asked[1]!.fail();
  update({ data: [{ ID: 11 }, { ID: 10 }] as never });
  pager.resume();
  pager.loadData();
  expect(paths()).toEqual(["patrons/100000000", "patrons/8", "patrons/10"]);
});
