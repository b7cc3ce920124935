import type { ReaderTipSettings } from "@/records/readers";
import { request } from "./request";

const PATH = "terminal/tip/settings";

/** The tips that the location's card readers ask for by themselves. Null: they ask for none. */
export const readerTips = {
  load: async () => (await request<ReaderTipSettings | null>(PATH)) ?? null,
  save: (tips: ReaderTipSettings | null) => (tips ? request(PATH, "POST", tips) : request(PATH, "DELETE")),
};
