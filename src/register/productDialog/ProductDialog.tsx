import { Component, createRef, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { logBreadcrumb } from "@/backoffice/log";
import type { Customization, Product } from "@/records/menu";
import { locationSetting } from "@/records/settings";
import type { LineItem, LineItemDiscount, LineItemSelection } from "@/records/tickets";
import { getStore } from "@/running";
import { confirmAlert } from "@/store/confirmAlert";
import type { RootState } from "@/store/reducer";
import type { WithActions } from "@/store/setupReduxConnection";
import { COLORS } from "@/ui/colors";
import { TaveModal } from "@/ui/dialogs/TaveModal";
import { tellNotSent } from "@/ui/dialogs/tellNotSent";
import { Unsaved } from "@/ui/dialogs/Unsaved";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { ModalText } from "@/ui/fields/ModalText";
import { MarlText } from "@/ui/text/MarlText";
import { changeLine } from "../cart/changeLine";
import { findUnmetGroup } from "./groupChecks";
import { autoSelect, buildLine, draftLine, draftProduct, isWeight, type LineDraft, type Missing } from "./lineDraft";
import { ProductHeader } from "./ProductHeader";
import { WeightSection } from "./WeightSection";

export const pickSettings = ({ shop }: RootState) => ({
  hasKiosks: locationSetting(shop.settings, "KIOSK_ENABLED") === "1",
});

interface Props extends ReturnType<typeof pickSettings>, WithActions {
  /** Over the whole width. */
  full?: boolean;
}

/**
 * Turns a product into a line of the cart, or changes a line. The kinds of this dialog differ in how they lay out the
 * modifier groups, and in what counts as out of stock.
 */
export abstract class ProductDialog extends Component<Props> {
  /** Not in the state, which a product sold at one tap would have to wait for. */
  protected draft: LineDraft | null = null;
  /** As it was shown first. */
  private untouched: LineDraft | null = null;
  /** Something was missing when the line should have been added: the dialog shows what. */
  protected isMissing = false;

  private readonly modal = createRef<TaveModal>();
  private readonly content = createRef<Content>();
  private readonly price = createRef<ModalText>();
  private isShown = false;
  private isAdding = false;
  private openings = 0;

  /**
   * Sells a product: at once when one tap is to sell it, unless `forceModal` is set; or puts a line of the cart into the
   * dialog. The answer is in the cart.
   */
  open = (
    product: Product | Missing,
    line: LineItem | null = null,
    forceModal = false,
    presetSelections: LineItemSelection[] | null = null,
  ) => {
    this.isShown = false;
    this.isAdding = false;
    this.isMissing = false;
    if (line) {
      this.draft = draftLine(product, line);
      return this.show();
    }
    this.draft = draftProduct(product as Product);
    if (this.draft.product.ONE_CLICK && !forceModal) return void this.addToCart();
    for (const preset of presetSelections ?? []) this.draft = autoSelect(this.draft, preset);
    this.show();
  };

  protected abstract renderBody(draft: LineDraft): ReactNode;
  /** What to ask about before the line goes into the cart; null when there is enough of everything. */
  protected abstract findShortage(draft: LineDraft): string | null;
  protected abstract showGroup(group: Customization): void;
  protected abstract showWeight(): void;

  readonly addToCart = async () => {
    const { draft } = this;
    if (!draft || this.isAdding) return;
    this.isAdding = true; // until the dialog is opened again
    const shortage = this.findShortage(draft);
    if ((shortage && !(await isSure(shortage))) || !this.isComplete(draft)) {
      this.isAdding = false;
      return;
    }
    this.finish(this.props.actions.addCartLine(buildLine(draft)));
  };

  readonly updateCart = async () => {
    const { draft } = this;
    if (!draft) return;
    const { cart } = getStore()!.getState();
    logBreadcrumb("TICKET_UPDATE_CART", { state: draft, items: cart.items, ticket: cart.ticket });
    if (draft.quantity === 0) return this.removeCart();
    if (!this.isComplete(draft)) return;
    const shortage = this.findShortage(draft);
    if (shortage && !(await isSure(shortage))) return;
    this.finish(changeLine(buildLine(draft)));
  };

  readonly removeCart = () => {
    const payload = this.draft?.payload;
    if (!payload) return;
    const { actions } = this.props;
    const { ticket } = getStore()!.getState().cart;
    logBreadcrumb("TICKET_REMOVE_FROM_CART", { cart: actions.fetchCartItems(), ticket, payload });
    this.finish(actions.removeCartLine(payload));
  };

  protected change(part: Partial<LineDraft>) {
    if (!this.draft) return;
    this.draft = { ...this.draft, ...part };
    this.redraw();
  }

  protected redraw = () => this.content.current?.forceUpdate();

  protected readonly setNotes = (notes: string) => this.change({ notes });
  protected readonly setPrice = (price: string) => this.change({ price });

  protected readonly setQuantity = (typed: number | string) => this.change({ quantity: Math.max(0, Number(typed)) });
  protected readonly setSelections = (customizations: LineItemSelection[]) => this.change({ customizations });
  protected readonly setDiscounts = (productDiscounts: LineItemDiscount[]) => this.change({ productDiscounts });

  /** Who unlocks the register next would give them in the name of whoever has allowed them. */
  private readonly takeBackDiscounts = () => {
    const held = this.draft?.payload?.DISCOUNTS ?? [];
    const productDiscounts = this.draft?.productDiscounts.filter((each) => !each.EMPLOYEE_ID || held.includes(each));
    if (productDiscounts) this.change({ productDiscounts });
  };

  /** Otherwise shows what has still to be chosen. */
  private isComplete({ product, customizations, quantity }: LineDraft): boolean {
    if (this.price.current?.isRefusing) {
      this.price.current.focus();
      return false;
    }
    const group = findUnmetGroup(product, customizations);
    const lacksWeight = Boolean(product.WEIGHT_UNIT_COST) && !customizations.some(isWeight);
    if (!group && !lacksWeight && quantity > 0) return true;
    if (!this.isShown) {
      this.show();
      return false;
    }
    this.isMissing = true;
    this.redraw();
    if (group) this.showGroup(group);
    else if (lacksWeight) this.showWeight();
    return false;
  }

  private show() {
    this.isShown = true;
    this.untouched = this.draft;
    this.openings++;
    this.forceUpdate();
    this.modal.current?.open();
  }

  private finish(saved: Promise<void>) {
    saved.catch(tellNotSent);
    this.modal.current?.close();
  }

  protected renderHeader(draft: LineDraft) {
    return (
      <ProductHeader
        draft={draft}
        isMissing={this.isMissing}
        setQuantity={this.setQuantity}
        onAdd={this.addToCart}
        onUpdate={this.updateCart}
        onRemove={this.removeCart}
      />
    );
  }

  protected renderPrice({ product, price }: LineDraft) {
    return product.VARIABLE ? (
      <ModalText
        ref={this.price}
        label="Variable Price"
        placeholder="$5.00"
        dollars
        value={price}
        onChangeText={this.setPrice}
      />
    ) : null;
  }

  protected renderWeight({ product, customizations }: LineDraft) {
    return (
      <WeightSection
        product={product}
        customizations={customizations}
        update={this.setSelections}
        isMissing={this.isMissing}
      />
    );
  }

  protected renderNotes({ notes }: LineDraft) {
    return (
      <ModalText
        hideHeader
        label="Custom Notes"
        leftAccessory={
          <MarlText dm style={styles.notes}>
            Custom Notes
          </MarlText>
        }
        placeholder="Click to enter custom notes for this product"
        value={notes}
        containerStyle={styles.field}
        onChangeText={this.setNotes}
      />
    );
  }

  private readonly draw = () =>
    this.draft && (
      <>
        <Unsaved when={this.draft !== this.untouched} />
        {this.renderBody(this.draft)}
      </>
    );

  override render() {
    return (
      <TaveModal ref={this.modal} full={this.props.full} label={this.draft?.product.NAME}>
        {/* Opened again while it still slides out, it starts afresh all the same. */}
        {() => (
          <>
            <UntilLock end={this.takeBackDiscounts} />
            <Content key={this.openings} ref={this.content} draw={this.draw} />
          </>
        )}
      </TaveModal>
    );
  }
}

/** Draws itself anew at each letter and tap; the sheet around it stays as it is. */
class Content extends Component<{ draw: () => ReactNode }> {
  override render() {
    return <View style={styles.body}>{this.props.draw()}</View>;
  }
}

export const OUT_OF_STOCK = "Product Out of Stock";

const isSure = (title: string): Promise<boolean> =>
  confirmAlert(title, "Are you sure you want to add to cart?").catch(() => false);

const styles = StyleSheet.create({
  body: { flex: 1 },
  field: { marginTop: 24 },
  notes: { marginRight: 16, fontSize: 18, fontWeight: "700", color: COLORS.TEXT_LIGHT_BLACK },
});
