/*
 * Shows the prep labels as a searchable list beside a preview of the chosen one, and sends that
 * one to a label printer. The labels and printers come from the store, so loading here only fills
 * the store and remembers whether an answer came. Each focus of the screen checks for missing
 * labels, and the listener for it is removed on unmount. Preview and print build the same element
 * through one method, each with its own moment as the time.
 */
import type { DrawerScreenProps } from "@react-navigation/drawer";
import { Component } from "react";
import { StyleSheet, View } from "react-native";
import { printLabel } from "@/devices/labels/printLabel";
import type { LabelTemplate } from "@/records/printers";
import type { DrawerRoutes } from "@/records/routes";
import { hasId } from "@/store/changeList";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TextLink } from "@/ui/buttons/TextLink";
import { COLORS } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { CardTitle } from "@/ui/layout/CardTitle";
import { Sides } from "@/ui/layout/Sides";
import { Loading } from "@/ui/lists/Loading";
import { PageContent } from "@/ui/lists/PageContent";
import { SideRow } from "@/ui/lists/SideRow";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Dashboard } from "../common/parts";
import { StockList } from "../common/StockList";
import { StockScreen } from "../common/StockScreen";
import { BY_NAME_OR_CATEGORY } from "../common/useSearched";
import { ProductsBar } from "../products/ProductsBar";
import { Label } from "./Label";

const pick = ({ label, shop }: RootState) => ({
  labels: label.data,
  devices: label.devices,
  location: shop.location,
  employee: shop.employee,
});

type Props = ReturnType<typeof pick> & WithActions & Pick<DrawerScreenProps<DrawerRoutes, "Labels">, "navigation">;

/** The location's prep labels, to look at and to print. They are designed at the back office. */
class LabelsScreen extends Component<Props> {
  /**
   * The labels themselves arrive through the props. Only `true` is kept as the value, which tells
   * an empty answer from none at all.
   */
  private readonly loading = new Loading(this, () => this.props.actions.loadLabels().then(() => true));
  private stopListening = () => {};

  override componentDidMount() {
    this.stopListening = this.props.navigation.addListener("focus", this.loadMissing);
  }

  override componentWillUnmount() {
    this.stopListening();
  }

  /** The start loads them once, and goes on without them. */
  private readonly loadMissing = () => {
    // With labels in the store nothing is loaded; with none, this runs again at each focus.
    if (this.props.labels.length === 0) this.loading.load();
  };

  private print(label: LabelTemplate) {
    const { devices } = this.props;
    // A label whose printer isn't among the devices goes to the first one: with printers 1 and 2,
    // a label for 7 prints at 1. Only an empty list leads to the alert.
    const labeler = devices.find(hasId(label.LABELER_ID)) ?? devices[0];
    if (labeler) printLabel(labeler, this.renderLabel(label), `the label "${label.NAME}"`);
    else showAlert("No Label Printer", "This location has no label printer. Add one in the settings.");
  }

  override render() {
    const { labels } = this.props;
    const { value: isLoaded, hasFailed, load } = this.loading;
    // An empty list alone doesn't say that there are no labels. Until an answer comes it counts as
    // missing, which shows as loading or, after a failure, as a retry.
    const isMissing = labels.length === 0 && !isLoaded;
    return (
      <StockScreen>
        <ProductsBar sliceName="label" />
        <Sides>
          <StockList<LabelTemplate>
            sliceName="label"
            items={labels}
            searchBy={BY_NAME_OR_CATEGORY}
            toSections={toSections}
            renderItem={(item, color) => <IngredientItem item={item} color={color} />}
            isValidating={isMissing && !hasFailed}
            onRetry={isMissing && hasFailed ? load : undefined}
          />
          <PageContent<LabelTemplate>
            sliceName="label"
            scrollEnabled
            renderElement={this.renderPreview}
            renderEmpty={() => <LabelDashboardCard />}
          />
        </Sides>
      </StockScreen>
    );
  }

  private readonly renderPreview = (label: LabelTemplate) => (
    <>
      <CardTitle title="Preview Label">
        <TextLink inRow onPress={() => this.print(label)}>
          Print Label
        </TextLink>
      </CardTitle>
      <View style={styles.preview}>{this.renderLabel(label)}</View>
    </>
  );

  private renderLabel(label: LabelTemplate) {
    const { location, employee } = this.props;
    // The time is fixed when the element is made, so a print carries the moment of its press,
    // while the preview gets a new one with each render of the screen.
    return <Label label={label} shop={{ location, employee, time: Date.now() }} />;
  }
}

export default setupReduxConnection(pick)(LabelsScreen);

const toSections = (data: LabelTemplate[]) => [{ title: "Labels", data }];

const IngredientItem = ({ item, color }: { item: LabelTemplate; color: string }) => (
  <SideRow color={color} title={item.NAME} />
);

const LabelDashboardCard = () => <Dashboard title="Label Management" text="Create and manage labels to be printed." />;

const styles = StyleSheet.create({
  preview: {
    alignItems: "center",
    marginTop: SPACE.XL,
    padding: SPACE.XXL,
    borderWidth: 1,
    borderRadius: RADIUS,
    borderColor: COLORS.BORDER,
  },
});
