import type { Product } from "@/records/menu";
import type { Choice } from "@/ui/fields/choices";

const modifiers = new WeakMap<Product[], Choice[]>();

/** Every modifier group of every product. A large menu has thousands: they are listed once. */
export function modifierChoices(products: Product[]): Choice[] {
  const choices =
    modifiers.get(products) ??
    products.flatMap(({ NAME, CUSTOMIZATIONS }) =>
      (CUSTOMIZATIONS ?? []).map((group) => ({ label: `${group.NAME} - ${NAME}`, value: group.ID })),
    );
  modifiers.set(products, choices);
  return choices;
}
