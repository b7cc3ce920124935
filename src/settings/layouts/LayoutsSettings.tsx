import { type ComponentRef, useRef } from "react";
import { StyleSheet } from "react-native";
import { useDispatch, useSelector } from "react-redux";
import type { RootState } from "@/store/reducer";
import { updateCartMode } from "@/store/slices/cart";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { plainChoices, toTextChoice } from "@/ui/fields/choices";
import { SettingsChoice } from "@/ui/settings/SettingsChoice";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import DashboardModalV2 from "./DashboardModalV2";
import DashboardSettingsModal from "./DashboardSettingsModal";

export function LayoutsSettings() {
  const dispatch = useDispatch();
  const dashboards = useSelector(({ menu }: RootState) => menu.dashboard.data);
  const categories = useSelector(({ menu }: RootState) => menu.categories);
  const picker = useRef<ComponentRef<typeof DashboardSettingsModal>>(null);
  const editor = useRef<ComponentRef<typeof DashboardModalV2>>(null);
  const pages = [
    { label: "All Products", value: "*" },
    ...dashboards.map((dashboard) => toTextChoice(dashboard, "dash_")),
    ...categories.map((category) => toTextChoice(category, "cat_")),
  ];
  return (
    <SettingsGroup
      label="Register Layouts"
      description="Create product layouts that will display on the POS checkout interface. This allows you to add any products, regardless of category, to the screen for quick select items."
    >
      <SettingsSection
        title="Custom Dashboards"
        description="After a change, the other registers show the old pages until tomorrow, or until you restart them."
      >
        {dashboards.map((dashboard) => (
          <Touchable key={dashboard.ID} style={styles.dashboard} onPress={() => picker.current?.open(dashboard)}>
            <TaveText numberOfLines={1} style={styles.name}>
              {dashboard.NAME}
            </TaveText>
            <Icon name="chevron-right" size={16} color={COLORS.TEXT_DARK_GRAY} />
          </Touchable>
        ))}
        <TaveButton containerStyle={styles.add} onPress={() => editor.current?.open()}>
          Add Custom Dashboard
        </TaveButton>
      </SettingsSection>
      <SettingsSection
        title="NUMBER OF COLUMNS"
        description="Select the number of columns of products you'd like to see on the register."
      >
        <SettingsChoice
          iKey="REGISTER_COLUMNS"
          placeholder="Number of columns"
          choices={columns}
          onSaved={() => dispatch(updateCartMode(false))}
        />
      </SettingsSection>
      <SettingsSection
        title="DEFAULT REGISTER CATEGORY"
        description="Select a category or layout that will be the default selected on the POS checkout screen after every new transaction."
      >
        <SettingsChoice device iKey="DEFAULT_CATEGORY" placeholder="Default category" choices={pages} />
      </SettingsSection>
      <DashboardSettingsModal ref={picker} openEdit={(dashboard) => editor.current?.open(dashboard)} />
      <DashboardModalV2 ref={editor} />
    </SettingsGroup>
  );
}

const columns = plainChoices("4", "5", "6", "7", "31");

const styles = StyleSheet.create({
  dashboard: {
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.L,
    marginBottom: SPACE.M,
    padding: SPACE.L,
    borderRadius: RADIUS,
    backgroundColor: WHITE,
  },
  name: { flex: 1, fontSize: 24, fontWeight: "500" },
  add: { marginTop: SPACE.M },
});
