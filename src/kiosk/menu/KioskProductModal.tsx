/*
 * Lets the customer set up a product in a full-screen dialog and puts the result into the cart.
 * Opening makes a draft from the product or from an existing line, and the counter, the modifier
 * groups and the notes each replace parts of it. The button turns the draft into a line only when
 * no group is unmet; otherwise the dialog scrolls to the group that is. Whether the line is added
 * or updated depends on the draft's payload.
 */
import { createRef, PureComponent } from "react";
import { type ScrollView, StyleSheet, View } from "react-native";
import { getObjectImage } from "@/backoffice/images";
import { Picture } from "@/platform/Picture";
import type { Product } from "@/records/menu";
import type { LineItem, LineItemSelection } from "@/records/tickets";
import { Counter } from "@/register/productDialog/Counter";
import { findUnmetGroup, isUnmet } from "@/register/productDialog/groupChecks";
import { buildLine, draftLine, draftProduct, fetchPrice, type LineDraft } from "@/register/productDialog/lineDraft";
import { Modifier } from "@/register/productDialog/Modifier";
import type { WithActions } from "@/store/setupReduxConnection";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { COLORS, LINE_WHITE, PALE_ACCENT } from "@/ui/colors";
import { FullModal } from "@/ui/dialogs/FullModal";
import { Unsaved } from "@/ui/dialogs/Unsaved";
import { ModalText } from "@/ui/fields/ModalText";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { RADIUS, SPACE } from "@/ui/sizes";
import { toDollars } from "@/values/money";
import { column, LargeButton, Subtitle, Title } from "../parts";

interface State {
  /**
   * Null until the first opening, when the dialog has nothing to draw.
   */
  draft: LineDraft | null;
  /** As it was opened. */
  untouched: LineDraft | null;
  /** The button was pressed too early: the groups show what has still to be chosen. */
  isMissing: boolean;
  /**
   * Serves as the key of the content: a higher number makes React build it anew, so that open
   * groups or scroll position from the last product do not linger.
   */
  openings: number;
}

/** Sets a product up and puts it into the kiosk's cart, or changes a line of that. */
export class KioskProductModal extends PureComponent<WithActions, State> {
  override state: State = { draft: null, untouched: null, isMissing: false, openings: 0 };
  private readonly modal = createRef<FullModal>();
  private readonly scrollView = createRef<ScrollView>();
  /**
   * Holds all the groups and is what their positions are measured against. It is marked as not
   * collapsable, since Android may otherwise leave out a view that just does layout, and there
   * would be nothing to measure.
   */
  private readonly list = createRef<View>();
  /**
   * The mounted panels by group ID, so that the one still to be filled in can be opened and
   * scrolled to.
   */
  private readonly groups: Record<number, Modifier | null> = {};

  open = (product: Product, line?: LineItem) => {
    const draft = line ? draftLine(product, line) : draftProduct(product);
    // Both names get the same object, so the draft counts as unchanged until the first edit
    // replaces it.
    this.setState(({ openings }) => ({ draft, untouched: draft, isMissing: false, openings: openings + 1 }));
    this.modal.current?.open();
  };

  readonly addToCart = () => this.finish(this.props.actions.addKioskItem);
  readonly updateCart = () => this.finish(this.props.actions.updateKioskItem);

  private finish(put: (line: LineItem) => void) {
    const { draft } = this.state;
    if (!draft || !this.modal.current?.isOpen()) return; // the second of two quick taps
    // An unmet group stops here: nothing reaches the cart and the dialog stays open with the draft
    // as it was.
    const unmet = findUnmetGroup(draft.product, draft.customizations);
    if (unmet) return this.showGroup(this.groups[unmet.ID]);
    put(buildLine(draft));
    // Closing right after the line is put makes the check above turn away another tap.
    this.close();
  }

  private readonly close = () => this.modal.current?.close();

  private showGroup(group?: Modifier | null) {
    // From now on each group that is unmet is marked, not just the one scrolled to. A mark goes
    // once its group is satisfied, and the next opening clears the flag.
    this.setState({ isMissing: true });
    group?.expand();
    // The position is taken relative to the list inside the scroll view, so y can serve as the
    // scroll offset as it is.
    group?.frame.current?.measureLayout(this.list.current!, (_x, y) => this.scrollView.current?.scrollTo({ y }));
  }

  /**
   * Works on the latest draft and not on the rendered one, so that two changes in one batch both
   * last. Each makes a new object, which is what tells the dialog that there is something unsaved,
   * even if a value is later set back.
   */
  private readonly change = (part: Partial<LineDraft>) =>
    this.setState(({ draft }) => ({ draft: draft && { ...draft, ...part } }));

  private readonly setSelections = (customizations: LineItemSelection[]) => this.change({ customizations });

  override render() {
    const { draft, untouched, openings } = this.state;
    return (
      <FullModal ref={this.modal} hideHeader title={draft?.product.NAME ?? ""}>
        {() =>
          draft && (
            <View key={openings} style={styles.dialog}>
              <Unsaved when={draft !== untouched} />
              {this.renderHeader(draft)}
              {this.renderChoices(draft)}
              <View style={styles.bottom}>
                <LargeButton onPress={draft.payload ? this.updateCart : this.addToCart}>
                  {`${draft.payload ? "Update Item" : "Add to Cart"} $${toDollars(fetchPrice(draft))}`}
                </LargeButton>
              </View>
            </View>
          )
        }
      </FullModal>
    );
  }

  /**
   * The counter cannot take the quantity below 1: a 0 from it becomes 1. Taking an item out is
   * left to the cart.
   */
  private renderHeader({ product, quantity }: LineDraft) {
    return (
      <View style={styles.header}>
        <SquareButton
          icon="times"
          light
          buttonSize={56}
          iconColor={COLORS.ACCENT}
          style={styles.close}
          containerStyle={styles.corner}
          onPress={this.close}
        />
        <View style={styles.picture}>
          <Picture uri={getObjectImage(product, "LOGO", "appicon.png")} width={PICTURE} height={PICTURE} />
        </View>
        <View style={styles.texts}>
          <Title numberOfLines={2} style={styles.left}>
            {product.NAME}
          </Title>
          <Subtitle numberOfLines={3} style={[styles.left, styles.description]}>
            {product.DESCRIPTION}
          </Subtitle>
        </View>
        <Counter
          value={quantity}
          buttonSize={56}
          textStyle={styles.count}
          onChange={(count) => this.change({ quantity: Math.max(1, Number(count)) })}
        />
      </View>
    );
  }

  /**
   * The marks follow the draft: a group is shown as missing when the button was pressed too early
   * and the group is still unmet with the present selections.
   */
  private renderChoices({ product, customizations, notes }: LineDraft) {
    const groups = product.CUSTOMIZATIONS;
    return (
      <KeyboardScrollView ref={this.scrollView}>
        <View ref={this.list} collapsable={false} style={styles.choices}>
          {groups.length === 0 && <Subtitle style={styles.none}>no modifiers available on this item</Subtitle>}
          {groups.map((group) => (
            <Modifier
              key={group.ID}
              ref={(panel) => {
                // React passes null when a panel is unmounted, which is why showGroup accepts an
                // empty entry.
                this.groups[group.ID] = panel;
              }}
              modifier={group}
              product={product}
              customizations={customizations}
              update={this.setSelections}
              isMissing={this.state.isMissing && isUnmet(group, customizations)}
            />
          ))}
          <ModalText
            label="Custom Notes"
            placeholder="Click to enter custom notes for this product"
            autoComplete="off"
            value={notes}
            onChangeText={(text) => this.change({ notes: text })}
          />
        </View>
      </KeyboardScrollView>
    );
  }
}

const PICTURE = 150;

const styles = StyleSheet.create({
  dialog: { flex: 1 },
  header: {
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    gap: SPACE.XL,
    paddingVertical: SPACE.L,
    paddingHorizontal: SPACE.XL,
    borderBottomWidth: 1,
    borderColor: LINE_WHITE,
  },
  corner: { alignSelf: "flex-start" },
  close: { backgroundColor: PALE_ACCENT },
  picture: { borderRadius: RADIUS, overflow: "hidden", backgroundColor: PALE_ACCENT },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: 240, gap: SPACE.XS },
  left: { textAlign: "left" },
  description: { fontSize: 18 },
  count: { minWidth: 56, fontSize: 28, fontWeight: "700" },
  choices: { ...column(1096), paddingBottom: SPACE.XL },
  none: { marginTop: 64, marginBottom: SPACE.XXL },
  bottom: { paddingVertical: SPACE.L, paddingHorizontal: SPACE.XL, borderTopWidth: 1, borderColor: LINE_WHITE },
});
