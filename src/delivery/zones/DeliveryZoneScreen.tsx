/*
 * Shows the delivery zones on a map and in a list, and lets the user redraw one at a time. The
 * zone being redrawn is a copy in the state; taps add corners to it, and the store's zones stay as
 * they are until Save sends the copy. While that copy exists the map draws it in place of the
 * stored zone, and the links Save, Reset and Cancel appear. Names and amounts go through the
 * dialog instead, which this screen opens by its ref.
 */
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import type { Point } from "@/platform/map";
import type { DeliveryZone } from "@/records/delivery";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TextLink } from "@/ui/buttons/TextLink";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { Submission } from "@/ui/dialogs/Submission";
import { Reveal } from "@/ui/layout/Reveal";
import { Spinner } from "@/ui/layout/Spinner";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { SPACE, TOUCH } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { DeliveryZoneModal } from "./DeliveryZoneModal";
import { ZoneMap } from "./ZoneMap";
import { isInZone, toShape } from "./zones";

const pick = ({ delivery }: RootState) => ({ zones: delivery.zones });

/** The zones on a map and in a list. The corners of one are drawn by tapping the map. */
class DeliveryZoneScreen extends Component<ReturnType<typeof pick> & WithActions, { zone: DeliveryZone | null }> {
  private readonly dialog = createRef<DeliveryZoneModal>();
  private readonly saving = new Submission(this);

  /** The working copy of the zone that is being redrawn. */
  override state = { zone: null as DeliveryZone | null };

  /**
   * Without an argument the dialog opens empty and creates a zone.
   */
  addZone = () => this.dialog.current?.open();

  /**
   * A tap has two meanings. With no zone in hand it picks one up, and with one in hand it adds a
   * corner.
   */
  onPress = (point: Point) => {
    const { zone } = this.state;
    // The first zone in the list wins where several overlap, and a disabled one counts too. It
    // keeps its corners, so further taps add to them. A tap outside every zone leaves nothing
    // selected.
    if (!zone) return this.redraw(this.props.zones.find((each) => isInZone(point, each)) ?? null);
    // Corners are kept in the order of the taps. Zone and array are both copied, because the zone
    // picked up by a tap is the store's own object.
    this.redraw({ ...zone, POINTS: [...zone.POINTS, { LATITUDE: point.latitude, LONGITUDE: point.longitude }] });
  };

  private redraw(zone: DeliveryZone | null) {
    // While a save is under way, taps, Reset and Cancel change nothing, so the map keeps showing
    // the corners that were sent.
    if (!this.saving.isBusy) this.setState({ zone });
  }

  savePoints = () => {
    // Never null here, as the Save link is rendered only while a zone is being redrawn.
    const zone = this.state.zone!;
    // It would cover nothing, and its addresses would be delivered to at another fee, or not at all.
    if (zone.POINTS.length < 3) {
      // Returning before `run` keeps the working copy: after two taps the user reads this, and can
      // add the third corner without starting over.
      return showAlert("Zone Not Saved", `Tap at least three corners of ${zone.NAME} on the map.`);
    }
    this.saving.run({
      send: () => this.props.actions.drawDeliveryZone(zone),
      // The working copy is given up only on success. After a failure it stays, and Save can be
      // pressed again.
      done: () => this.redraw(null),
      failed: ["Error", "The points of the zone could not be saved."],
    });
  };

  override render() {
    const { zones, actions } = this.props;
    const { zone } = this.state;
    // The copy takes its zone's place by ID, so the corners appear on the map as they are tapped,
    // while the other shapes come from the store.
    return (
      <>
        {zone && <Reveal key={zone.ID} />}
        <ZoneMap shapes={zones.map((each) => toShape(each.ID === zone?.ID ? zone : each))} onPress={this.onPress} />
        <SettingsSection title="Delivery Zoning" description="Advanced Delivery Zoning" style={styles.list}>
          {this.renderZones()}
          <TaveText style={styles.note}>
            After a change, the other registers go by the old zones until tomorrow, or until you restart them.
          </TaveText>
          {zone && (
            <View style={styles.links}>
              <TextLink onPress={this.savePoints}>Save</TextLink>
              <TextLink onPress={() => this.redraw({ ...zone, POINTS: [] })}>Reset</TextLink>
              <TextLink onPress={() => this.redraw(null)}>Cancel</TextLink>
              {this.saving.isBusy && <Spinner size={16} color={COLORS.ACCENT} />}
            </View>
          )}
        </SettingsSection>
        <DeliveryZoneModal ref={this.dialog} actions={actions} />
      </>
    );
  }

  /**
   * Pressing a row opens the dialog for that zone. Edit Points starts the drawing over with no
   * corners, unlike a tap on the map, which keeps the existing ones.
   */
  renderZones() {
    const { zones } = this.props;
    if (zones.length === 0) return <TaveText style={styles.name}>No Zones</TaveText>;
    return zones.map((zone) => (
      <View key={zone.ID} style={styles.row}>
        <Touchable style={styles.zone} onPress={() => this.dialog.current?.open(zone)}>
          <View style={[styles.swatch, { backgroundColor: toShape(zone).fill }]} />
          <TaveText numberOfLines={1} style={[styles.name, zone.ID === this.state.zone?.ID && styles.drawn]}>
            {zone.NAME}
          </TaveText>
        </Touchable>
        <TextLink inRow aria-label={`Edit Points of ${zone.NAME}`} onPress={() => this.redraw({ ...zone, POINTS: [] })}>
          Edit Points
        </TextLink>
      </View>
    ));
  }
}

const styles = StyleSheet.create({
  list: { marginTop: SPACE.L, marginBottom: SPACE.L },
  row: { flexDirection: "row", alignItems: "center", gap: SPACE.L },
  zone: { flex: 1, height: TOUCH, flexDirection: "row", alignItems: "center", gap: SPACE.M },
  swatch: { width: 16, height: 16, borderRadius: 4 },
  name: { flexShrink: 1, fontSize: 18, fontWeight: "400" },
  drawn: { fontWeight: "700" },
  note: { marginTop: SPACE.M, fontSize: 14, fontWeight: "400", color: COLORS.TEXT_LIGHT_GRAY },
  links: { flexDirection: "row", alignItems: "center", gap: SPACE.XXL, marginTop: SPACE.L },
});

/**
 * `pick` passes the zones as a prop, so a change of them in the store renders the map and the list
 * anew.
 */
export default setupReduxConnection(pick)(DeliveryZoneScreen);
