import { type ReactNode, type Ref, useEffect, useImperativeHandle, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useDispatch, useSelector } from "react-redux";
import { getListSlice, isSearching, type ListSliceName } from "@/store/actions/lists/pageList";
import { type RootState, updateSlice } from "@/store/reducer";
import { DrawerButton } from "../buttons/DrawerButton";
import { COLORS, GRAY, WHITE } from "../colors";
import { MaskedInput } from "../fields/MaskedInput";
import { RADIUS, SPACE } from "../sizes";
import { Icon } from "../text/Icon";

interface ActionBarHandle {
  setText(text: string): void;
}

interface Props {
  /** The list that it searches. */
  sliceName: ListSliceName;
  placeholder?: string;
  /** Searches at every letter, not only with the return key. */
  textSearch?: boolean;
  renderRightAccessory?: () => ReactNode;
  ref?: Ref<ActionBarHandle>;
}

/** The search bar of a list, with the way to the side menu. */
export function ActionBar({ sliceName, placeholder, textSearch, renderRightAccessory, ref }: Props) {
  const dispatch = useDispatch();
  const slice = useSelector((state: RootState) => getListSlice(state, sliceName));
  const { search = "", filter } = slice;
  const [text, setText] = useState(search);
  useImperativeHandle(ref, () => ({ setText }), []);

  // Whoever else searches the list shows here; else nothing would tell why it is short, and nothing clear it.
  useEffect(() => setText(search), [search]);
  // "Reset Search" also takes back a text that was typed and never searched for.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new filter is what counts
  useEffect(() => {
    if (!isSearching(slice)) setText(search);
  }, [filter]);

  const searchFor = (wanted: string) => dispatch(updateSlice({ [sliceName]: { search: wanted } }));
  const change = (typed: string) => {
    setText(typed);
    if (textSearch) searchFor(typed);
  };
  const clear = () => {
    setText("");
    searchFor("");
  };

  return (
    <View style={styles.bar}>
      <DrawerButton white />
      <View style={styles.box}>
        <Icon name="search" size={18} color={GRAY} />
        <MaskedInput
          style={styles.input}
          value={text}
          onChangeText={change}
          onSubmitEditing={() => searchFor(text)}
          placeholder={placeholder}
          placeholderTextColor={GRAY}
          aria-label={placeholder ?? "Search"}
          selectTextOnFocus={false}
          returnKeyType="search"
          autoCorrect={false}
          autoCapitalize="none"
        />
        {text ? <Icon name="times" size={18} color={GRAY} label="Clear search" onTouch={clear} /> : null}
      </View>
      {renderRightAccessory?.()}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: "row", gap: SPACE.L, marginBottom: SPACE.L },
  box: {
    flex: 1,
    flexDirection: "row",
    alignItems: "center",
    paddingHorizontal: 20,
    borderRadius: RADIUS,
    backgroundColor: WHITE,
  },
  input: {
    fontSize: 18,
    color: COLORS.TEXT_LIGHT_BLACK,
    flex: 1,
    alignSelf: "stretch",
    marginHorizontal: SPACE.M,
  },
});
