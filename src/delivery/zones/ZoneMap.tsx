import { StyleSheet, View } from "react-native";
import { useSelector } from "react-redux";
import { MapView } from "@/platform/MapView";
import type { MapViewProps, Point } from "@/platform/map";
import type { RootState } from "@/store/reducer";
import { COLORS } from "@/ui/colors";
import { Center } from "@/ui/layout/Center";
import { Icon } from "@/ui/text/Icon";
import { MarlText } from "@/ui/text/MarlText";
import { toRegion, toShape } from "./zones";

interface Props extends Pick<MapViewProps, "shapes" | "onPress"> {
  /** An address to mark. */
  pin?: Point | null;
  /** What a press on the pin shows. */
  callout?: string;
}

/** The country around the location with its zones: the enabled ones, unless it is given other shapes. */
export function ZoneMap({ pin, callout, shapes, onPress }: Props) {
  const location = useSelector(({ shop }: RootState) => shop.location);
  const zones = useSelector(({ delivery }: RootState) => delivery.zones);
  const view = <Icon name="map-marker" size={40} color={COLORS.RED} />;
  return (
    <View style={styles.frame}>
      <MapView
        start={toRegion(location)}
        shapes={shapes ?? zones.filter(({ ENABLED }) => ENABLED).map(toShape)}
        markers={pin ? [{ id: "pin", at: pin, label: "Delivery address", view, callout }] : []}
        onPress={onPress}
        renderProblem={renderMapProblem}
      />
    </View>
  );
}

export const renderMapProblem = (text: string) => (
  <Center flex={1}>
    <MarlText>{text}</MarlText>
  </Center>
);

const styles = StyleSheet.create({ frame: { height: 400, borderRadius: 8, overflow: "hidden" } });
