import { Component, createRef } from "react";
import { StyleSheet, useWindowDimensions, View } from "react-native";
import type { Dashboard, Product } from "@/records/menu";
import { ProductChoices, toggled } from "@/register/products/ProductChoices";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { MarlButton } from "@/ui/buttons/MarlButton";
import { COLORS } from "@/ui/colors";
import type { Sheet } from "@/ui/dialogs/Sheet";
import { Submission } from "@/ui/dialogs/Submission";
import { Unsaved } from "@/ui/dialogs/Unsaved";
import { TextField } from "@/ui/fields/TextField";
import { tellError } from "@/ui/settings/tellError";
import { SPACE } from "@/ui/sizes";
import { NoRows } from "@/ui/table/Columns";
import { Icon } from "@/ui/text/Icon";
import { DashboardSheet } from "./DashboardSheet";

const pick = ({ menu }: RootState) => ({ products: menu.products, placements: menu.dashboard.products });

interface Props extends ReturnType<typeof pick>, WithActions {
  openEdit: (dashboard: Dashboard) => void;
}

interface State {
  dashboard: Dashboard | null;
  search: string;
  /** The ids of the products that lay on it, and of those chosen for it. */
  placed: ReadonlySet<number>;
  chosen: ReadonlySet<number>;
}

/** Chooses the products of a dashboard. */
class DashboardSettingsModal extends Component<Props, State> {
  private readonly sheet = createRef<Sheet>();
  private readonly saving = new Submission(this);

  override state: State = { dashboard: null, search: "", placed: new Set(), chosen: new Set() };

  open = (dashboard: Dashboard) => {
    const placements = this.props.placements.filter(({ DASHBOARD_ID }) => DASHBOARD_ID === dashboard.ID);
    const placed = new Set(placements.map(({ PRODUCT_ID }) => PRODUCT_ID));
    this.saving.abandon();
    this.setState({ dashboard, search: "", placed, chosen: placed });
    this.sheet.current?.open();
  };

  private readonly close = () => this.sheet.current?.close();

  private readonly toggle = (product: Product) => {
    if (!this.saving.isBusy) this.setState(({ chosen }) => ({ chosen: toggled(chosen, product) }));
  };

  private readonly save = () => {
    const { dashboard, placed, chosen } = this.state;
    return this.saving.run({
      send: () => this.props.actions.fillDashboard(dashboard!, placed, chosen),
      done: this.close,
      failed: tellError,
    });
  };

  private readonly edit = () => {
    if (this.saving.isBusy) return;
    this.close();
    setTimeout(this.props.openEdit, 500, this.state.dashboard!);
  };

  override render() {
    const { dashboard, search, placed, chosen } = this.state;
    return (
      <DashboardSheet ref={this.sheet} label={dashboard?.NAME}>
        {() => (
          <>
            <Unsaved when={chosen !== placed} />
            <View style={styles.bar}>
              <Icon name="search" size={20} color={COLORS.TEXT_DARK_GRAY} />
              <TextField
                flex
                size={22}
                placeholder="Search product or category"
                capitalize="none"
                value={search}
                onChange={(text) => this.setState({ search: text })}
              />
              <MarlButton type={MarlButton.TYPES.OUTLINED} onPress={this.edit}>
                Edit Dashboard
              </MarlButton>
              <MarlButton loading={this.saving.isBusy} onPress={this.save}>
                Save Changes
              </MarlButton>
            </View>
            <Tiles
              products={findByStart(this.props.products, search)}
              chosen={chosen}
              question={search}
              onToggle={this.toggle}
            />
          </>
        )}
      </DashboardSheet>
    );
  }
}

const TILE = { width: 140, height: 145 };

/** As many in a row as the sheet has room for. */
function Tiles(props: Omit<Parameters<typeof ProductChoices>[0], "columns">) {
  const room = useWindowDimensions().width - 4 * SPACE.XL + SPACE.M;
  if (props.products.length === 0) return <NoRows>No product is found.</NoRows>;
  return (
    <ProductChoices
      {...props}
      columns={Math.max(1, Math.floor(room / (TILE.width + SPACE.M)))}
      tileHeight={TILE.height}
    />
  );
}

function findByStart(products: Product[], search: string): Product[] {
  const start = search.toLowerCase();
  const begins = (name: string | null | undefined) => name?.toLowerCase().startsWith(start);
  return start ? products.filter(({ NAME, CATEGORY_NAME }) => begins(NAME) || begins(CATEGORY_NAME)) : products;
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.L,
    paddingBottom: SPACE.L,
    paddingHorizontal: SPACE.XL,
    marginBottom: SPACE.S,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
});

export default setupReduxConnection(pick)(DashboardSettingsModal);
