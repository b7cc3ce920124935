import { createRef } from "react";
import { type ScrollView, StyleSheet, View } from "react-native";
import type { Customization } from "@/records/menu";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { toChoices } from "@/ui/fields/choices";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { Tab } from "@/ui/layout/Tab";
import { SPACE, TOUCH } from "@/ui/sizes";
import { MarlText } from "@/ui/text/MarlText";
import { EnhancedModifier } from "./EnhancedModifier";
import { isGroupShown, isUnmet } from "./groupChecks";
import { LineDiscounts } from "./LineDiscounts";
import type { LineDraft } from "./lineDraft";
import { OUT_OF_STOCK, ProductDialog, pickSettings } from "./ProductDialog";

/** The product dialog with a tab for each modifier group. */
class EnhancedProductModal extends ProductDialog {
  private readonly tabs = createRef<Tab>();
  private readonly scrollView = createRef<ScrollView>();
  private isDescriptionExpanded = false;

  protected findShortage = ({ product, quantity }: LineDraft) =>
    product.INVENTORY != null && product.INVENTORY < quantity ? OUT_OF_STOCK : null;

  protected showGroup = ({ ID }: Customization) => {
    this.tabs.current?.setTab(ID);
    this.showTop();
  };
  protected showWeight = () => this.showTop();

  private readonly showTop = () => this.scrollView.current?.scrollTo({ y: 0 });

  private readonly moveNext = () => {
    this.tabs.current?.moveNext();
    this.showTop();
  };

  private readonly toggleDescription = () => {
    this.isDescriptionExpanded = !this.isDescriptionExpanded;
    this.redraw();
  };

  protected renderBody(draft: LineDraft) {
    const { product, productDiscounts } = draft;
    return (
      <>
        {this.renderHeader(draft)}
        <KeyboardScrollView ref={this.scrollView} style={styles.body} contentContainerStyle={styles.grow}>
          <View style={styles.block}>
            {this.renderPrice(draft)}
            {this.renderWeight(draft)}
            {product.DESCRIPTION ? (
              <Touchable onPress={this.toggleDescription} style={styles.description}>
                <MarlText dm numberOfLines={this.isDescriptionExpanded ? undefined : 1} style={styles.text}>
                  {product.DESCRIPTION}
                </MarlText>
              </Touchable>
            ) : null}
          </View>
          <View style={styles.grow}>{this.renderGroups(draft)}</View>
          <View style={[styles.block, styles.foot]}>
            {this.renderNotes(draft)}
            <LineDiscounts
              presets={product.PRODUCT_DISCOUNTS}
              discounts={productDiscounts}
              update={this.setDiscounts}
            />
          </View>
        </KeyboardScrollView>
      </>
    );
  }

  private renderGroups({ product, customizations }: LineDraft) {
    const groups = product.CUSTOMIZATIONS.filter((group) => isGroupShown(group, customizations));
    if (groups.length === 0) return null;
    return (
      <Tab ref={this.tabs} tabs={toChoices(groups)}>
        {(tab) => {
          const group = groups.find(({ ID }) => ID === tab);
          return (
            group && (
              <EnhancedModifier
                key={tab}
                modifier={group}
                product={product}
                customizations={customizations}
                update={this.setSelections}
                moveNext={this.moveNext}
                isMissing={this.isMissing && isUnmet(group, customizations)}
              />
            )
          );
        }}
      </Tab>
    );
  }
}

const styles = StyleSheet.create({
  block: { paddingHorizontal: SPACE.XL },
  foot: { paddingBottom: SPACE.M },
  description: { minHeight: TOUCH, justifyContent: "center" },
  text: { fontSize: 16, color: COLORS.TEXT_DARK_GRAY },
  body: { flex: 1 },
  grow: { flexGrow: 1 },
});

export default setupReduxConnection(pickSettings)(EnhancedProductModal);
