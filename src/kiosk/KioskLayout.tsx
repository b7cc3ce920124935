import { createNativeStackNavigator } from "@react-navigation/native-stack";
import { Component } from "react";
import { StatusBar, StyleSheet, View } from "react-native";
import { leaveRegister } from "@/access/leaveRegister";
import { logConsole } from "@/backoffice/log";
import { onSignedOut } from "@/backoffice/transport";
import { TerminalContainer } from "@/devices/readers/TerminalContainer";
import { onBackButton } from "@/platform/backButton";
import { KeepAwake } from "@/platform/KeepAwake";
import { launchScreen } from "@/platform/launchScreen";
import type { KioskRoutes } from "@/records/routes";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { stackOptions } from "@/ui/layout/stackOptions";
import { asyncTimeout } from "@/values/wait";
import AbandonedOrder from "./AbandonedOrder";
import CartScreen from "./cart/CartScreen";
import RewardsScreen from "./cart/RewardsScreen";
import { KioskContainer } from "./KioskContainer";
import KioskScreen from "./menu/KioskScreen";
import CardScreen from "./pay/CardScreen";
import ConfirmScreen from "./pay/ConfirmScreen";
import TipScreen from "./pay/TipScreen";
import HomeScreen from "./start/HomeScreen";
import InfoScreen from "./start/InfoScreen";

const Stack = createNativeStackNavigator<KioskRoutes>();

const pick = ({ kiosk }: RootState) => ({ isLoaded: kiosk.location !== null, isEmpty: kiosk.cart.length === 0 });

/** Until the first load is repeated, and how many may hang at once: on a slow line they would crowd each other out. */
const RETRY_MS = 5000;
const MOST_LOADS = 3;
/** How long the launch screen waits for it. */
const PATIENCE_MS = 3000;

/** The self-order stand. */
class KioskLayout extends Component<ReturnType<typeof pick> & WithActions> {
  private retries: ReturnType<typeof setInterval> | undefined;
  private loads = 0;
  private freeBackButton = () => {};
  private stopListening = () => {};

  override async componentDidMount() {
    // It would leave a screen behind the back of its order: a reader that goes on asking, a cart for the next customer.
    this.freeBackButton = onBackButton(() => true);
    // One that the back office has removed is no kiosk any more.
    this.stopListening = onSignedOut((code) => code === "DEVICE_INVALID" && this.props.isEmpty && leaveRegister());
    this.retries = setInterval(this.load, RETRY_MS);
    await Promise.race([this.load(), asyncTimeout(PATIENCE_MS)]);
    await asyncTimeout(1000); // the customer first sees the finished screen
    launchScreen.hide();
  }

  override componentWillUnmount() {
    clearInterval(this.retries);
    this.freeBackButton();
    this.stopListening();
  }

  private readonly load = async () => {
    if (this.props.isLoaded) return clearInterval(this.retries);
    if (this.loads === MOST_LOADS) return;
    this.loads++;
    await this.props.actions.loadKiosk().catch((failure) => logConsole("The kiosk could not load its menu", failure));
    this.loads--;
  };

  override render() {
    return (
      <View style={styles.layout}>
        <StatusBar barStyle="light-content" />
        <KeepAwake />
        {this.props.isLoaded && <TerminalContainer entry="kiosk" />}
        <KioskContainer />
        <Stack.Navigator
          initialRouteName="Home"
          screenOptions={stackOptions}
          layout={({ children, state, navigation }) => (
            <>
              {children}
              <AbandonedOrder screen={state.routes[state.index]?.name} navigation={navigation} />
            </>
          )}
        >
          <Stack.Screen name="Home" component={HomeScreen} />
          <Stack.Screen name="Info" component={InfoScreen} />
          <Stack.Screen name="Kiosk" component={KioskScreen} />
          <Stack.Screen name="Cart" component={CartScreen} />
          <Stack.Screen name="Card" component={CardScreen} />
          <Stack.Screen name="Rewards" component={RewardsScreen} />
          <Stack.Screen name="Tip" component={TipScreen} />
          <Stack.Screen name="Confirm" component={ConfirmScreen} />
        </Stack.Navigator>
      </View>
    );
  }
}

const styles = StyleSheet.create({ layout: { flex: 1 } });

export default setupReduxConnection(pick)(KioskLayout);
