import { type ReactNode, useEffect, useState } from "react";
import { Provider } from "react-redux";
import { setupStore } from "@/store/setupStore";
import { SheetLayer } from "@/ui/dialogs/SheetLayer";
import { loadFonts } from "@/ui/fonts";

/** What the app's root gives its screens. */
export function Frame({ children }: { children: ReactNode }) {
  const [isReady, setReady] = useState(false);
  useEffect(() => {
    loadFonts().then(() => setReady(true));
  }, []);
  return isReady ? (
    <Provider store={setupStore()}>
      <SheetLayer>{children}</SheetLayer>
    </Provider>
  ) : null;
}
