import { DefaultTheme, NavigationContainer } from "@react-navigation/native";
import { createStackNavigator } from "@react-navigation/stack";
import { Component } from "react";
import { EntryLayout } from "@/access/EntryLayout";
import SetupScreen from "@/access/SetupScreen";
import DisplayLayout from "@/display/DisplayLayout";
import KioskLayout from "@/kiosk/KioskLayout";
import { appWindow } from "@/platform/window";
import { getStore, setRunning } from "@/running";
import { updateLayout, updateLayoutDarkMode } from "@/store/slices/layout";
import { stackOptions } from "@/ui/stackOptions";
import { AppDrawer, askToLogOut } from "./AppDrawer";
import type { Routes } from "./routes";
import { startUp } from "./startUp";
import { initializeCodepushUpdateChecker } from "./updates";

const Stack = createStackNavigator<Routes>();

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
    startUp(askToLogOut);
  }

  override componentWillUnmount() {
    for (const stop of this.stops) stop();
  }

  override render() {
    return (
      <NavigationContainer
        ref={(contentContainer) => setRunning({ contentContainer })}
        theme={DefaultTheme}
        documentTitle={{ formatter: () => "Tavero POS" }}
      >
        <Stack.Navigator screenOptions={stackOptions}>
          <Stack.Screen name="Entry" component={EntryLayout} />
          <Stack.Screen name="Setup" component={SetupScreen} />
          <Stack.Screen name="Main" component={AppDrawer} />
          <Stack.Screen name="Kiosk" component={KioskLayout} />
          <Stack.Screen name="Display" component={DisplayLayout} />
        </Stack.Navigator>
      </NavigationContainer>
    );
  }
}
