/*
 * Draws the column of tabs that chooses which page of products the register shows: dashboards
 * first, then categories, then "All". The chosen number comes from the store through `shownPage`,
 * and a press sends a new one back by way of `show`, so the component never keeps the choice
 * itself. Its own state holds only the sorted categories, replaced when their order or membership
 * changes. Mounting asks for the default category.
 */
import { Component, memo } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import type { Category } from "@/records/menu";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { DrawerButton } from "@/ui/buttons/DrawerButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { Afterwards } from "@/ui/layout/Afterwards";
import { useIsNarrow } from "@/ui/layout/windowShape";
import { RADIUS, SPACE } from "@/ui/sizes";
import { MarlText } from "@/ui/text/MarlText";
import { compareSequence } from "@/values/sequence";
import { ALL_PRODUCTS, pageOfDashboard, shownPage } from "./menuPages";

/**
 * The page is the one that can really show: if the chosen category is switched off, "All" lights
 * up although the store still holds the old number.
 */
const pick = ({ menu, register }: RootState) => ({
  categories: menu.categories,
  dashboards: menu.dashboard.data,
  page: shownPage(register.category, menu),
});

type Props = ReturnType<typeof pick> & WithActions;

interface State {
  /** Those shown on the register, in their order. */
  categories: Category[];
}

/** About as many as fit on a tablet. */
const IN_VIEW = 16;

/** The pages of the register, one a tab. */
class RegisterSidebar extends Component<Props, State> {
  /**
   * Empty only until `getDerivedStateFromProps` runs, which is before the first render too, so the
   * tabs are there at once.
   */
  override state: State = { categories: [] };

  /** The tabs change when categories come, go or move. A new name alone waits until the register is shown anew. */
  static getDerivedStateFromProps({ categories }: Props, state: State): State | null {
    // `filter` makes a new array, so sorting it leaves the store's own list as it was.
    const shown = categories.filter((category) => category.POS_ENABLED).sort(compareSequence);
    const isSame =
      shown.length === state.categories.length &&
      shown.every(({ ID, SEQ }, at) => ID === state.categories[at]?.ID && SEQ === state.categories[at]?.SEQ);
    return isSame ? null : { categories: shown };
  }

  override componentDidMount() {
    this.props.actions.showDefaultCategory();
  }

  /** Whoever looks for a page has done with the search, which would hide it. */
  private readonly show = (page: number) => {
    this.props.actions.updateRegisterSearch("");
    this.props.actions.updateRegisterCategory(page);
  };

  override render() {
    const { dashboards, page } = this.props;
    // The page number is both key and answer to a press. Dashboards lie at -10 and below,
    // categories above 0 and "All" at -1, so the keys don't clash.
    const tab = (code: number, label: string) => (
      <RegisterCategory key={code} page={code} label={label} active={code === page} onPress={this.show} />
    );
    // With 20 tabs, 16 go straight into the list and the last 4 through `Afterwards`.
    const tabs = [
      ...dashboards.map(({ ID, NAME }) => tab(pageOfDashboard(ID), NAME)),
      ...this.state.categories.map(({ ID, NAME }) => tab(ID, NAME)),
      tab(ALL_PRODUCTS, "All"),
    ];
    return (
      <View style={styles.column}>
        <View style={styles.menu}>
          <DrawerButton />
        </View>
        <ScrollView showsVerticalScrollIndicator={false} role="tablist" aria-label="Pages">
          {tabs.slice(0, IN_VIEW)}
          <Afterwards>{tabs.slice(IN_VIEW)}</Afterwards>
        </ScrollView>
      </View>
    );
  }
}

interface CategoryProps {
  page: number;
  label: string;
  active: boolean;
  onPress: (page: number) => void;
}

/**
 * `memo` pays off because `show` is one function for the life of the sidebar: when the page
 * changes, only the tab left and the tab entered get new props.
 */
export const RegisterCategory = memo(({ page, label, active, onPress }: CategoryProps) => {
  const isNarrow = useIsNarrow();
  return (
    <Touchable
      role="tab"
      aria-selected={active}
      style={[styles.tab, isNarrow && styles.narrowTab, active && styles.active]}
      onPress={() => onPress(page)}
    >
      <MarlText dm numberOfLines={2} style={[styles.label, isNarrow && styles.small, active && styles.activeLabel]}>
        {label}
      </MarlText>
    </Touchable>
  );
});

/**
 * The share wins in a narrow parent: 22% of 700 is 154, less than 175.
 */
const styles = StyleSheet.create({
  column: { width: 175, maxWidth: "22%" },
  menu: { marginLeft: SPACE.M, marginBottom: SPACE.M, alignItems: "flex-start" },
  tab: {
    minHeight: 48,
    justifyContent: "center",
    marginLeft: SPACE.M,
    paddingVertical: 6,
    paddingHorizontal: SPACE.M,
    borderTopLeftRadius: RADIUS,
    borderBottomLeftRadius: RADIUS,
    backgroundColor: COLORS.NEW_BACKGROUND,
  },
  narrowTab: { paddingHorizontal: SPACE.S },
  active: { backgroundColor: WHITE },
  label: { fontSize: 20, lineHeight: 24, fontWeight: "700", color: WHITE },
  small: { fontSize: 16, lineHeight: 20 },
  activeLabel: { color: COLORS.TEXT_LIGHT_BLACK },
});

export default setupReduxConnection(pick)(RegisterSidebar);
