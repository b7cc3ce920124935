import { Component, type ComponentRef, createRef, type ReactNode } from "react";
import { type LayoutChangeEvent, StyleSheet, View } from "react-native";
import { LOG_SEVERITY, logException } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import type { Product } from "@/records/menu";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { Submission } from "@/ui/dialogs/Submission";
import { Center } from "@/ui/layout/Center";
import { Spinner } from "@/ui/layout/Spinner";
import { TileWidth } from "@/ui/lists/TileGrid";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { MarlText } from "@/ui/text/MarlText";
import { CircleButton, styles as circleStyles } from "./CircleButton";
import DashboardModal from "./DashboardModal";
import { dashboardOf, isDashboard } from "./menuPages";
import { ProductCard } from "./ProductCard";

/** Browsers load the libraries that drag only once somebody edits, which takes a connection. */
let SortableProducts: typeof import("./SortableProducts").SortableProducts | undefined;
const loadSortable = async () => {
  ({ SortableProducts } = await import("./SortableProducts"));
};

const pick = ({ menu }: RootState) => ({ dashboards: menu.dashboard.data });

interface Props extends ReturnType<typeof pick>, WithActions {
  /** A category or a dashboard. It stays the same: another page has an editor of its own. */
  page: number;
  products: Product[];
  columns: number;
  onPress: (product: Product) => void;
  /** The products as the register shows them, where they can't be sorted. */
  list: ReactNode;
  /** They are what a search has found, not the page. */
  isSearch: boolean;
}

interface State {
  /** The products' ids in the order that has not been saved yet. */
  order: number[] | null;
  /** What drags could not be loaded: the products can be edited, but not sorted. */
  isFixed: boolean;
  /** Of the page; 0 until it is known. */
  width: number;
}

/** A page of the register whose products can be dragged into another order. */
class PageEditor extends Component<Props, State> {
  override state: State = { order: null, isFixed: false, width: 0 };
  private readonly dashboardModal = createRef<ComponentRef<typeof DashboardModal>>();
  private readonly saving = new Submission(this);

  override componentDidMount() {
    if (SortableProducts) return;
    loadSortable().then(
      () => this.forceUpdate(),
      () => this.setState({ isFixed: true }),
    );
  }

  private readonly sort = (products: Product[]) => this.setState({ order: products.map(({ ID }) => ID) });

  /** Products that came to the page meanwhile lie at its end. */
  private get sorted(): Product[] {
    const { products } = this.props;
    const { order } = this.state;
    if (!order) return products;
    const placeOf = ({ ID }: Product) => (order.includes(ID) ? order.indexOf(ID) : order.length);
    return [...products].sort((a, b) => placeOf(a) - placeOf(b));
  }

  private readonly save = () => {
    const { page, actions } = this.props;
    const { order } = this.state;
    const ids = this.sorted.map(({ ID }) => ID);
    return this.saving.run({
      send: () => (isDashboard(page) ? actions.arrangeDashboard(dashboardOf(page), ids) : this.saveCategory(ids)),
      done: () => this.state.order === order && this.setState({ order: null }), // else sorted on meanwhile
      failed: (failure) => {
        logException("POS_SAVE_PAGE_ORDER_FAILURE", failure, LOG_SEVERITY.warning, { page });
        return ["Page Not Saved", "The new order of this page could not be saved. Please try again."];
      },
    });
  };

  private async saveCategory(ids: number[]) {
    const ITEMS = ids.map((PRODUCT_ID, index) => ({ PRODUCT_ID, SEQ: index + 1 }));
    await request("products/seq", "POST", { ITEMS });
    this.props.actions.sortCategory(ids);
  }

  private readonly chooseProducts = () => {
    const dashboard = this.props.dashboards.find(({ ID }) => ID === dashboardOf(this.props.page));
    if (dashboard) this.dashboardModal.current?.open(dashboard);
  };

  private readonly measure = ({ nativeEvent }: LayoutChangeEvent) => this.setState({ width: nativeEvent.layout.width });

  override render() {
    const { page, products, list, isSearch } = this.props;
    const { order, isFixed } = this.state;
    return (
      <View style={styles.page} onLayout={this.measure}>
        {!isSearch && (
          <MarlText dm style={styles.explanation}>
            {isFixed ? FIXED_HELP : isDashboard(page) ? `${DASHBOARD_HELP} ${RESTART_HELP}` : CATEGORY_HELP}
          </MarlText>
        )}
        {isSearch || isFixed || products.length === 0 ? list : this.renderSortable()}
        <View style={styles.buttons} pointerEvents="box-none">
          {isDashboard(page) && (
            <Touchable aria-label="Choose products" onPress={this.chooseProducts} style={circleStyles.circle}>
              <Icon name="cog" size={26} color={WHITE} />
            </Touchable>
          )}
          {order && !isSearch && (
            <CircleButton icon="check" label="Save order" loading={this.saving.isBusy} onPress={this.save} />
          )}
        </View>
        {isDashboard(page) && <DashboardModal ref={this.dashboardModal} />}
      </View>
    );
  }

  private renderSortable() {
    const { columns, onPress } = this.props;
    if (!SortableProducts) {
      return (
        <Center flex>
          <Spinner size={64} color={COLORS.ACCENT} />
        </Center>
      );
    }
    const { width } = this.state;
    return (
      <TileWidth value={width && (width - SPACE.M) / columns - SPACE.M}>
        <SortableProducts
          products={this.sorted}
          renderCard={renderCard}
          columns={columns}
          onPress={onPress}
          onSort={this.sort}
        />
      </TileWidth>
    );
  }
}

const renderCard = (product: Product) => <ProductCard product={product} isView />;

const CATEGORY_HELP =
  "You are in edit mode, drag items around or press items to edit them. To save the order of this page, press the check mark.";
const FIXED_HELP = "Press items to edit them. To move them, open this page again once you are online.";
const DASHBOARD_HELP =
  "You are editing a custom dashboard, drag items around or click the gear button to add or remove products from the grid.";
/** No event tells what lies on a dashboard. */
const RESTART_HELP = "The other registers show the old page until tomorrow, or until you restart them.";

const styles = StyleSheet.create({
  page: { flex: 1 },
  explanation: {
    paddingHorizontal: SPACE.M,
    paddingBottom: SPACE.S,
    fontSize: 16,
    lineHeight: 22,
    color: COLORS.TEXT_DARK_GRAY,
  },
  buttons: { position: "absolute", right: SPACE.M, bottom: SPACE.M, flexDirection: "row", gap: SPACE.M },
});

export default setupReduxConnection(pick)(PageEditor);
