/*
 * Turns a template's tree of blocks into views by walking it from the root, with a context that
 * says what placeholders and conditions can name. The root's context is the whole ticket; a
 * repeating block draws itself once for each line, payment, modifier group or option, and its
 * children then see that element alone. Conditions and styles are worked out elsewhere, so that
 * the walk itself only chooses what to draw and in which context. The location comes from the
 * store, the rest from the props.
 */
import { Children, Component, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { getUrl } from "@/backoffice/images";
import type { TicketRecord } from "@/records/tickets";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { WHITE } from "@/ui/colors";
import { PrintedPicture } from "../pictures/PrintedPicture";
import { PrintedText } from "../pictures/PrintedText";
import { blockTextStyle, boxStyle, isRowBlock, wholeUnits } from "./blockStyle";
import { type Block, type Context, listOf } from "./blocks";
import { blockText } from "./blockText";
import { passesConditions } from "./conditions";
import { groupContexts, lineContexts, paymentContexts, ticketContext } from "./contexts";

/** In units of the layout; each becomes two dots. */
export const RECEIPT_WIDTH = 285;

/**
 * The store's location wins over the one that the ticket was written with.
 */
const pick = ({ shop }: RootState) => ({ location: shop.location });

interface Props extends ReturnType<typeof pick>, WithActions {
  receipt: Block;
  ticket: TicketRecord;
  isReprint?: boolean;
}

/** A template, laid out for one ticket. */
class Receipt extends Component<Props> {
  override render() {
    const { receipt, ticket, isReprint, location } = this.props;
    const own = listOf<Block>(receipt.CHILDREN);
    const all = [...(isReprint ? [REPRINTED] : []), ...own, ...(receipt.TYPE === "RECEIPT" ? [POWERED_BY] : [])];
    // A template without a single usable block stays blank paper: it gets neither the reprint's
    // heading nor the closing line.
    const root = { ...receipt, CHILDREN: own.length ? all : [] };
    return <View style={styles.paper}>{this.renderBlock(root, ticketContext(ticket, location))}</View>;
  }

  /**
   * `isInRow` tells of the parent, not of this block: boxStyle gives a container "flex" inside a
   * row and "flexGrow" elsewhere.
   */
  renderBlock(block: Block, context: Context, isInRow = false): ReactNode {
    // Each copy goes through renderBlock again as a "CONTAINER". With its own type it would meet
    // the same case and repeat without end. It is also what gets the block's conditions checked
    // against each element.
    const repeat = (contexts: Context[], inRow = false) =>
      inOrder(contexts.map((element) => this.renderBlock({ ...block, TYPE: "CONTAINER" }, element, inRow)));
    switch (block.TYPE) {
      // Returns before the conditions are looked at, so a new line is drawn whatever they say. The
      // space gives it the height of a line of text.
      case "NEW_LINE":
        return <PrintedText style={blockTextStyle({})}> </PrintedText>;
      // These get no list around them: the copies stand directly in the parent, and so have to
      // know whether that is a row.
      case "PAYMENTS":
        return repeat(paymentContexts(context), isInRow);
      case "LINE_ITEMS":
        return <View style={styles.list}>{repeat(lineContexts(context))}</View>;
      // Only a modifier group's context has OPTIONS. Anywhere else this gives false, which draws
      // nothing.
      case "OPTIONS":
        return Array.isArray(context.OPTIONS) && <View style={styles.list}>{repeat(listOf(context.OPTIONS))}</View>;
      case "SELECTIONS":
        return this.renderSelections(block, context);
    }
    // An empty box, not null: it still counts as a child where a row spaces its boxes out.
    if (!passesConditions(block, context)) return <View />;
    return (
      <View style={boxStyle(block, isInRow)}>
        {this.renderContent(block, context)}
        {inOrder(listOf<Block>(block.CHILDREN).map((child) => this.renderBlock(child, context, isRowBlock(block))))}
      </View>
    );
  }

  /**
   * The joining block stands before every group but the first, and is drawn with the line's
   * context, so it can name the line but not the group. A "NEW_LINE" isn't drawn at all: each
   * group gets a box of its own instead. SHRINK stops the alignments from making a group grow.
   */
  private renderSelections(block: Block, line: Context) {
    const { JOIN } = block;
    const groups = groupContexts(line).map((group, at) => {
      const drawn = this.renderBlock({ ...block, TYPE: "CONTAINER", SHRINK: true }, group);
      if (JOIN?.TYPE === "NEW_LINE") return <View key={String(group.MODIFIER_ID)}>{drawn}</View>;
      return [at > 0 && JOIN ? this.renderBlock(JOIN, line) : null, drawn];
    });
    return groups.length > 0 && <View style={styles.list}>{inOrder(groups.flat())}</View>;
  }

  /**
   * Types other than text and image have nothing of their own to show, only children. Sizes may
   * come as text: "120" becomes 120, and nonsense or a negative number 0.
   */
  renderContent(block: Block, context: Context): ReactNode {
    if (block.TYPE === "TEXT") {
      return (
        <PrintedText numberOfLines={10} style={blockTextStyle(block)}>
          {blockText(block, context)}
        </PrintedText>
      );
    }
    if (block.TYPE !== "IMAGE" || !block.IMAGE?.SOURCE) return null;
    const { SOURCE, WIDTH, HEIGHT } = block.IMAGE;
    return <PrintedPicture uri={addressOf(String(SOURCE))} width={wholeUnits(WIDTH)} height={wholeUnits(HEIGHT)} />;
  }
}

/** A bare name is that of a picture at the back office. */
const addressOf = (source: string) => (source.includes(":") ? source : getUrl(source));

/** Blocks have no ids: their places are their keys. */
const inOrder = (drawn: ReactNode[]) => Children.toArray(drawn);

/**
 * Written as a block so that it is laid out like the template's own; the padding leaves 24 units
 * below it.
 */
const REPRINTED: Block = {
  TYPE: "TEXT",
  HORIZONTAL_ALIGN: "CENTER",
  PADDING: "0 0 24 0",
  TEXT: { CONTENT: "[REPRINTED TICKET]", FONT_SIZE: 20, FONT_WEIGHT: "600", TEXT_ALIGN: "CENTER" },
};

const POWERED_BY: Block = {
  TYPE: "TEXT",
  HORIZONTAL_ALIGN: "CENTER",
  VERTICAL_ALIGN: "FLEX-START",
  PADDING: "12 0 0 0",
  TEXT: { CONTENT: "Powered by Tavero", TEXT_ALIGN: "CENTER" },
};

const styles = StyleSheet.create({
  paper: { width: RECEIPT_WIDTH, backgroundColor: WHITE },
  list: { maxWidth: "100%" },
});

export const PrintReceipt = setupReduxConnection(pick)(Receipt);
