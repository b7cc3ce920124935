import { StyleSheet, View } from "react-native";
import { useDispatch, useSelector } from "react-redux";
import type { RootState } from "@/store/reducer";
import { updateRegisterSearch } from "@/store/slices/register";
import { COLORS, SHADOWS, WHITE } from "@/ui/colors";
import { TextField } from "@/ui/fields/TextField";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";

/** By itself, so that a letter typed draws nothing else. */
export function ProductSearch() {
  const search = useSelector(({ register }: RootState) => register.search);
  const dispatch = useDispatch();
  const change = (text: string) => dispatch(updateRegisterSearch(text));
  return (
    <View style={styles.box}>
      <Icon name="search" size={20} color={COLORS.TEXT_DARK_GRAY} />
      <TextField flex mx={12} size={20} placeholder="Search" value={search} onChange={change} />
      {search !== "" && (
        <Icon
          name="times-circle"
          solid
          size={20}
          color={COLORS.TEXT_DARK_GRAY}
          label="Clear search"
          onTouch={() => change("")}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    flexGrow: 1,
    flexBasis: 200, // on an upright tablet it has a row of its own
    height: 64,
    flexDirection: "row",
    alignItems: "center",
    paddingHorizontal: SPACE.L,
    borderRadius: RADIUS,
    backgroundColor: WHITE,
    boxShadow: SHADOWS.FIELD,
  },
});
