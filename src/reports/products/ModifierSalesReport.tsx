/*
 * Lists modifiers and their options as one flat table in the shared frame. The request behind the
 * reply is kept in state, because the columns depend on how many locations were asked for, not on
 * those chosen since. The frame waits for onReportGenerated before it formats, so formatColumns
 * reads the request that belongs to the reply.
 */
import { Component } from "react";
import type { ModifierSales, ReportRequest } from "@/records/reports";
import { bold, money, plain, secondary } from "../frame/cells";
import type { PageProps } from "../frame/page";
import { ReportPage } from "../frame/ReportPage";

interface State {
  /** What the reply that is shown was asked with. */
  reportPayload: Partial<ReportRequest>;
}

/** Each modifier, with its options below it. */
export class ModifierSalesReport extends Component<PageProps, State> {
  override state: State = { reportPayload: {} };

  /**
   * Resolves from setState's callback, once the state is in place. Resolving sooner could let the
   * frame build its columns from the request before.
   */
  readonly onReportGenerated = (reportPayload: ReportRequest) =>
    new Promise<void>((stored) => this.setState({ reportPayload }, stored));

  /**
   * With a single location the Location column is left out; two or more bring it in.
   */
  readonly formatColumns = () => [
    plain("Modifier Name", "name", 200),
    ...((this.state.reportPayload.LOCATION_ID_ARRAY ?? []).length > 1 ? [plain("Location", "location", 200)] : []),
    plain("Order Count", "orderCount"),
    money("Price", "price"),
    money("Total Modifier Sales", "totalSales"),
  ];

  override render() {
    return (
      <ReportPage<ModifierSales[]>
        {...this.props}
        title="Modifier Sales"
        url="report/modifiersales"
        isLocationSelection
        onReportGenerated={this.onReportGenerated}
        formatData={(modifiers) => modifiers.flatMap(rowsOf)}
        formatColumns={this.formatColumns}
      />
    );
  }
}

/**
 * The modifier's row carries the reply's total and no price, while an option's total is worked
 * out: 3 orders at 150 give 450. The || 0 turns the NaN of an absent figure into 0.
 */
const rowsOf = ({ MODIFIER_NAME, LOCATION_NAME, TOTAL_ORDER_COUNT, TOTAL_SALES, OPTIONS }: ModifierSales) => [
  { name: MODIFIER_NAME, location: LOCATION_NAME, orderCount: TOTAL_ORDER_COUNT, totalSales: TOTAL_SALES, ...bold },
  ...(OPTIONS ?? []).map((option) => ({
    name: option.OPTION_NAME,
    location: option.LOCATION_NAME,
    orderCount: option.ORDER_COUNT,
    price: option.PRICE,
    totalSales: option.ORDER_COUNT * option.PRICE || 0,
    ...secondary,
  })),
];
