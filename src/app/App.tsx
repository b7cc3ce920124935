import { useEffect, useState } from "react";
import { StatusBar } from "react-native";
import { Provider } from "react-redux";
import { TouchArea } from "@/access/touches";
import { getMode, VERSION } from "@/backoffice/config";
import { device } from "@/platform/device";
import { errorReports } from "@/platform/errorReports";
import { appWindow } from "@/platform/window";
import { setupPersistStore } from "@/store/savedState";
import type { Store } from "@/store/setupStore";
import { loadFonts } from "@/ui/fonts";
import { SheetLayer } from "@/ui/SheetLayer";
import { AppLayout } from "./AppLayout";
import { ErrorBoundary } from "./ErrorBoundary";

appWindow.forceLight();
errorReports.start({
  project: process.env.EXPO_PUBLIC_ERROR_REPORTS ?? null,
  release: VERSION,
  environment: getMode().toLowerCase(),
  distribution: `${process.env.EXPO_PUBLIC_DISTRIBUTION ?? "local"}-${device.os}`,
  depth: 8,
});

export const App = () => (
  <ErrorBoundary>
    <StatusBar barStyle="dark-content" />
    <RestoredApp />
  </ErrorBoundary>
);

/** Nothing shows, and nothing starts, before the saved state is there. */
function RestoredApp() {
  const [store, setStore] = useState<Store>();
  useEffect(() => {
    const fonts = loadFonts().catch(() => {}); // the system's own serve, too
    Promise.all([setupPersistStore(), fonts]).then(([restored]) => setStore(restored));
  }, []);
  return (
    store && (
      <Provider store={store}>
        <TouchArea>
          <SheetLayer>
            <AppLayout />
          </SheetLayer>
        </TouchArea>
      </Provider>
    )
  );
}
