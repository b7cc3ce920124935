import dayjs from "dayjs";
import type { Time } from "@/records/common";
import { defineSlice } from "../defineSlice";
import { emptyList, type ListSliceState } from "../listSlice";

/** A list without a screen: the reports screen works on `reporting`. */
interface ReportState extends ListSliceState<unknown> {
  card: number | string | null;
  start: Time;
  end: Time;
}

const { sets, reducer } = defineSlice<ReportState>({
  ...emptyList,
  card: null,
  start: dayjs().startOf("day").valueOf(),
  end: dayjs().endOf("day").valueOf(),
});

export const updateReportStart = sets("start", "UPDATE_REPORT_START");
export const updateReportEnd = sets("end", "UPDATE_REPORT_END");
export const updateReportCard = sets("card", "UPDATE_REPORT_CARD");
export const updateReportSelected = sets("selected", "UPDATE_REPORT_SELECTED");

export default reducer();
