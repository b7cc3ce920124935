import { Component, type ReactNode } from "react";
import { Animated, PanResponder, StyleSheet, View } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { RADIUS } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

/** What a swipe in one direction does, and what it is called. */
interface Action {
  label: string;
  run: () => void;
}

interface Props {
  toRight?: Action;
  toLeft?: Action;
  children: ReactNode;
}

/** From here on the card goes the rest of the way by itself. */
const FAR_ENOUGH = 180;
/** Wider than any card. */
const AWAY = 1000;

/** A card that can be dragged off the name of an action, which runs once the name stands there alone. */
export class SwipeCard extends Component<Props, { moved: number }> {
  override state = { moved: 0 };
  /** Where the card rested when the finger came. */
  private start = 0;
  private slide: Animated.CompositeAnimation | undefined;
  /** Since it was last back over the name. */
  private hasRun = false;

  override componentWillUnmount() {
    this.slide?.stop();
  }

  /** Back over the name. */
  readonly close = () => {
    if (this.state.moved !== 0) this.settle(0);
  };

  private readonly swipe = PanResponder.create({
    // Only sideways: up and down the list scrolls.
    onMoveShouldSetPanResponderCapture: (_event, { dx, dy }) =>
      Math.abs(dx) > 12 && Math.abs(dx) > 2 * Math.abs(dy) && (this.start !== 0 || Boolean(this.actionAt(dx))),
    onPanResponderGrant: () => {
      this.slide?.stop();
      this.start = this.state.moved;
    },
    onPanResponderMove: (_event, { dx }) => this.move(this.start + dx),
    onPanResponderRelease: (_event, { dx, vx }) => {
      const end = this.start + dx + vx * 150;
      this.settle(Math.abs(end) > FAR_ENOUGH && this.actionAt(end) ? Math.sign(end) * AWAY : 0);
    },
    onPanResponderTerminate: () => this.settle(this.start),
    onPanResponderTerminationRequest: () => false,
  }).panHandlers;

  private actionAt(place: number) {
    return place > 0 ? this.props.toRight : this.props.toLeft;
  }

  private move(place: number) {
    this.setState({ moved: this.actionAt(place) ? place : 0 });
  }

  private settle(end: number) {
    this.slide?.stop();
    this.start = end;
    const place = new Animated.Value(this.state.moved);
    place.addListener(({ value }) => this.setState({ moved: value }));
    this.slide = Animated.timing(place, { toValue: end, duration: 160, useNativeDriver: false });
    this.slide.start(({ finished }) => {
      if (!finished) return;
      const isDue = end !== 0 && !this.hasRun;
      this.hasRun = end !== 0;
      if (isDue) this.actionAt(end)?.run();
    });
  }

  override render() {
    const { moved } = this.state;
    // At rest it is as plain as can be: a kitchen with its hands full draws cards all the time.
    return (
      <View {...this.swipe} style={moved !== 0 && styles.uncovered}>
        {moved !== 0 && (
          <Touchable still onPress={this.close} style={[styles.panel, moved < 0 && styles.right]}>
            <TaveText style={[styles.label, { transform: [{ translateX: follow(moved) }] }]}>
              {this.actionAt(moved)?.label}
            </TaveText>
          </Touchable>
        )}
        <View style={moved !== 0 && [styles.moved, { transform: [{ translateX: moved }] }]}>{this.props.children}</View>
      </View>
    );
  }
}

/** The name comes 20 points of way while the card uncovers it. Once it stands free, it goes along. */
function follow(moved: number): number {
  const way = Math.abs(moved);
  return Math.sign(moved) * (Math.min(0, (way - 50) * 0.4) + Math.min(Math.max(0, way - 240), 120));
}

const styles = StyleSheet.create({
  uncovered: { overflow: "hidden", borderRadius: RADIUS },
  moved: { pointerEvents: "none" }, // a mouse would press what it lets go of
  panel: {
    position: "absolute",
    inset: 0,
    paddingHorizontal: 24,
    flexDirection: "row",
    alignItems: "center",
    backgroundColor: COLORS.ACCENT,
  },
  right: { justifyContent: "flex-end" },
  label: { fontSize: 28, color: WHITE },
});
