/*
 * Shows one value as a row of wheels and reports a new one when a wheel settles. `pickerKind`
 * supplies the wheels for the given options, with `positionOf` turning the value into a row on
 * each wheel and `read` turning all rows back into a value. The positions are held here, outside
 * the state, and the parent keeps the value.
 */
import { Component } from "react";
import { StyleSheet, View } from "react-native";
import { PILL_WHITE } from "../colors";
import { Row } from "../layout/Row";
import { type PickerOptions, pickerKind } from "./pickerWheels";
import { WHEEL_HEIGHT, WHEEL_ROW, Wheel } from "./Wheel";

interface PickerProps extends PickerOptions {
  value?: unknown;
  /** Hears the new value each time a wheel comes to rest. */
  onChange?: (value: unknown) => void;
}

/** Up to four wheels side by side that show one value. */
export class Picker extends Component<PickerProps> {
  /**
   * Worked out once, when the picker is created. A later `value` doesn't change these positions,
   * so the wheels keep to what was turned.
   */
  private positions = this.kind.wheels.map((wheel) => wheel.positionOf(this.props.value));

  private get kind() {
    return pickerKind(this.props);
  }

  private onSettle(wheel: number, position: number) {
    // Makes a copy with one place changed: from [2, 5], wheel 1 settling on 7 gives [2, 7]. It has
    // to come before `read`, which needs the new row along with those of the other wheels.
    this.positions = this.positions.with(wheel, position);
    this.props.onChange?.(this.kind.read(this.positions, this.props.value));
  }

  override render() {
    const { wheels } = this.kind;
    return (
      <Row height={WHEEL_HEIGHT} overflow="hidden">
        {wheels.map(({ name, entries, weight = 1 }, index) => (
          <View key={name} style={{ flex: weight }}>
            <View
              style={[styles.band, index === 0 && styles.leftEnd, index === wheels.length - 1 && styles.rightEnd]}
            />
            <Wheel
              name={name}
              entries={entries}
              position={this.positions[index] ?? 0}
              onSettle={(position) => this.onSettle(index, position)}
            />
          </View>
        ))}
      </Row>
    );
  }
}

const styles = StyleSheet.create({
  // The parts of all wheels join into one band.
  band: {
    position: "absolute",
    top: (WHEEL_HEIGHT - WHEEL_ROW) / 2,
    left: 0,
    right: 0,
    height: WHEEL_ROW,
    backgroundColor: PILL_WHITE,
  },
  leftEnd: { borderTopLeftRadius: 16, borderBottomLeftRadius: 16 },
  rightEnd: { borderTopRightRadius: 16, borderBottomRightRadius: 16 },
});
