import type { RootState } from "@/store/reducer";
import type { WithActions } from "@/store/setupReduxConnection";

export const pickPage = ({ reporting, shop }: RootState) => ({
  reporting,
  settings: shop.settings,
  location: shop.location,
});

/** What the screen hands to every report's page, and that to its frame. */
export interface PageProps extends ReturnType<typeof pickPage>, WithActions {
  /** Another one once the screen has been left: a dialog of the page that has it as its key closes then. */
  visit: number;
}
