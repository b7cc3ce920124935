/*
 * Draws a sales summary table above a table of payment methods, both from one reply. The chosen
 * time frame goes into the request, and once a report is generated it is stored with that request
 * as `reportParams`. The summary is built from these stored params rather than from the filter, so
 * choosing another frame doesn't relabel figures already on screen. Its table is turned on its
 * side: the periods are the columns and the sales figures are the rows.
 */
import { Component } from "react";
import {
  REPORT_TIME_FRAMES,
  type ReportRequest,
  type SalesFigures,
  type SalesSummary,
  type TimeFrame,
} from "@/records/reports";
import { Container } from "@/ui/layout/Container";
import { SPACE } from "@/ui/sizes";
import { Table, type TableColumn } from "@/ui/table/Table";
import { sum } from "@/values/sum";
import { capitalizeFirst } from "@/values/text";
import { bold, money, negative, plain, secondary } from "../frame/cells";
import { chooseOne } from "../frame/choices";
import type { PageProps } from "../frame/page";
import { ReportPage } from "../frame/ReportPage";
import { timeFrameToLabel } from "../frame/timeLabels";
import { paymentColumns, paymentRows } from "./paymentTable";

const { SUMMARY, DAILY, WEEKLY, MONTHLY } = REPORT_TIME_FRAMES;

/**
 * The request's own fields, with START_EPOCH and END_EPOCH for the column labels, plus the frame
 * that tells which list of the reply to read.
 */
type Params = ReportRequest & { frame: TimeFrame };

interface State {
  /** For the next request. */
  frame: TimeFrame;
  /** What the reply that is shown was asked with. */
  reportParams: Params | null;
}

/** The sales of the range, or of each of its days, weeks or months, above what each way of paying brought. */
export class SalesReport extends Component<PageProps, State> {
  /**
   * With `reportParams` still null, no summary is drawn, even if a reply is there.
   */
  override state: State = { frame: SUMMARY, reportParams: null };

  /**
   * An arrow field, since it is handed over as a bare function and still has to read the current
   * state when called.
   */
  readonly formatRequest = () => ({
    EXECUTE_REPORTS: [this.state.frame],
    EXCLUDE_THIRD_PARTY: false,
    POPULATE_MISSING_DATES: false,
  });

  /**
   * The promise settles from setState's callback, when the params are already in the state. A
   * caller that awaits it can then draw the reply with the params that belong to it.
   */
  readonly onReportGenerated = (request: ReportRequest) =>
    new Promise<void>((stored) => this.setState(({ frame }) => ({ reportParams: { ...request, frame } }), stored));

  getFilters() {
    const { frame } = this.state;
    const question = { label: "Timeframe", title: "Report Timeframe", offered: FRAMES };
    // Choosing only changes the frame for the next request and leaves `reportParams` alone.
    const filter = chooseOne(question, frame, (frame) => this.setState({ frame }));
    return [{ ...filter, value: frame === SUMMARY ? "Summary" : capitalizeFirst(frame) }];
  }

  override render() {
    const { reportParams } = this.state;
    return (
      <ReportPage<SalesSummary>
        {...this.props}
        title="Sales Summary"
        url="report/salessummary"
        isLocationSelection
        filters={this.getFilters()}
        formatRequest={this.formatRequest}
        onReportGenerated={this.onReportGenerated}
        formatData={(reply) => paymentRows(reply.PAYMENT_METHODS ?? {}, false)}
        formatColumns={() => paymentColumns("Total Collected")}
      >
        {(reply) => reportParams && <Summary reply={reply} params={reportParams} />}
      </ReportPage>
    );
  }
}

const FRAMES = [
  { id: SUMMARY, label: "Summary" },
  { id: DAILY, label: "Daily" },
  { id: WEEKLY, label: "Weekly" },
  { id: MONTHLY, label: "Monthly" },
];

/**
 * Columns and rows must be made from the same `periods` array, because they are matched by
 * position in it.
 */
function Summary({ reply, params }: { reply: SalesSummary; params: Params }) {
  const periods = getSummaryData(reply, params.frame);
  return (
    <Container mb={SPACE.XL}>
      <Table
        isFixedColumnHeader
        isFooterIncluded
        columns={formatSummaryColumn(periods, params)}
        data={formatSummaryData(periods)}
      />
    </Container>
  );
}

type Periods = NonNullable<SalesSummary[TimeFrame]>;

/**
 * The summary frame always gives exactly one period, empty if the reply has none, so its column
 * stays and shows zeros. For the other frames a missing list gives no period columns at all.
 */
const getSummaryData = (reply: SalesSummary, frame: TimeFrame): Periods =>
  frame === SUMMARY ? [{ ...reply[SUMMARY]?.[0] }] : (reply[frame] ?? []);

/**
 * Each period's column reads the key of its position, "0", "1" and so on, which is where
 * formatSummaryData puts the figure. The alignment comes after the spread so that it overrides the
 * one of `money`, if any.
 */
const formatSummaryColumn = (periods: Periods, { START_EPOCH, END_EPOCH, frame }: Params): TableColumn[] => [
  plain("", "TYPE", 200),
  ...periods.map((period, at) => ({
    ...money(timeFrameToLabel(period, START_EPOCH, END_EPOCH, frame), String(at), 200),
    align: "left" as const,
  })),
];

/**
 * The table follows this order from top to bottom. The key is read from each period, and the look,
 * where given, is spread into the row.
 */
const ROWS: [label: string, keyof SalesFigures, look?: object][] = [
  ["Gross Sales", "GROSS_SALES", bold],
  ["Product Sales", "PRODUCT_SALES", secondary],
  ["Service Fees", "SERVICE_FEES_COLLECTED", secondary],
  ["Custom Fees", "CUSTOM_FEES_COLLECTED", secondary],
  ["Refunds", "REFUNDS", negative],
  ["Discounts", "DISCOUNTS", negative],
  ["Net Sales", "NET_SALES", bold],
  ["Tips", "TIPS"],
  ["Card Tips", "CARD_TIPS", secondary],
  ["Cash Tips", "CASH_TIPS", secondary],
  ["Third Party Tips", "THIRD_PARTY_TIPS", secondary],
  ["Gift Cards", "GIFT_CARDS"],
  ["Delivery Fees", "DELIVERY_FEES_COLLECTED"],
  ["Tax", "TAXES"],
  ["Pass Processing Collected", "PASS_PROCESSING_COLLECTED"],
  ["Total Sales", "NET_PAYMENT", bold],
  ["Processing", "PROCESSING_FEES", negative],
  ["Net Total", "NET_TOTAL", bold],
];

/** A row holds each period's figure under that period's position. */
const formatSummaryData = (periods: Periods) =>
  ROWS.flatMap(([TYPE, key, look]) => {
    // A figure missing from a period becomes 0, so every period has a value in every row.
    const figures = periods.map((period) => period[key] ?? 0);
    // Spreading the array turns positions into keys: [120, 80] becomes { 0: 120, 1: 80 }. The
    // third party tips are the one row that is dropped, when its figures add up to 0.
    return key === "THIRD_PARTY_TIPS" && !sum(figures) ? [] : [{ ...(figures as object), TYPE, ...look }];
  });
