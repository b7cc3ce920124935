import { DefaultTheme, NavigationContainer } from "@react-navigation/native";
import { createNativeStackNavigator } from "@react-navigation/native-stack";
import { Component } from "react";
import { EntryLayout } from "@/access/EntryLayout";
import { appWindow } from "@/platform/window";
import type { Routes } from "@/records/routes";
import { getContentContainer, getStore, setRunning } from "@/running";
import { updateLayout, updateLayoutDarkMode } from "@/store/slices/layout";
import { stackOptions } from "@/ui/layout/stackOptions";
import { ignore } from "@/values/ignore";
import { loadSignedIn, SignedIn } from "./SignedIn";
import { startSignedOut } from "./startSignedOut";
import { initializeCodepushUpdateChecker } from "./updates";

const Stack = createNativeStackNavigator<Routes>();

/** The root screens, and what runs as long as the app does. */
export class AppLayout extends Component {
  private stops: (() => void)[] = [];

  override componentDidMount() {
    const { dispatch } = getStore()!;
    this.stops = [
      appWindow.onResize(({ window, screen }) => {
        dispatch(updateLayout({ window, screen, landscape: window.width > window.height }));
      }),
      appWindow.onAppearance((isDark) => dispatch(updateLayoutDarkMode(isDark))),
      initializeCodepushUpdateChecker(),
    ];
  }

  override componentWillUnmount() {
    for (const stop of this.stops) stop();
  }

  private readonly start = () => {
    const { device, display, kiosk } = getStore()!.getState().auth;
    if (!device && !display && !kiosk) return startSignedOut();
    return loadSignedIn().then(
      ({ startSignedIn }) => startSignedIn(),
      (failure) =>
        this.setState(() => {
          throw failure; // while drawing, so that the app's error page takes it
        }),
    );
  };

  override render() {
    return (
      <NavigationContainer
        ref={(contentContainer) => setRunning({ contentContainer })}
        theme={DefaultTheme}
        documentTitle={{ formatter: () => "Tavero POS" }}
        // No sooner: on a slow tablet its first move would come before the navigation listens, and be lost.
        onReady={this.start}
        onStateChange={() => {
          // Loads while somebody signs in, and is there when they have.
          if (getContentContainer()?.getCurrentRoute()?.name === "Phone") SignedIn.load().catch(ignore);
        }}
      >
        <Stack.Navigator screenOptions={stackOptions}>
          <Stack.Screen name="Entry" component={EntryLayout} />
          <Stack.Screen name="Setup" component={SignedIn} />
          <Stack.Screen name="Main" component={SignedIn} />
          <Stack.Screen name="Kiosk" component={SignedIn} />
          <Stack.Screen name="Display" component={SignedIn} />
        </Stack.Navigator>
      </NavigationContainer>
    );
  }
}
