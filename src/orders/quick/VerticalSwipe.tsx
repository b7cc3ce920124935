import { Component, type ReactNode } from "react";
import { Animated, PanResponder, StyleSheet, View } from "react-native";
import { appWindow } from "@/platform/window";
import { COLORS } from "@/ui/colors";
import { Icon } from "@/ui/text/Icon";

interface Props {
  /** Resolves with whether the card is done with. */
  onRemove: () => Promise<boolean>;
  children: ReactNode;
}

/** Of the window's height: from here on the swipe counts, and from there on the check mark behind the card is gone. */
const FAR_ENOUGH = 0.3;
const OUT_OF_SIGHT = 0.7;
/** How long the news that takes a completed card away may take. One that is still there then has more to do. */
const PATIENCE_MS = 1000;

/** Lets two fingers push a card up and away. One finger goes on scrolling. */
export class VerticalSwipe extends Component<Props> {
  private readonly height = appWindow.size().window.height;
  private readonly moved = new Animated.Value(0);

  private readonly swipe = PanResponder.create({
    onMoveShouldSetPanResponderCapture: (_event, { numberActiveTouches }) => numberActiveTouches >= 2,
    onPanResponderMove: (_event, { dy }) => dy < 0 && this.moved.setValue(dy),
    onPanResponderRelease: async (_event, { dy }) => {
      const isDone = -dy > FAR_ENOUGH * this.height && (await this.props.onRemove());
      const away = Animated.timing(this.moved, { toValue: -this.height, duration: 200, useNativeDriver: true });
      Animated.sequence([...(isDone ? [away, Animated.delay(PATIENCE_MS)] : []), this.back()]).start();
    },
    onPanResponderTerminate: () => this.back().start(),
    onPanResponderTerminationRequest: () => false,
  }).panHandlers;

  private readonly checkOpacity = this.moved.interpolate({
    inputRange: [-OUT_OF_SIGHT * this.height - 1, -OUT_OF_SIGHT * this.height, -1, 0],
    outputRange: [0, 1, 1, 0],
    extrapolate: "clamp",
  });

  override componentWillUnmount() {
    this.moved.stopAnimation();
  }

  private back() {
    return Animated.spring(this.moved, { toValue: 0, useNativeDriver: true });
  }

  override render() {
    return (
      <View {...this.swipe} style={styles.fill}>
        <Animated.View style={[styles.check, { opacity: this.checkOpacity }]}>
          <Icon name="check-circle" solid size={96} color={COLORS.TAVE_GREEN} />
        </Animated.View>
        <Animated.View style={[styles.fill, { transform: [{ translateY: this.moved }] }]}>
          {this.props.children}
        </Animated.View>
      </View>
    );
  }
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  check: { position: "absolute", bottom: "25%", alignSelf: "center" },
});
