import { Component, createRef } from "react";
import { type NativeScrollEvent, type NativeSyntheticEvent, Pressable, ScrollView, StyleSheet } from "react-native";
import { PickerItem } from "./PickerItem";
import type { PickerEntry } from "./pickerWheels";

export const WHEEL_HEIGHT = 185;
export const WHEEL_ROW = 38;
/** A wheel rests once it has not moved for so long: a browser doesn't tell when a fling ends. */
const REST = 120;

interface Props {
  name: string;
  entries: PickerEntry[];
  /** The entry that it opens on. */
  position: number;
  /** Hears of each new entry that it comes to rest on. */
  onSettle: (position: number) => void;
}

/** A list that always comes to rest with one entry in the middle. A tap on an entry turns it there. */
export class Wheel extends Component<Props, { position: number }> {
  private readonly list = createRef<ScrollView>();
  private offset = this.props.position * WHEEL_ROW;
  private isHeld = false;
  private timer?: ReturnType<typeof setTimeout>;

  override state = { position: this.props.position };

  override componentDidMount() {
    this.list.current?.scrollTo({ y: this.offset, animated: false }); // the browser ignores `contentOffset`
  }

  override componentWillUnmount() {
    clearTimeout(this.timer);
  }

  private readonly onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    if (nativeEvent.contentOffset.y === this.offset) return; // the browser repeats its last event
    this.offset = nativeEvent.contentOffset.y;
    this.waitForRest();
  };

  private readonly hold = () => {
    this.isHeld = true;
  };

  private readonly release = () => {
    this.isHeld = false;
    this.waitForRest();
  };

  private waitForRest() {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => {
      if (!this.isHeld) this.turnTo(Math.round(this.offset / WHEEL_ROW));
    }, REST);
  }

  private turnTo(row: number) {
    const position = Math.max(0, Math.min(row, this.props.entries.length - 1));
    if (this.offset !== position * WHEEL_ROW) {
      this.list.current?.scrollTo({ y: position * WHEEL_ROW, animated: true });
    }
    if (position === this.state.position) return;
    this.setState({ position });
    this.props.onSettle(position);
  }

  override render() {
    const { name, entries, position } = this.props;
    return (
      <ScrollView
        ref={this.list}
        role="radiogroup"
        aria-label={name}
        tabIndex={0} // a browser turns it with the arrow keys
        contentContainerStyle={styles.entries}
        contentOffset={{ x: 0, y: position * WHEEL_ROW }}
        decelerationRate="fast"
        snapToInterval={WHEEL_ROW}
        nestedScrollEnabled
        showsVerticalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={this.onScroll}
        onTouchStart={this.hold}
        onTouchEnd={this.release}
        onTouchCancel={this.release}
        onScrollBeginDrag={this.hold}
        onScrollEndDrag={this.release}
      >
        {entries.map(({ label }, row) => (
          <Pressable
            key={label}
            role="radio"
            aria-label={label}
            aria-checked={row === this.state.position}
            tabIndex={-1}
            style={styles.entry}
            onPress={() => this.turnTo(row)}
          >
            <PickerItem label={label} />
          </Pressable>
        ))}
      </ScrollView>
    );
  }
}

const styles = StyleSheet.create({
  entries: { paddingVertical: (WHEEL_HEIGHT - WHEEL_ROW) / 2 },
  entry: { height: WHEEL_ROW, justifyContent: "center" },
});
