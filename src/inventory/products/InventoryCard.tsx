/*
 * Shows one product's stock with its fast-add buttons, automatic rules and lifetime, and lets
 * somebody change each of them. The saved values come from the props; the card itself holds only a
 * count being typed and whether the buttons are in edit mode. A typed count covers the product's
 * own until it is saved, and goes to the store together with the time of its last keystroke. The
 * dialogs are always mounted and are opened through refs.
 */
import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { officeTime } from "@/backoffice/officeTime";
import type { Time } from "@/records/common";
import type { Product } from "@/records/menu";
import { type InventoryButton, type InventoryRule, STOCK_RULE_TYPES } from "@/records/stock";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { NOT_REACHED, Submission } from "@/ui/dialogs/Submission";
import { EditableCounter } from "@/ui/fields/EditableCounter";
import { FormError } from "@/ui/fields/FormError";
import { CardTitle } from "@/ui/layout/CardTitle";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { ignore } from "@/values/ignore";
import { MAY_BE_BOOKED, refused } from "../common/messages";
import { explain, NO_COUNT, readCount } from "../common/numbers";
import { Box, Note, Pair, WorkButton } from "../common/parts";
import { ButtonModal } from "./ButtonModal";
import { LifetimeBox } from "./LifetimeBox";
import LogModal from "./LogModal";
import { RuleModal } from "./RuleModal";
import { DAY_NAMES, groupRules, timeOfOffset } from "./rules";

/**
 * The buttons and rules of all products; the card filters out its own when it renders.
 */
const pick = ({ inventory }: RootState) => ({ buttons: inventory.buttons, rules: inventory.rules });

type Props = ReturnType<typeof pick> & WithActions & { product: Product };

interface State {
  /** Null: the field shows the product's count. */
  typed: { text: string; time: Time } | null;
  /** The fast-add buttons are changed, not used. */
  edit: boolean;
}

/** One counted product. Each product gets a card of its own. */
class InventoryCard extends Component<Props, State> {
  private readonly log = createRef<ComponentRef<typeof LogModal>>();
  private readonly buttonModal = createRef<ButtonModal>();
  private readonly ruleModal = createRef<RuleModal>();

  override state: State = { typed: null, edit: false };

  /**
   * An emptied field stays empty, since only a null `typed` falls back to the product: with a
   * stock of 12 and nothing typed it shows "12", after clearing it "".
   */
  private get shownCount() {
    return this.state.typed?.text ?? String(this.props.product.INVENTORY);
  }

  /** What is sold while somebody types leaves their count alone: it is taken off when they save. */
  private readonly type = (text: string) => this.setState({ typed: { text, time: officeTime() } });

  private readonly updateInventory = async () => {
    const { product, actions } = this.props;
    const { typed } = this.state;
    const count = readCount(this.shownCount);
    // Storing the shown text as typed makes `renderCount` explain what is wrong with it. That
    // matters when the product's own count is the unreadable one, as an untouched field shows no
    // error.
    if (count === null) return this.type(this.shownCount);
    if (!typed) return; // nothing was counted: what it shows may have been sold meanwhile
    await new Submission().run({
      // The time is that of the last keystroke, not of the press on the button.
      send: () => actions.saveCount(product.ID, count, typed.time),
      // Every keystroke makes a new object, so this holds only if nobody typed during the save.
      // Whoever saves 12 and types 13 before the answer keeps the 13 in the field.
      done: () => this.state.typed === typed && this.setState({ typed: null }),
      failed: ["Count Not Saved", NOT_REACHED],
    });
  };

  /**
   * Adds at once, without asking. A typed count that isn't saved yet stays in the field and hides
   * the new stock until it is gone.
   */
  private readonly refreshButtonStock = (button: InventoryButton) =>
    new Submission().run({
      send: () => this.props.actions.fastAdd(this.props.product.ID, button),
      failed: () => {
        // A failure of this refresh is dropped, since the refusal is what has to be read.
        this.props.actions.catchUp().catch(ignore); // another register may have deleted the button: no event tells
        return refused("Stock Not Added");
      },
      unanswered: MAY_BE_BOOKED,
    });

  /**
   * Buttons and rules belong to a product by its `INVENTORY_ID`, not its `ID`. Rules carry the
   * same field, so this filters both.
   */
  private readonly isOwn = ({ INVENTORY_ID }: InventoryButton) => INVENTORY_ID === this.props.product.INVENTORY_ID;

  /**
   * A product that isn't counted, with null or undefined as its stock, gets a note in place of the
   * boxes; a stock of 0 gets them all. The log can be opened either way.
   */
  override render() {
    const { product, actions } = this.props;
    return (
      <>
        <CardTitle title={product.NAME}>
          <TaveButton alt onPress={() => this.log.current?.open()}>
            View Log
          </TaveButton>
        </CardTitle>
        {product.INVENTORY == null ? (
          <Box title="Not counted">
            <Note>Its stock is not tracked. Switch that on in Product Settings, at the top right.</Note>
          </Box>
        ) : (
          <>
            {this.renderCount()}
            {this.renderButtons()}
            {this.renderRules()}
            <LifetimeBox product={product} actions={actions} />
          </>
        )}
        <LogModal ref={this.log} product={product} />
        <ButtonModal ref={this.buttonModal} product={product} actions={actions} />
        <RuleModal ref={this.ruleModal} product={product} actions={actions} />
      </>
    );
  }

  private renderCount() {
    const { typed } = this.state;
    // The error follows the text with each keystroke, not only after a press on "Save Changes".
    const counter = (
      <View style={styles.counter}>
        <EditableCounter label="Current stock" value={this.shownCount} onChange={this.type} />
        <FormError
          error={
            typed !== null && readCount(typed.text) === null ? explain(typed.text, `${NO_COUNT}, 0 or more`) : null
          }
        />
      </View>
    );
    return (
      <Box title="Current stock" end={counter}>
        <Note>
          Product will become unavailable on the website and mobile app when out of stock. POS will show as out of stock
          and present a warning before charging.
        </Note>
        <WorkButton onPress={this.updateInventory}>Save Changes</WorkButton>
      </Box>
    );
  }

  private renderButtons() {
    const { edit } = this.state;
    const buttons = this.props.buttons.filter(this.isOwn);
    // In edit mode the only tool is the one that ends it; adding a button waits until then.
    const tools = edit ? (
      <Tool name="check" label="Done editing" onTouch={() => this.setState({ edit: false })} />
    ) : (
      <>
        <Tool name="plus-circle" label="New button" onTouch={() => this.buttonModal.current?.open()} />
        <Tool name="pencil" label="Edit buttons" onTouch={() => this.setState({ edit: true })} />
      </>
    );
    // The same button either opens its dialog or adds its quantity, depending on the mode. The
    // other look in edit mode tells the two apart.
    const renderButton = (button: InventoryButton) => (
      <WorkButton
        alt={edit}
        onPress={() => (edit ? this.buttonModal.current?.open(button) : this.refreshButtonStock(button))}
      >
        {`${edit ? "Edit" : ""} Add ${button.QUANTITY}`}
      </WorkButton>
    );
    return (
      <Box title="Fast add buttons" end={tools}>
        {buttons.length === 0 && <Note>no buttons</Note>}
        {buttons.map((left, at) => {
          // Every second button is drawn by the one before it. Of three, the first takes the
          // second beside it, the second yields nothing, and the third has no partner: its empty
          // half stays, so it isn't stretched over the row.
          const right = buttons[at + 1];
          return at % 2 ? null : (
            <Pair key={left.ID}>
              <View style={styles.fill}>{renderButton(left)}</View>
              <View style={styles.fill}>{right && renderButton(right)}</View>
            </Pair>
          );
        })}
      </Box>
    );
  }

  private renderRules() {
    // The store has a row for each day of a rule, and a group of them is shown as one.
    const rules = groupRules(this.props.rules.filter(this.isOwn));
    // Without rows the dialog opens for a new rule. The pencil passes the whole group, not just
    // the row that is read for display.
    const open = (rows?: InventoryRule[]) => this.ruleModal.current?.open(rows);
    return (
      <Box title="Automatic Rules" end={<Tool name="plus-circle" label="New rule" onTouch={() => open()} />}>
        {rules.length === 0 && <Note>no rules</Note>}
        {rules.map((rows) => {
          // Only the day is read from each row. Quantity, time and type come from the first, so
          // the rows of a group have to agree on them, and no group may be empty.
          const { ID, QUANTITY, OFFSET, TYPE } = rows[0]!;
          return (
            <View key={ID} style={styles.rule}>
              <View style={styles.fill}>
                <Fact label="Quantity:" value={QUANTITY} />
                <Fact label="Days:" value={rows.map(({ DAY }) => DAY_NAMES[DAY]).join(", ")} />
                <Fact label="Time:" value={dayjs(timeOfOffset(OFFSET)).format("h:mm A")} />
                <Fact label="Reset Quantity:" value={TYPE === STOCK_RULE_TYPES.RESET ? "on" : "off"} />
              </View>
              <Tool name="pencil" label="Edit rule" onTouch={() => open(rows)} />
            </View>
          );
        })}
      </Box>
    );
  }
}

export default setupReduxConnection(pick)(InventoryCard);

/**
 * The icons have no text beside them, so the label is what names them.
 */
const Tool = (props: { name: string; label: string; onTouch: () => void }) => (
  <Icon {...props} solid size={24} color={COLORS.ACCENT} />
);

const Fact = ({ label, value }: { label: string; value: string | number }) => (
  <TaveText style={styles.value}>
    <TaveText style={styles.label}>{label}</TaveText>
    {` ${value}`}
  </TaveText>
);

const styles = StyleSheet.create({
  fill: { flex: 1 },
  counter: { alignItems: "flex-end" },
  rule: {
    flexDirection: "row",
    alignItems: "center",
    paddingTop: SPACE.L,
    borderTopWidth: 1,
    borderColor: COLORS.BORDER,
  },
  label: { fontSize: 18 },
  value: { fontSize: 18, lineHeight: 26, fontWeight: "400" },
});
