/*
 * Shows sales by product, with filters for platform and tag whose choices are fetched beside the
 * report. What is chosen lives in state and goes out through formatRequest with the next request;
 * until then it changes only the filter rows. The table holds the reply's products and custom
 * products, and a total added up from its totals by type. Expanding a product opens a popup of its
 * modifiers, read from the same reply.
 */
import { Component } from "react";
import { fetchSalesPlatforms, fetchTags } from "@/backoffice/reports";
import { LINE_FIGURES, type OptionSales, type ProductFigures, type ProductSales } from "@/records/reports";
import { showTablePopupModal } from "@/ui/table/showTablePopupModal";
import { capitalizeFirst } from "@/values/text";
import { addUp, bold, deduction, money, plain, showing, subtotal } from "../frame/cells";
import { type Choice, choicesLoader, chooseMany, idsOf } from "../frame/choices";
import type { PageProps } from "../frame/page";
import { ReportPage } from "../frame/ReportPage";
import { AUDIT_COLUMNS } from "./CategorySalesReport";

/**
 * What is offered is kept apart from what is chosen. Once loaded, all platforms start chosen and
 * no tags do.
 */
type State = Record<"availableTags" | "availablePlatforms" | "tags" | "platforms", Choice[]>;

/** The sales of each product, which opens into those of its options. */
export class ProductsReport extends Component<PageProps, State> {
  override state: State = { availableTags: [], availablePlatforms: [], tags: [], platforms: [] };

  /**
   * One loader serves both the mount and onReportGenerated, so that the two share its flag and a
   * fetch that has succeeded isn't repeated.
   */
  private readonly loadChoices = choicesLoader(() => this.preloadData());

  override componentDidMount() {
    this.loadChoices();
  }

  /**
   * Both lists or neither: if one fetch fails, no state is set and the loader may ask again.
   */
  private async preloadData() {
    const [tags, options] = await Promise.all([fetchTags(), fetchSalesPlatforms()]);
    // An option without a platform code is dropped, since the code is the id that goes back in the
    // request.
    const platforms = options.flatMap(({ PLATFORM: id }) => (id ? { id, label: platformLabel(id) } : []));
    const availableTags = tags.map(({ ID, NAME }) => ({ id: ID, label: NAME }));
    this.setState({ availableTags, availablePlatforms: platforms, platforms });
  }

  /**
   * Tags go out as bare ids, platforms each in an object: WEB and POS become [{ PLATFORM: "WEB" },
   * { PLATFORM: "POS" }]. Both arrays are empty in a request sent before the choices have come.
   */
  readonly formatRequest = () => ({
    SELECTED_TAGS_ARRAY: idsOf(this.state.tags),
    SELECTED_PLATFORMS_ARRAY: idsOf(this.state.platforms).map((PLATFORM) => ({ PLATFORM })),
  });

  /**
   * onExpand closes over the reply these columns were made for, so a row opens the modifiers that
   * came with it.
   */
  readonly formatColumns = (reply: ProductSales | null) => [
    { ...plain("Product Name", "LINE_ITEM_NAME", 200), onExpand: (row: ProductFigures) => showModifiers(reply, row) },
    plain("Category", "CATEGORY_NAME"),
    plain("Products Sold", "ORDER_COUNT"),
    ...(this.props.reporting.isAuditMode ? AUDIT_COLUMNS : COLUMNS),
  ];

  getFilters() {
    const { availablePlatforms, availableTags, platforms, tags } = this.state;
    return [
      chooseMany({ label: "Platforms", offered: availablePlatforms }, platforms, (platforms) =>
        this.setState({ platforms }),
      ),
      chooseMany({ label: "Product Tags", title: "Tags", offered: availableTags }, tags, (tags) =>
        this.setState({ tags }),
      ),
    ];
  }

  override render() {
    return (
      <ReportPage<ProductSales>
        {...this.props}
        title="Product Sales"
        url="report/productsales"
        isLocationSelection
        filters={this.getFilters()}
        formatRequest={this.formatRequest}
        onReportGenerated={this.loadChoices}
        formatData={formatData}
        formatColumns={this.formatColumns}
      />
    );
  }
}

const PLATFORMS: Record<string, string> = { WEB: "Web", POS: "Point of Sale", MOBILE: "Mobile", KIOSK: "Kiosk" };
/**
 * A code outside the table stands in for its own label.
 */
const platformLabel = (code: string) => capitalizeFirst(PLATFORMS[code] ?? code);

/**
 * Applied to the records and to the totals by type alike, so that the total covers the same types
 * as the rows above it. Gift cards, for one, stay out of both.
 */
const isProduct = ({ TYPE }: { TYPE: string }) => TYPE === "PRODUCT" || TYPE === "CUSTOM_PRODUCT";

/**
 * Custom products have their category overwritten, which gathers them under one name. In the total
 * row the name and the bold accent are laid over the sums.
 */
const formatData = ({ LINE_ITEM_RECORDS, TOTALS_BY_TYPE }: ProductSales) => [
  ...(LINE_ITEM_RECORDS ?? [])
    .filter(isProduct)
    .map((record) => (record.TYPE === "PRODUCT" ? record : { ...record, CATEGORY_NAME: "Custom Product" })),
  { ...addUp((TOTALS_BY_TYPE ?? []).filter(isProduct), LINE_FIGURES), LINE_ITEM_NAME: "Total", ...bold },
];

const COLUMNS = [
  subtotal("Gross Sales", "GROSS_SALES"),
  deduction("(Item Discounts)", "DISCOUNTS"),
  subtotal("Net Sales", "NET_SALES"),
  money("Tax", "TAXES"),
  money("Total Collected", "TOTAL_COLLECTED"),
  money("Refunds", "REFUNDS"),
  subtotal("Net Payment", "NET_TOTAL"),
];

/**
 * TOTAL is no field of the reply's that is read here; showing works it out from the row: 4 orders
 * at 125 give 500, and an absent figure gives 0.
 */
const MODIFIER_COLUMNS = [
  plain("Name", "OPTION_NAME", 200),
  plain("Order Count", "ORDER_COUNT"),
  money("Price", "PRICE"),
  showing(money("Total Modifier Sales", "TOTAL"), ({ ORDER_COUNT, PRICE }: OptionSales) => ORDER_COUNT * PRICE || 0),
  money("Product Sales With Modifier Applied", "NET_SALES"),
];

/**
 * MODIFIERS is keyed by the product's ID as text. A product without an entry there opens a popup
 * with no rows.
 */
function showModifiers(reply: ProductSales | null, { LINE_ITEM_NAME, PRODUCT_ID }: ProductFigures) {
  const rows = reply?.MODIFIERS?.[String(PRODUCT_ID)] ?? [];
  showTablePopupModal(`${LINE_ITEM_NAME}'s Modifiers`, [{ label: "Modifiers", columns: MODIFIER_COLUMNS, rows }]);
}
