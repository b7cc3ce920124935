/*
 * Draws a map framed for a page, starting at the shop's location, with zones as shapes and at most
 * one marked address. Shapes and presses come from the caller if it wants to control them;
 * otherwise the store's enabled zones are drawn. Stored places pass through the helpers of
 * `zones`, which turn their degrees into numbers.
 */
import { StyleSheet, View } from "react-native";
import { useSelector } from "react-redux";
import { getTownTiles } from "@/backoffice/config";
import { MapView } from "@/platform/MapView";
import type { MapViewProps } from "@/platform/map";
import type { RootState } from "@/store/reducer";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS, WHITE } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { MarlText } from "@/ui/text/MarlText";
import { type Place, toPoint, toRegion, toShape } from "./zones";

interface Props extends Pick<MapViewProps, "shapes" | "onPress"> {
  /** An address to mark. */
  pin?: Place | null;
  /** What a press on the pin shows. */
  callout?: string;
  /** What stands over the pin without a press. */
  name?: string;
}

/** The country around the location with its zones: the enabled ones, unless it is given other shapes. */
export function ZoneMap({ pin, callout, name, shapes, onPress }: Props) {
  const location = useSelector(({ shop }: RootState) => shop.location);
  // Only a fallback: shapes from the caller win, even an empty list, which draws no zone at all.
  const zones = useSelector(({ delivery }: RootState) => delivery.zones);
  // The test is for undefined and not for falsy, so an empty name still gets the two-layered pin,
  // only without a label above it.
  const view = name === undefined ? <Icon name="map-marker" size={40} color={COLORS.RED} /> : <NamedPin name={name} />;
  return (
    <View style={styles.frame}>
      <MapView
        isInPage
        start={toRegion(location)}
        tiles={getTownTiles()}
        shapes={shapes ?? zones.filter(({ ENABLED }) => ENABLED).map(toShape)}
        markers={pin ? [{ id: "pin", at: toPoint(pin), label: "Delivery address", view, look: name, callout }] : []}
        onPress={onPress}
        renderProblem={renderMapProblem}
      />
    </View>
  );
}

/**
 * The smaller glyph is positioned absolutely over the larger one, which shows around it as the
 * rim. The order matters, since the later icon is painted on top.
 */
const NamedPin = ({ name }: { name: string }) => (
  <View style={styles.pin}>
    {name ? (
      <MarlText dm numberOfLines={1} style={styles.name}>
        {name}
      </MarlText>
    ) : null}
    <View>
      {/* A rim, since its zone may have the same colour. */}
      <Icon name="map-marker" size={44} color={COLORS.NEW_BACKGROUND} />
      <Icon name="map-marker-alt" size={38} color={COLORS.TAVE_MAIN} style={styles.glyph} />
    </View>
  </View>
);

/**
 * The button appears only when the map passes a `retry`; otherwise the text stands alone.
 */
export const renderMapProblem = (text: string, retry?: () => void) => (
  <View style={styles.problem}>
    <MarlText>{text}</MarlText>
    {retry && <TaveButton onPress={retry}>Try Again</TaveButton>}
  </View>
);

const styles = StyleSheet.create({
  frame: { height: 400, borderRadius: 8, overflow: "hidden" },
  problem: { flex: 1, alignItems: "center", justifyContent: "center", gap: SPACE.XL },
  pin: { alignItems: "center", gap: 4 },
  name: {
    maxWidth: 150,
    paddingVertical: 4,
    paddingHorizontal: 8,
    borderRadius: 6,
    fontWeight: "700",
    backgroundColor: WHITE,
  },
  glyph: { position: "absolute", inset: 0, bottom: 2 },
});
