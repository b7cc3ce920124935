/*
 * Puts the counted products in a list on one side and, on the other, the card of the chosen one or
 * a dashboard. The choice lives in the store, under the slice name that the list and the page
 * share, and going back sets it to null. Only the sort direction is the screen's own state: it
 * picks the function that splits the products into sections, and decides which header carries the
 * button that turns it round.
 */
import { Component } from "react";
import type { Product } from "@/records/menu";
import type { Section } from "@/store/listSlice";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TextLink } from "@/ui/buttons/TextLink";
import { COLORS } from "@/ui/colors";
import { CardTop } from "@/ui/layout/CardTop";
import { Center } from "@/ui/layout/Center";
import { Row } from "@/ui/layout/Row";
import { Sides } from "@/ui/layout/Sides";
import { PageContent } from "@/ui/lists/PageContent";
import { renderCountedHeader, SideRow } from "@/ui/lists/SideRow";
import { SPACE, TOUCH } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { StockList } from "../common/StockList";
import { StockScreen } from "../common/StockScreen";
import { BY_NAME_OR_CATEGORY } from "../common/useSearched";
import InventoryCard from "./InventoryCard";
import InventoryDashboardCard from "./InventoryDashboardCard";
import { ProductsBar } from "./ProductsBar";

const pick = ({ menu, inventoryLog }: RootState) => ({ products: menu.products, selected: inventoryLog.selected });

type SortDirection = "ASC" | "DESC";

/** The products whose stock is counted, and the card of the chosen one. */
class InventoryScreen extends Component<ReturnType<typeof pick> & WithActions, { sortDirection: SortDirection }> {
  override state = { sortDirection: "ASC" as SortDirection };

  private readonly goBack = () => this.props.actions.updateSlice({ inventoryLog: { selected: null } });

  override render() {
    const { products } = this.props;
    return (
      <StockScreen>
        <ProductsBar sliceName="inventoryLog" />
        <Sides>
          <StockList<Product>
            sliceName="inventoryLog"
            items={products}
            searchBy={BY_NAME_OR_CATEGORY}
            toSections={sectionsBy[this.state.sortDirection]}
            renderHeader={this.renderHeader}
            renderItem={(item, color) => <InventorItem item={item} color={color} />}
          />
          <PageContent<Product>
            sliceName="inventoryLog"
            scrollEnabled
            data={products}
            renderElement={this.renderCard}
            renderEmpty={this.renderEmpty}
          />
        </Sides>
      </StockScreen>
    );
  }

  /**
   * The button belongs to whichever section comes first: "Out of Stock" when rising, "In Stock"
   * when falling. So it stays at the top when the order turns.
   */
  private readonly renderHeader = (section: Section<Product>) => {
    const isRising = this.state.sortDirection === "ASC";
    if (section.title !== (isRising ? OUT : IN)) return renderCountedHeader(section);
    return (
      <Row items="center" justify="between">
        {renderCountedHeader(section)}
        <Icon
          name={isRising ? "chevron-up" : "chevron-down"}
          label={isRising ? "Most stock first" : "Least stock first"}
          size={18}
          width={TOUCH}
          height={TOUCH}
          mr={-SPACE.M}
          color={COLORS.TEXT_LIGHT_BLACK}
          onTouch={() => this.setState({ sortDirection: isRising ? "DESC" : "ASC" })}
        />
      </Row>
    );
  };

  private readonly renderCard = (product: Product) => (
    <>
      <CardTop onBack={this.goBack} />
      <InventoryCard product={product} />
    </>
  );

  /**
   * With nothing chosen the dashboard shows. A choice that finds no product, such as one deleted
   * meanwhile, needs a way back, as it stays in the store until cleared.
   */
  private readonly renderEmpty = () =>
    this.props.selected === null ? (
      <InventoryDashboardCard />
    ) : (
      <Center style={{ gap: SPACE.L }}>
        <TaveText>Product not found</TaveText>
        <TextLink inRow onPress={this.goBack}>
          Back
        </TextLink>
      </Center>
    );
}

export default setupReduxConnection(pick)(InventoryScreen);

/** A counted product in the side list. */
const InventorItem = ({ item, color }: { item: Product; color: string }) => (
  <SideRow
    color={color}
    title={item.NAME}
    titleLines={2}
    detail={item.CATEGORY_NAME}
    amount={`${item.INVENTORY} qty`}
  />
);

/**
 * Titles double as keys: the header compares them to find its place, so both uses must share these
 * constants.
 */
const [OUT, IN] = ["Out of Stock", "In Stock"];

/**
 * Stocks of 5, 0, null, 2 and -1 with sign 1 give 0 and -1 as out, then 2 and 5 as in; the null is
 * left out. The sign orders only what is in stock.
 */
function toSections(products: Product[], sign: 1 | -1): Section<Product>[] {
  const counted = products.filter(({ INVENTORY }) => INVENTORY != null);
  // Filtering makes a new array, which the sort below may reorder without touching the store's
  // list.
  const inStock = counted.filter(({ INVENTORY }) => INVENTORY! > 0);
  return [
    { title: OUT, data: counted.filter(({ INVENTORY }) => INVENTORY! <= 0) },
    { title: IN, data: inStock.sort((a, b) => sign * (a.INVENTORY! - b.INVENTORY!)) },
  ];
}

/**
 * Fixed functions, so the list gets the same one until the direction changes. The `reverse` swaps
 * the two sections and leaves the products within them alone.
 */
const sectionsBy = {
  ASC: (products: Product[]) => toSections(products, 1),
  DESC: (products: Product[]) => toSections(products, -1).reverse(),
};
