/*
 * A search box that keeps the typed text in its own state and passes it on to its owner. Typing
 * updates the box at once and the owner in a transition, while clearing does both directly.
 */
import { PureComponent, startTransition } from "react";
import { StyleSheet, View } from "react-native";
import { COLORS, GRAY } from "@/ui/colors";
import { TextField } from "@/ui/fields/TextField";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";

/** Keeps its own text, so that a letter shows before the menu follows it. */
export class KioskSearch extends PureComponent<{ onChange: (search: string) => void }, { text: string }> {
  override state = { text: "" };

  /**
   * Public because the menu also calls it through a ref when a category is chosen.
   */
  readonly clear = () => {
    this.setState({ text: "" });
    this.props.onChange("");
  };

  private readonly type = (text: string) => {
    this.setState({ text });
    // As a transition, the owner's redraw gives way to further typing: when "te" follows "t"
    // quickly, the work for "t" can be dropped. The text above must stay outside it, or the field
    // would lag behind the keys.
    startTransition(() => this.props.onChange(text));
  };

  override render() {
    const { text } = this.state;
    return (
      <View style={styles.box}>
        <Icon name="search" size={20} color={GRAY} />
        <TextField flex mx={SPACE.M} size={20} placeholder="Search" correct={false} value={text} onChange={this.type} />
        {text !== "" && (
          <Icon name="times-circle" solid size={22} color={GRAY} label="Clear search" onTouch={this.clear} />
        )}
      </View>
    );
  }
}

const styles = StyleSheet.create({
  box: {
    flex: 2,
    flexDirection: "row",
    alignItems: "center",
    paddingHorizontal: SPACE.L,
    borderRadius: RADIUS,
    backgroundColor: COLORS.BACKGROUND,
  },
});
