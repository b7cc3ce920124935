// A cashier who rings up at random, and knows all the same what each order has to cost. With or without the screens.
import { fetchPayload } from "@/customers/giftCards/giftCardForm";
import { updateCartItem } from "@/pricing/cart";
import { fetchCustomFee } from "@/pricing/customFee";
import { buildCustomItem, readCustomItem, startCustomItem } from "@/pricing/customItem";
import { fetchEmployeeDiscount } from "@/pricing/employeeDiscount";
import { fetchLineItemDiscount, fetchLineItemSelection } from "@/pricing/lines";
import { selectModifierOption } from "@/pricing/selections";
import { exampleMenu } from "@/records/examples/menu";
import type { Customization } from "@/records/menu";
import type { LineItem, TicketDiscount } from "@/records/tickets";
import { findUnmetGroup } from "@/register/productDialog/groupChecks";
import { buildLine, draftLine, draftProduct, type LineDraft } from "@/register/productDialog/lineDraft";
import type { RootState } from "@/store/reducer";
import type { WithActions } from "@/store/setupReduxConnection";
import { ignore } from "@/values/ignore";
import { sumOf } from "@/values/sum";

/** The same numbers for the same seed. */
export function newDice(seed: number) {
  let last = (seed * 7919 * 48_271) % 2_147_483_647;
  const roll = (sides: number) => {
    last = (last * 48_271) % 2_147_483_647;
    return last % sides;
  };
  return { roll, pick: <Item>(items: readonly Item[]) => items[roll(items.length)] as Item };
}
export type Dice = ReturnType<typeof newDice>;

interface Register extends WithActions {
  readonly state: RootState;
}

const GOODS = ["PRODUCT", "CUSTOM_PRODUCT", "GIFT_CARD", "TICKET_FEE"];
const WEIGHT = { ID: null, NAME: "", TYPE: 42, SEQ: Number.MAX_VALUE };

/** What a line is known by, however it is cut, merged or stored. */
const tagOf = ({ TYPE, NAME, NOTES, SELECTIONS }: LineItem) => {
  if (TYPE === "CUSTOM_PRODUCT") return NAME;
  if (TYPE === "GIFT_CARD") return `g${SELECTIONS.find(({ MODIFIER_NAME }) => MODIFIER_NAME === "PAN")?.OPTION_NAME}`;
  return NOTES ?? "";
};
/** How it is to be made, or taxed. */
const recipeOf = ({ TYPE, SELECTIONS }: LineItem) => {
  if (TYPE === "CUSTOM_PRODUCT") return SELECTIONS.some(({ TAX_RATES }) => TAX_RATES?.length) ? " taxed" : "";
  const options = TYPE === "PRODUCT" ? SELECTIONS.filter(({ OPTION_ID }) => OPTION_ID) : [];
  const texts = options.map((one) => `${one.MODIFIER_NAME}: ${one.QUANTITY} ${one.OPTION_NAME}`);
  return texts.length > 0 ? ` (${texts.sort().join(", ")})` : "";
};
export const describe = (lines: LineItem[]): string =>
  lines.map((line) => `${line.QUANTITY}x${tagOf(line)} ${line.AMOUNT}+${line.AMOUNT_TAX}`).join(", ");

/** How many there are of each. */
export function countGoods(lines: LineItem[]): string {
  const units = new Map<string, number>();
  for (const line of lines.filter(({ TYPE }) => GOODS.includes(TYPE))) {
    const goods = tagOf(line) + recipeOf(line);
    units.set(goods, (units.get(goods) ?? 0) + line.QUANTITY);
  }
  return [...units]
    .map(([goods, count]) => `${count}x${goods}`)
    .sort()
    .join(" ");
}

let count = 0;

export class Cashier {
  /** What the customer wants, as the dialogs built it. */
  private readonly wanted = new Map<string, LineItem>();
  private readonly discounts: TicketDiscount[] = [];

  constructor(
    private readonly at: Register,
    private readonly dice: Dice,
    private readonly tell: (what: string) => void,
  ) {}

  private add(line: LineItem, more = "") {
    const tag = tagOf(line);
    this.tell(`adds ${line.QUANTITY} ${line.NAME}, ${tag}${more}`);
    this.wanted.set(tag, line);
    this.at.actions.addCartLine(line).catch(ignore);
  }

  private findOpen = () => this.at.actions.fetchCartItems().filter(({ DATE_PAYED }) => !DATE_PAYED);

  /** Rings up something, or thinks better of it. */
  act(): unknown {
    const { product, ...others } = this.acts;
    return this.dice.roll(3) === 0 ? product() : this.dice.pick(Object.values(others))();
  }

  private readonly acts = {
    product: () => {
      const draft = this.fillIn(draftProduct(this.dice.pick(exampleMenu.products)));
      this.add(buildLine({ ...draft, notes: `p${++count}` }));
    },
    customItem: () => {
      const { roll } = this.dice;
      const price = `${roll(40)}.${10 + roll(90)}`;
      const form = { name: `c${++count}`, price, quantity: String(1 + roll(3)), enableTax: roll(2) === 0 };
      this.add(this.buildCustom(form, null), ` for ${price}`);
    },
    giftCard: () => {
      const amount = 1000 + 500 * this.dice.roll(5);
      const nobody = { phone: "", email: "", name: "", note: "", customAmount: "" };
      const entry = `60000000${1000 + ++count}`;
      for (const card of fetchPayload({ ...nobody, entry, numbers: [], amount, scheduled: null, logo: "1" }))
        this.add(card, ` with ${amount}`);
    },
    fee: () => {
      if (this.findOpen().length === 0) return;
      const typed = { text: String(1 + this.dice.roll(9)), isPercent: this.dice.roll(2) === 0 };
      const fee = fetchCustomFee(typed, this.at.actions.fetchCartItems());
      this.add({ ...fee, NOTES: `f${++count}` }, ` of ${fee.AMOUNT}`);
    },
    discount: () => {
      const { roll, pick } = this.dice;
      const percent = { ID: null, NAME: "% Custom Discount", TYPE: 1, CONTENT: 1 + roll(40) };
      const flat = { ID: null, NAME: "$ Custom Discount", TYPE: 0, CONTENT: 50 + roll(900) };
      const preset = pick(exampleMenu.discounts.filter(({ TYPE }) => TYPE < 2));
      const discount = fetchEmployeeDiscount(pick([percent, flat, preset]), null);
      this.tell(`gives ${discount.NAME}, ${discount.NOTES}`);
      this.discounts.push(discount);
      this.at.actions.addTicketDiscount(discount).catch(ignore);
    },
    noDiscount: () => {
      const isOwn = (one: TicketDiscount) =>
        !one.IS_TRIGGER && !one.REDEEM_RULE_ID && !one.PROMOTION_ID && !one.DATE_PAYED;
      const discount = this.dice.pick(this.at.actions.fetchCartLists().discounts.filter(isOwn));
      if (!discount) return;
      const nameOf = ({ DISCOUNT_ID, PERCENT_AMOUNT, AMOUNT }: TicketDiscount) =>
        `${DISCOUNT_ID} ${PERCENT_AMOUNT ? `${PERCENT_AMOUNT}%` : AMOUNT}`;
      this.tell(`takes off ${discount.NAME}, ${discount.NOTES}`);
      const place = this.discounts.findIndex((one) => nameOf(one) === nameOf(discount));
      this.discounts.splice(place, 1);
      this.at.actions.removeTicketDiscount(discount).catch(ignore);
    },
    change: () => {
      const line = this.findWhole();
      const changed = line && this.correct(line);
      if (!changed) return;
      this.tell(`changes ${tagOf(line)} to ${describe([changed])}${recipeOf(changed)}`);
      this.wanted.set(tagOf(line), changed);
      this.at.actions.putCartLine(changed).catch(ignore);
    },
    remove: () => {
      const line = this.findWhole();
      if (!line) return;
      this.tell(`takes off ${tagOf(line)}`);
      this.wanted.delete(tagOf(line));
      this.at.actions.removeCartLine(line).catch(ignore);
    },
    tax: () => {
      if (this.dice.roll(2) === 0) return;
      this.tell(`switches the tax ${this.at.state.cart.tax ? "off" : "on"}`);
      return this.at.actions.toggleCartTax();
    },
  };

  /** One that a discount hasn't cut in two: else a change is meant for that part alone. */
  private findWhole(): LineItem | undefined {
    const lines = this.findOpen().filter(({ TYPE }) => GOODS.includes(TYPE));
    return this.dice.pick(lines.filter((line) => lines.every((one) => one === line || tagOf(one) !== tagOf(line))));
  }

  private buildCustom(form: Parameters<typeof readCustomItem>[0], edited: LineItem | null): LineItem {
    const { actions } = this.at;
    const item = readCustomItem(form, actions.fetchDefaultTaxRate())!;
    return buildCustomItem(item, actions.fetchDefaultTaxRates(), edited);
  }

  private correct(line: LineItem): LineItem | undefined {
    const { roll, pick } = this.dice;
    if (line.TYPE === "CUSTOM_PRODUCT") {
      const form = startCustomItem(line);
      return this.buildCustom({ ...form, enableTax: !form.enableTax }, line);
    }
    const product = exampleMenu.products.find(({ ID }) => ID === Number(line.OBJECT_ID));
    if (line.TYPE !== "PRODUCT" || !product) return;
    const draft = draftLine(product, line);
    const changes = [this.fillIn, () => ({ ...draft, quantity: 1 + roll(4) }), this.regroup, this.regroup];
    return buildLine(pick(changes)(draft));
  }

  /** "No: Onion", where "Light: Onion" was meant. */
  private regroup = (draft: LineDraft): LineDraft => {
    const { product } = draft;
    let customizations = [...draft.customizations];
    for (const { OPTION_NAME, QUANTITY } of draft.customizations) {
      const isIn = ({ OPTIONS }: Customization) => OPTIONS.some(({ NAME }) => NAME === OPTION_NAME);
      const groups = product.CUSTOMIZATIONS.filter(isIn);
      if (groups.length < 2) continue;
      for (const group of groups) {
        const option = group.OPTIONS.find(({ NAME }) => NAME === OPTION_NAME)!;
        customizations = selectModifierOption(product, group, customizations, option, QUANTITY);
      }
    }
    return { ...draft, customizations };
  };

  /** As in the product's dialog. */
  private fillIn = (draft: LineDraft): LineDraft => {
    const { roll, pick } = this.dice;
    const { product } = draft;
    const choose = (group: (typeof product.CUSTOMIZATIONS)[number]) => {
      customizations = selectModifierOption(product, group, [...customizations], pick(group.OPTIONS), 1 + roll(2));
    };
    let { customizations, productDiscounts } = draft;
    for (const group of product.CUSTOMIZATIONS ?? []) if (roll(3) === 0) choose(group);
    for (let group = findUnmetGroup(product, customizations); group; group = findUnmetGroup(product, customizations))
      choose(group);
    const weighs =
      product.WEIGHT_UNIT_COST && !customizations.some(({ MODIFIER_TYPE }) => MODIFIER_TYPE === WEIGHT.TYPE);
    if (weighs) {
      const weight = 1 + roll(90) / 10;
      const PRICE = Math.floor(weight * product.WEIGHT_UNIT_COST! + 0.5);
      const option = { ID: null, NAME: `Item Weight ${weight} units`, PRICE };
      const selection = fetchLineItemSelection({ modifier: WEIGHT, option, rates: product.TAX_RATES } as never);
      customizations = [...customizations, selection];
    }
    if (productDiscounts.length === 0 && roll(5) === 0) {
      const discount = pick([
        { ID: null, TYPE: 1, CONTENT: 5 + roll(60) },
        { ID: null, TYPE: 0, CONTENT: 25 + roll(300) },
      ]);
      productDiscounts = [{ ...fetchLineItemDiscount({ discount }), NAME: "Own", NOTES: "Own", EMPLOYEE_ID: null }];
    }
    const price = product.VARIABLE ? `$${1 + roll(30)}.${10 + roll(90)}` : draft.price;
    return { ...draft, customizations, productDiscounts, price, quantity: 1 + roll(3) };
  };

  /** What is wrong with the cart. What a coupon or a reward takes off, only the register knows. */
  check(): string | undefined {
    const lines = this.findOpen();
    const [is, should] = [lines, [...this.wanted.values()]].map(countGoods);
    if (is !== should) return `The CART has ${is}, not ${should}`;
    if (lines.some((line) => line.DISCOUNTS?.some((one) => one.PROMOTION_ID || one.REDEEM_RULE_ID))) return;
    const anew = this.price(lines);
    const [costs, cost] = [lines, anew].map((list) => sumOf(list, ({ AMOUNT }) => AMOUNT)) as [number, number];
    if (Math.abs(costs - cost) <= this.discounts.length + 1) return; // a share may be rounded up on one line, or on another
    return `The CART costs ${costs}, not ${cost}: ${describe(lines)} | ${describe(anew)}`;
  }

  /**
   * The same order, priced in one go. Discounts are spread over the lines in the order in which they lie there; what an
   * automatic one is worth depends on how others have cut them.
   */
  private price(lines: LineItem[]): LineItem[] {
    const items = [...new Set(lines.map(tagOf))].map((tag) => this.wanted.get(tag)!);
    const automatic = this.at.actions.fetchCartLists().discounts.filter(({ IS_TRIGGER }) => IS_TRIGGER);
    const discounts = [...this.discounts, ...automatic];
    return updateCartItem({ items, discounts, settings: this.at.state.shop.settings }).items;
  }
}
