import "@/platform/launchScreen"; // it stays only where this runs before the first view, not when it is first used
import { useEffect, useState } from "react";
import { StatusBar } from "react-native";
import { Provider } from "react-redux";
import { TouchArea } from "@/access/TouchArea";
import { getConfig, getMode, VERSION } from "@/backoffice/config";
import { getStripeSettings } from "@/devices/driverHooks";
import { CardProcessor } from "@/platform/CardProcessor";
import { device } from "@/platform/device";
import { errorReports } from "@/platform/errorReports";
import { claimDevice } from "@/platform/onlyInstance";
import { appWindow } from "@/platform/window";
import { PeerSocketContainer } from "@/realtime/PeerSocketContainer";
import { saveAll, setupPersistStore, wasSetUp } from "@/store/savedState";
import type { Store } from "@/store/setupStore";
import { SheetLayer } from "@/ui/dialogs/SheetLayer";
import { loadFonts } from "@/ui/fonts";
import { ignore } from "@/values/ignore";
import { AppLayout } from "./AppLayout";
import { ErrorBoundary } from "./ErrorBoundary";
import { OtherTab } from "./OtherTab";
import { loadSignedIn, SignedIn } from "./SignedIn";

appWindow.forceLight();
errorReports.start({
  project: process.env.EXPO_PUBLIC_ERROR_REPORTS ?? null,
  release: VERSION,
  environment: getMode().toLowerCase(),
  distribution: `${process.env.EXPO_PUBLIC_DISTRIBUTION ?? "local"}-${device.os}`,
  depth: 8,
});

const { onFetchConnectionToken } = getStripeSettings();

export const App = () => (
  <ErrorBoundary>
    <StatusBar barStyle="dark-content" />
    <CardProcessor publishableKey={getConfig().STRIPE_KEY} fetchToken={onFetchConnectionToken}>
      <RestoredApp />
    </CardProcessor>
  </ErrorBoundary>
);

let tellTaken: (takeOver: () => void) => void;
/** Resolves when the app turns out to run in another tab. */
const taken = new Promise<() => void>((resolve) => {
  tellTaken = resolve;
});

async function restore(): Promise<Store> {
  const claimed = claimDevice({ onTaken: (takeOver) => fonts.then(() => tellTaken(takeOver)), beforeLeaving: saveAll });
  // What shows next is loaded while the menu is read.
  const screens = wasSetUp().then((isSetUp) => (isSetUp ? SignedIn.load().catch(ignore) : undefined));
  const fonts = loadFonts().catch(ignore); // while both wait for the disk; the system's own serve, too
  await claimed;
  const [store] = await Promise.all([setupPersistStore(), screens, fonts]);
  return store;
}

const restored = restore(); // begun at once: the device reads while the first elements are drawn

/** Nothing shows, and nothing starts, before the saved state is there. */
function RestoredApp() {
  const [store, setStore] = useState<Store>();
  const [takeOver, setTakeOver] = useState<() => void>();
  useEffect(() => {
    restored.then(setStore);
    taken.then((way) => setTakeOver(() => way));
  }, []);
  if (!store && takeOver) return <OtherTab onTakeOver={takeOver} />;
  return (
    store && (
      <Provider store={store}>
        <TouchArea>
          <SheetLayer>
            <PeerSocketContainer load={loadSignedIn}>
              <AppLayout />
            </PeerSocketContainer>
          </SheetLayer>
        </TouchArea>
      </Provider>
    )
  );
}
