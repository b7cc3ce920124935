import { Component } from "react";
import type { Ingredient } from "@/records/stock";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { CardTop } from "@/ui/layout/CardTop";
import { Sides } from "@/ui/layout/Sides";
import { ActionBar } from "@/ui/lists/ActionBar";
import { PageContent } from "@/ui/lists/PageContent";
import { SideRow } from "@/ui/lists/SideRow";
import { formatNumberCommas } from "@/values/money";
import { StockList } from "../common/StockList";
import { StockScreen } from "../common/StockScreen";
import { BY_NAME } from "../common/useSearched";
import { shownStock } from "./figures";
import { SupplyDashboardCard } from "./SupplyDashboardCard";
import { SupplyItemCard } from "./SupplyItemCard";

const pick = ({ supply }: RootState) => ({ ingredients: supply.data });

/** The ingredients with their stock. Nothing here writes it: it changes when the back office says so. */
class SupplyScreen extends Component<ReturnType<typeof pick> & WithActions> {
  private readonly goBack = () => this.props.actions.updateSlice({ supply: { selected: null } });

  override render() {
    const { ingredients } = this.props;
    return (
      <StockScreen>
        <ActionBar textSearch sliceName="supply" placeholder="Search for an item or ingredient" />
        <Sides>
          <StockList<Ingredient>
            sliceName="supply"
            items={ingredients}
            searchBy={BY_NAME}
            toSections={toSections}
            renderItem={(item, color) => <SupplyItem item={item} color={color} />}
          />
          <PageContent<Ingredient>
            sliceName="supply"
            scrollEnabled
            renderElement={(ingredient) => (
              <>
                <CardTop onBack={this.goBack} />
                <SupplyItemCard ingredient={ingredient} ingredients={ingredients} />
              </>
            )}
            renderEmpty={() => <SupplyDashboardCard />}
          />
        </Sides>
      </StockScreen>
    );
  }
}

export default setupReduxConnection(pick)(SupplyScreen);

function toSections(ingredients: Ingredient[]) {
  const standard = ingredients.filter(({ CALCULATION_TYPE }) => CALCULATION_TYPE === "STANDARD");
  return [
    { title: "Out of Stock", data: standard.filter(({ CURRENT_STOCK }) => CURRENT_STOCK <= 0) },
    { title: "In Stock", data: standard.filter(({ CURRENT_STOCK }) => CURRENT_STOCK > 0) },
  ];
}

const SupplyItem = ({ item, color }: { item: Ingredient; color: string }) => (
  <SideRow
    color={color}
    title={item.NAME}
    amount={formatNumberCommas(shownStock(item))}
    unit={item.DISPLAY_UNIT?.NAME}
  />
);
