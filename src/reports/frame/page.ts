import type { RootState } from "@/store/reducer";
import type { WithActions } from "@/store/setupReduxConnection";

export const pickPage = ({ reporting, shop }: RootState) => ({
  reporting,
  settings: shop.settings,
  location: shop.location,
});

/** What the screen hands to every report's page, and that to its frame. */
export type PageProps = ReturnType<typeof pickPage> & WithActions;
