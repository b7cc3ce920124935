import type { Product } from "@/records/menu";
import type { Choice } from "@/ui/fields/choices";
import { perObject } from "@/values/perObject";

/** Every modifier group of every product. A large menu has thousands: they are listed once. */
export const modifierChoices = perObject((products: Product[]): Choice[] =>
  products.flatMap(({ NAME, CUSTOMIZATIONS }) =>
    (CUSTOMIZATIONS ?? []).map((group) => ({ label: `${group.NAME} - ${NAME}`, value: group.ID })),
  ),
);
