/*
 * Lays out the product dialog as one scrolling page and decides what counts as out of stock for
 * it. `ProductDialog` owns the draft and the sale; it calls `renderBody` at each change,
 * `findShortage` before a line is saved, and `showGroup` or `showWeight` when something is
 * missing. Edits made in the sections go back through its setters, which replace the draft and
 * draw the page again.
 */
import { createRef, type ReactNode, useDeferredValue } from "react";
import { type ScrollView, StyleSheet, View } from "react-native";
import { areItemIngredientsAvailable } from "@/pricing/stock";
import type { Customization } from "@/records/menu";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import { COLORS, WHITE } from "@/ui/colors";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { MarlText } from "@/ui/text/MarlText";
import { TaxFreeIcon } from "../products/ProductCard";
import { isTaxFree } from "../products/productMarks";
import { SectionTitle } from "../products/SectionTitle";
import { isUnmet } from "./groupChecks";
import { LineDiscounts } from "./LineDiscounts";
import type { LineDraft } from "./lineDraft";
import { Modifier } from "./Modifier";
import { OUT_OF_STOCK, ProductDialog, pickSettings } from "./ProductDialog";

/** The product dialog with all modifier groups below each other. */
class ProductModal extends ProductDialog {
  private readonly scrollView = createRef<ScrollView>();
  /**
   * Wraps everything that scrolls, so a position measured against it is also the scroll offset.
   * `collapsable={false}` keeps the native view in place, without which Android may drop it and
   * leave nothing to measure against.
   */
  private readonly list = createRef<View>();

  /**
   * Keyed by group `ID`. React sets an entry to null when its panel goes away, hence the optional
   * calls in `showGroup`.
   */
  private readonly modifierRefs: Record<number, Modifier | null> = {};

  /** Of a changed line only what is added to it counts. */
  protected findShortage({ product, payload, customizations, quantity }: LineDraft) {
    // Raising a line from 2 to 5 asks for 3 more; a new line asks for its whole quantity. Lowering
    // one gives a negative number, which an inventory of 0 still covers.
    const added = quantity - (payload?.QUANTITY ?? 0);
    const shortage = areItemIngredientsAvailable(product, customizations, added);
    // An `INVENTORY` of null or undefined means no limit here, whereas 0 is a real count. The
    // ingredients are compared with the need of a single product, and only for a new line.
    const isShort =
      (product.INVENTORY != null && product.INVENTORY < added) ||
      (!payload && product.INGREDIENTS?.some(({ STOCK, PRODUCT_QUANTITY }) => STOCK < PRODUCT_QUANTITY));
    if (!shortage && !isShort) return null;
    // Only a new line gets the more precise text about its ingredients; a changed line, or one
    // short for another reason, gets the general title.
    return (!payload && shortage) || OUT_OF_STOCK;
  }

  protected showGroup({ ID }: Customization) {
    const panel = this.modifierRefs[ID];
    panel?.expand();
    // Expanded first, then measured: the callback receives the top edge of the panel within the
    // list, and the page scrolls there.
    panel?.frame.current?.measureLayout(this.list.current!, (_x, y) => this.scrollView.current?.scrollTo({ y }));
  }

  protected showWeight() {
    // The weight section comes before the groups, near the top of the page, so no measuring is
    // needed.
    this.scrollView.current?.scrollTo({ y: 0 });
  }

  protected renderBody(draft: LineDraft) {
    const { product, customizations, productDiscounts } = draft;
    return (
      <>
        {this.renderHeader(draft)}
        <KeyboardScrollView ref={this.scrollView} contentContainerStyle={styles.scroll}>
          <View ref={this.list} collapsable={false}>
            {this.renderNotices(draft)}
            {this.renderPrice(draft)}
            {this.renderWeight(draft)}
            <Gradually first={3}>
              {product.CUSTOMIZATIONS.map((group) => (
                <Modifier
                  key={group.ID}
                  ref={(panel) => {
                    this.modifierRefs[group.ID] = panel;
                  }}
                  modifier={group}
                  product={product}
                  customizations={customizations}
                  update={this.setSelections}
                  isMissing={this.isMissing && isUnmet(group, customizations)}
                />
              ))}
            </Gradually>
            {this.renderNotes(draft)}
            <LineDiscounts
              presets={product.PRODUCT_DISCOUNTS}
              discounts={productDiscounts}
              update={this.setDiscounts}
            />
            {product.DESCRIPTION ? (
              <View style={styles.description}>
                <SectionTitle>Description</SectionTitle>
                <MarlText dm style={styles.text}>
                  {product.DESCRIPTION}
                </MarlText>
              </View>
            ) : null}
          </View>
        </KeyboardScrollView>
      </>
    );
  }

  private renderNotices({ product }: LineDraft) {
    // Only a value of exactly 0 counts as disabled, so a product without the field shows no
    // warning. The kiosk notice also needs a shop that has kiosks.
    return (
      <>
        {product.ENABLED === 0 && (
          <Notice color={COLORS.NOT_ONLINE}>This product is disabled for mobile ordering</Notice>
        )}
        {this.props.hasKiosks && product.KIOSK_ENABLED === 0 && (
          <Notice color={COLORS.NOT_AT_KIOSK}>This product is disabled for ordering on kiosks</Notice>
        )}
        {isTaxFree(product) && <Notice>Taxes will not be collected on sales of this product</Notice>}
      </>
    );
  }
}

/** Draws what comes after the first few a moment later: the dialog is there before all of its groups are. */
function Gradually({ first, children }: { first: number; children: ReactNode[] }) {
  // The first drawing uses `first`, and React then draws again with the real length: of eight
  // groups three appear, then all eight. With two groups the slice simply ends early. Each opening
  // gives the content a new key, so this starts over every time.
  const count = useDeferredValue(children.length, first);
  return children.slice(0, count);
}

/** A coloured one warns; the plain one is about taxes. */
const Notice = ({ color, children }: { color?: string; children: string }) => (
  <View style={[styles.notice, color ? { backgroundColor: color } : undefined]}>
    <View style={styles.glyph}>
      {color ? <Icon name="exclamation-triangle" size={16} color={WHITE} /> : <TaxFreeIcon />}
    </View>
    <MarlText dm style={[styles.text, color ? styles.warning : undefined]}>
      {children}
    </MarlText>
  </View>
);

const styles = StyleSheet.create({
  scroll: { paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL },
  notice: {
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.M,
    marginBottom: SPACE.S,
    paddingVertical: SPACE.S,
    paddingHorizontal: SPACE.L,
    borderRadius: RADIUS,
    backgroundColor: COLORS.TAX_FREE,
  },
  glyph: { width: 20, alignItems: "center", justifyContent: "center" },
  warning: { color: WHITE },
  text: { fontSize: 16, color: COLORS.TEXT_LIGHT_BLACK },
  description: { borderTopWidth: 1, borderColor: COLORS.BORDER, marginTop: SPACE.L },
});

/**
 * The connection supplies `hasKiosks` and the store actions as props. Callers start the dialog by
 * calling `open` on its ref, so the ref has to lead through to the class.
 */
export default setupReduxConnection(pickSettings)(ProductModal);
