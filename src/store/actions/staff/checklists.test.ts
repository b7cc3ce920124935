/*
 * Checks, against a mocked `request`, that a reload asks nothing before the first load, and that a
 * tick an event brings during a load outlives a reply without it.
 */
import { request } from "@/backoffice/request";
import { exampleChecklists, exampleRun, exampleTick } from "@/records/examples/checklists";
import { outlastingLoads } from "@/store/outlastingLoads";
import { setupStore } from "@/store/setupStore";
import { updateChecklistTick } from "@/store/slices/checklists";
import { loadChecklists, reloadChecklists } from "./checklists";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));

test("the runs are reloaded only once they were wanted, and keep the answers of both the reply and the events", async () => {
  const { dispatch, getState } = setupStore();
  await dispatch(reloadChecklists());
  expect(request).not.toHaveBeenCalled();

  const run = exampleRun(exampleChecklists.closing);
  const [earlier, meanwhile] = run.CHECKLIST.ITEMS.map((item) => exampleTick(run, item, "checked"));
  jest.mocked(request).mockResolvedValue([{ ...run, TICKS: [earlier] }]);
  for (const load of [loadChecklists, reloadChecklists]) {
    const loading = dispatch(load());
    // The mocked reply is already resolved, but it is handled only after this synchronous
    // dispatch, so the tick lands in the middle of the load. In both passes the reply holds
    // `earlier` alone.
    dispatch(outlastingLoads(updateChecklistTick)(meanwhile!));
    await loading;
    expect(getState().checklists.data[0]!.TICKS).toEqual([earlier, meanwhile]);
  }
  expect(request).toHaveBeenCalledTimes(2);
});
