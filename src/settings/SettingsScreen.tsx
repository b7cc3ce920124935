/*
 * Shows the settings menu beside the page chosen in it, and holds that page back until the visit
 * is admitted. A visit starts at mount or focus and ends at blur: the start opens the PIN modal
 * or, without a PIN, admits at once, and the end takes the admission back. The menu goes into the
 * `settings` slice on mount, the sidebar and the page content both name that slice, and `pick`
 * brings the selected entry back as a prop. Logging out is a separate path, which asks in the
 * confirm modal first.
 */
import type { NavigationProp } from "@react-navigation/native";
import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { executeForceLogout } from "@/access/leaveRegister";
import { leaveScreen } from "@/access/leaveScreen";
import type { DrawerRoutes } from "@/records/routes";
import { settingText } from "@/records/settings";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { COLORS } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { EmptyPane } from "@/ui/lists/EmptyPane";
import { PageContent } from "@/ui/lists/PageContent";
import { Sidebar } from "@/ui/lists/Sidebar";
import { SideHeader } from "@/ui/lists/SideHeader";
import { TaveText } from "@/ui/text/TaveText";
import { type MenuItem, menu, pageOf } from "./menu";
import SettingsPinModal from "./SettingsPinModal";

/**
 * Hands on whether a PIN is set, not the PIN itself, so this component has nothing to compare an
 * entry with; that is left to the PIN modal.
 */
const pick = ({ shop, settings }: RootState) => ({
  hasPin: settingText(shop.settings.SETTINGS_PIN) !== "",
  selected: settings.selected,
});

interface Props extends ReturnType<typeof pick>, WithActions {
  navigation: NavigationProp<DrawerRoutes>;
}

/** The menu of the settings beside the chosen page. A page is there only during a visit, and once the PIN is given. */
class SettingsScreen extends Component<Props, { isAdmitted: boolean }> {
  private readonly pin = createRef<ComponentRef<typeof SettingsPinModal>>();
  private readonly confirm = createRef<ConfirmModal>();
  /**
   * Kept out of the state because it must change at once: two calls of `checkPinProtection` in a
   * row have to see each other's result, and nothing drawn depends on it.
   */
  private isVisited = false;
  private subscriptions: (() => void)[] = [];

  override state = { isAdmitted: false };

  override componentDidMount() {
    const { actions, navigation } = this.props;
    actions.updateSlice({ settings: { data: menu } });
    // The refs are attached by now, so the PIN modal can be opened from here. Whichever comes
    // first, this call or the first focus event, starts the visit, and the other one returns at
    // the flag.
    this.checkPinProtection();
    this.subscriptions = [
      navigation.addListener("focus", this.checkPinProtection),
      navigation.addListener("blur", this.endVisit),
    ];
  }

  override componentWillUnmount() {
    for (const unsubscribe of this.subscriptions) unsubscribe();
  }

  checkPinProtection = () => {
    if (this.isVisited) return; // the first showing is also told as a focus
    this.isVisited = true;
    // With a PIN, `isAdmitted` stays false until the modal's `onSuccess` calls `admit`. The prop
    // is read only at the start of a visit, so a PIN saved during one doesn't take back the
    // admission already given.
    if (this.props.hasPin) this.pin.current?.open();
    else this.admit();
  };

  logout = async () => {
    const question = `Are you sure you want to log out?${await this.props.actions.describeLogout()}`;
    if (!this.isVisited) return; // on a slow line, a cashier may be selling by now
    // Anything but a truthy answer keeps the session, including the undefined that comes when no
    // modal is mounted.
    if (await this.confirm.current?.open("Log out", question)) executeForceLogout();
  };

  private readonly admit = () => this.setState({ isAdmitted: true });

  /**
   * Both have to be reset: the flag so that the next focus checks again, the state so that the
   * page is withheld until that check has passed.
   */
  private readonly endVisit = () => {
    this.isVisited = false;
    this.setState({ isAdmitted: false });
  };

  override render() {
    return (
      <BackgroundScreen sides>
        <Sidebar<MenuItem>
          sliceName="settings"
          section
          data={menu}
          header={this.renderHeader()}
          renderHeader={({ title }) => <TaveText style={styles.section}>{title}</TaveText>}
          renderItem={({ name }, color) => <TaveText style={[styles.item, { color }]}>{name}</TaveText>}
        />
        <PageContent<MenuItem>
          key={this.props.selected} // each page begins at its top
          sliceName="settings"
          section
          scrollEnabled
          isValidating={!this.state.isAdmitted}
          renderElement={renderPage}
          renderEmpty={renderPlaceholder}
        />
        {this.props.hasPin && this.state.isAdmitted && <UntilLock end={leaveScreen} />}
        <SettingsPinModal ref={this.pin} navigation={this.props.navigation} onSuccess={this.admit} />
        <ConfirmModal ref={this.confirm} hideLogo />
      </BackgroundScreen>
    );
  }

  private renderHeader() {
    return (
      <View>
        <SideHeader title="Settings" />
        <SquareButton
          icon="sign-out-alt"
          label="Log out"
          white
          iconSize={20}
          containerStyle={styles.logout}
          onPress={this.logout}
        />
      </View>
    );
  }
}

/**
 * An ID for which `pageOf` has no page draws nothing. The local name needs its capital, since JSX
 * takes a lower-case tag for a built-in element.
 */
function renderPage({ ID }: MenuItem) {
  const Page = pageOf(ID);
  return Page && <Page />;
}

const renderPlaceholder = () => (
  <EmptyPane
    title="Configure Settings"
    text="Customize tavero to fit your workflow."
    picture={require("../../assets/images/landing/all.png")}
  />
);

const styles = StyleSheet.create({
  logout: { position: "absolute", right: 0, top: 0 },
  section: { fontSize: 16, color: COLORS.TEXT_DARK_GRAY },
  item: { fontSize: 20, fontWeight: "500" },
});

export default setupReduxConnection(pick)(SettingsScreen);
