import { type ReactNode, useEffect, useLayoutEffect, useReducer, useSyncExternalStore } from "react";
import { StyleSheet, View } from "react-native";
import { initialWindowMetrics, SafeAreaProvider } from "react-native-safe-area-context";
import { useStore } from "react-redux";
import { GestureRoot } from "@/platform/GestureRoot";
import { pressWithKeys } from "@/platform/keys";
import { ignore } from "@/values/ignore";
import ModalContainer, { HasContainer } from "./ModalContainer";
import { onOpenSheets, openSheets, topSheet } from "./openSheets";
import type { Sheet } from "./Sheet";
import { SheetContent, SheetPanel } from "./SheetPanel";

/**
 * The app and, above it, every open dialog. The root mounts it once, inside the store's provider. The platforms' own
 * modal windows won't do: on iOS a second one shows only when it is nested in the first.
 */
export function SheetLayer({ children }: { children: ReactNode }) {
  const sheets = useSyncExternalStore(onOpenSheets, openSheets, openSheets);
  const top = topSheet();
  useEffect(pressWithKeys, []);
  return (
    <SafeAreaProvider initialMetrics={initialWindowMetrics}>
      <GestureRoot>
        {/* Before the sheets: they draw what these dialogs were opened with. */}
        <ModalContainer />
        <HasContainer value={true}>
          <View collapsable={false} style={styles.app} {...(top && covered)}>
            {children}
          </View>
          {sheets.map((sheet) => (
            <View key={sheet.id} collapsable={false} style={StyleSheet.absoluteFill} {...(sheet !== top && covered)}>
              <Drawn sheet={sheet} />
            </View>
          ))}
        </HasContainer>
      </GestureRoot>
    </SafeAreaProvider>
  );
}

/**
 * Can't be reached: by the keyboard in a browser, nor by screen readers. On a tablet it needs a view of its own, which
 * would come and go (`collapsable`) and take all that it holds off the screen each time: a map would start anew.
 */
const covered = { "aria-hidden": true, inert: true };

function Drawn({ sheet }: { sheet: Sheet }) {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useLayoutEffect(() => {
    sheet.redraw = redraw;
    return () => {
      sheet.redraw = ignore; // React would keep every further call for a drawing that is gone
    };
  }, [sheet]);
  return (
    <SheetPanel sheet={sheet}>
      <Content sheet={sheet} />
    </SheetPanel>
  );
}

/**
 * The content lies outside its owner here. Redrawn with every change of the store, it has the props that the owner just
 * gave it, and never meets a newer store with older props. What didn't change is skipped.
 */
function Content({ sheet }: { sheet: Sheet }) {
  const store = useStore();
  useSyncExternalStore(store.subscribe, store.getState, store.getState);
  return <SheetContent sheet={sheet} />;
}

const styles = StyleSheet.create({ app: { flex: 1 } });
