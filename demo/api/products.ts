// Products and their modifier groups, as a register in edit mode makes and changes them.
import { exampleMenu } from "@/records/examples/menu";
import { exampleTaxes } from "@/records/examples/products";
import type { Customization, Product } from "@/records/menu";
import { type Call, Refusal, type Routes } from "../call";
import { findProduct } from "../office/menu";
import type { Office } from "../office/office";
import { examplePresets } from "../seed/presets";

export const productRoutes: Routes = {
  "GET product/:id": ({ office, param }) => findProduct(office, param("id")),
  "POST products": (call) => {
    const { office, number, text } = call;
    const CATEGORY_ID = number("CATEGORY_ID");
    // Needed only for the place in the category. With SEQ 1, 2 and 5 the new product gets 6; in an
    // empty category the 0 in Math.max makes it 1.
    const neighbours = office.products.filter((product) => product.CATEGORY_ID === CATEGORY_ID);
    // The fields of the request are spread last, so they win over the defaults, such as a
    // POS_ENABLED of 0 over the 1.
    const product = office.products.put({
      ID: office.db.next("product", 900_001),
      NAME: text("NAME"),
      PRICE: number("PRICE"),
      CATEGORY_ID,
      SEQ: Math.max(0, ...neighbours.map(({ SEQ }) => SEQ)) + 1,
      POS_ENABLED: 1,
      TAX_RATES: [],
      CUSTOMIZATIONS: [],
      INVENTORY: null,
      ...readFields(call),
    });
    call.tell("CREATE_PRODUCT", product);
    return product.ID;
  },
  "PATCH products/:id": (call) => {
    const { office, param } = call;
    const product = findProduct(office, param("id"));
    const { ID, CATEGORY_ID } = product;
    const fields = readFields(call);
    // The move notes the category that the product leaves, so it takes CATEGORY_ID from the record
    // before the update. A request without a category, or with the same one, leaves no move.
    if (fields.CATEGORY_ID && fields.CATEGORY_ID !== CATEGORY_ID) {
      office.moves.put({ ID: office.db.next("move"), PRODUCT_ID: ID, CATEGORY_ID, DATE_MOVED: Date.now() });
    }
    update(call, product, fields);
  },

  "POST tax/product": (call) => {
    const product = findProduct(call.office, call.number("PRODUCT_ID"));
    const rate = Object.values(exampleTaxes).find(({ ID }) => ID === call.number("TAX_ID"));
    if (!rate) throw new Refusal("TAX_INVALID", "No such tax rate");
    // Registers charge the rates that a product lists.
    const TAX_RATES = product.TAX_DISABLED ? [] : [...product.TAX_RATES.filter(({ ID }) => ID !== rate.ID), rate];
    // An earlier entry for the same rate is dropped before it is added, so repeating the request
    // doesn't charge it twice.
    update(call, product, { TAX_RATES });
  },

  "GET modifiers/presets": () =>
    examplePresets.map(({ ID, NAME, INTERNAL_NAME, TYPE }) => ({ ID, NAME, INTERNAL_NAME, TYPE })),
  "POST v2/preset/:preset/product/:id": (call) => {
    const product = findProduct(call.office, call.param("id"));
    const preset = examplePresets.find(({ ID }) => ID === Number(call.param("preset")));
    if (!preset) throw new Refusal("PRESET_INVALID", "No such preset");
    const group = copyFor(product, preset);
    // A group with the same ID is replaced and goes to the end of the list, so applying a preset
    // again adds no second copy but does undo changes made to the first.
    update(call, product, { CUSTOMIZATIONS: [...product.CUSTOMIZATIONS.filter(({ ID }) => ID !== group.ID), group] });
  },
  "PATCH customization/:id": ({ office, param, record, tell }) => {
    const held = findGroup(office, Number(param("id")));
    if (!held) throw new Refusal("CUSTOMIZATION_INVALID", "No such modifier group");
    const { NAME, ENABLED, OPTIONS } = record<Customization>("PAYLOAD");
    if (!Array.isArray(OPTIONS)) throw new Refusal("REQUEST_INVALID", "A group needs its options");
    // The group and its options are all checked before the first product is stored.
    for (const named of [{ NAME }, ...OPTIONS]) checkName(named.NAME);
    for (const { PRICE } of OPTIONS) checkCents(PRICE, { mayBeNegative: true });
    // Only these three fields come from the request; the ID, the type and the rest stay as held.
    const group = { ...held, NAME, ENABLED, OPTIONS };
    // Products hold their groups as copies, so the change is written into each product that has
    // one with this ID.
    for (const product of office.products.filter(({ CUSTOMIZATIONS }) =>
      CUSTOMIZATIONS?.some(({ ID }) => ID === held.ID),
    )) {
      const CUSTOMIZATIONS = product.CUSTOMIZATIONS.map((each) => (each.ID === held.ID ? group : each));
      office.products.put({ ...product, CUSTOMIZATIONS });
    }
    tell("MODIFIER_UPDATE", group);
  },
};

function update({ office, tell }: Call, product: Product, fields: Partial<Product>): void {
  // The stored record is merged whole, but the event carries just the ID and the changed fields.
  office.products.put({ ...product, ...fields });
  tell("PRODUCT_UPDATE", { ID: product.ID, ...fields });
}

/** Each product has prices of its own. Given again after a lost reply, the preset makes the same group. */
function copyFor({ ID: PRODUCT_ID }: Product, preset: Customization): Customization {
  // Product 900001 and preset 7 give 90000107, and option 312 of it gives 9000010712. Preset IDs
  // must stay below 100: preset 107 on product 1 would give 207, the same as preset 7 on product
  // 2. Options of one preset must differ in their last two digits.
  const ID = PRODUCT_ID * 100 + preset.ID;
  const idOf = (option: number) => ID * 100 + (option % 100);
  const OPTIONS = preset.OPTIONS.map((option) => ({ ...option, ID: idOf(option.ID) }));
  // The default goes through the same idOf as the options, so it still points at one of them.
  return { ...preset, ID, PRODUCT_ID, OPTIONS, DEFAULT_OPTION: idOf(preset.DEFAULT_OPTION!) };
}

/**
 * Returns the first copy found; PATCH writes the same group to every holder, so any will do.
 */
const findGroup = (office: Office, id: number) =>
  office.products
    .list()
    .flatMap(({ CUSTOMIZATIONS }) => CUSTOMIZATIONS ?? [])
    .find(({ ID }) => ID === id);

const TEXTS = ["NAME", "DESCRIPTION", "LOGO", "LOGO_LOW", "ICON_COLOR", "BARCODE", "ADVANCED_TIME"];
const AMOUNTS = ["PRICE", "WEIGHT_UNIT_COST"];
// biome-ignore format: a list
const FLAGS = [
  "ENABLED", "KIOSK_ENABLED", "POS_ENABLED", "THIRD_PARTY_ENABLED",
  "TAX_DISABLED", "AUTO_COMPLETE", "ALCOHOLIC", "VARIABLE", "ONE_CLICK",
];

/** Those of a product's own fields that the request holds. */
function readFields({ body, text }: Call): Partial<Product> {
  // A key counts as given even if its value is null, which is how a field can be cleared.
  const given = (keys: string[]) => keys.filter((key) => key in body);
  if ("NAME" in body) checkName(body.NAME);
  if ("PRICE" in body) checkCents(body.PRICE);
  // Null is let through here, unlike for PRICE, so that this cost can be removed.
  if (body.WEIGHT_UNIT_COST != null) checkCents(body.WEIGHT_UNIT_COST);
  if ("BARCODE" in body) text("BARCODE");
  // Texts and amounts are taken as sent, while flags become 1 or 0: true is stored as 1, null as
  // 0.
  const fields: Partial<Product> = Object.fromEntries([
    ...given([...TEXTS, ...AMOUNTS]).map((key) => [key, body[key]]),
    ...given(FLAGS).map((key) => [key, body[key] ? 1 : 0]),
  ]);
  if (!("CATEGORY_ID" in body)) return fields;
  // The comparison is strict, so "5" finds no category 5. The name is taken from the menu, which
  // keeps ID and name in step.
  const category = exampleMenu.categories.find(({ ID }) => ID === body.CATEGORY_ID);
  if (!category) throw new Refusal("CATEGORY_INVALID", `No such category: ${body.CATEGORY_ID}`);
  return { ...fields, CATEGORY_ID: category.ID, CATEGORY_NAME: category.NAME };
}

function checkName(name: unknown): void {
  if (typeof name !== "string" || !name.trim()) throw new Refusal("REQUEST_INVALID", "A name can't be empty");
}

function checkCents(amount: unknown, { mayBeNegative = false } = {}): void {
  // Refuses 12.5, "1250" and null alike, since none is a whole number. -50 passes only for
  // options, which may lower a price.
  if (Number.isSafeInteger(amount) && (mayBeNegative || Number(amount) >= 0)) return;
  throw new Refusal("AMOUNT_INVALID", `${JSON.stringify(amount)} is no price in whole cents`);
}
