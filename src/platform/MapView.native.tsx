/*
 * Draws the native map with its tiles, shapes and markers, and reports through `onSettle` only the
 * rests that follow a user's gesture. Gestures set a shared flag, `jumpTo` clears it, and the end
 * of each region change reads it. The flag starts out false, so the map's first rest at `start`
 * goes unreported too.
 */
import { useEffect, useImperativeHandle, useRef, useState } from "react";
import { Platform, StyleSheet, View } from "react-native";
import NativeMap, { Marker, Polygon, Polyline, UrlTile } from "react-native-maps";
import type { MapMarker, MapViewProps } from "./map";

export function MapView(props: MapViewProps) {
  const { ref, start, tiles, markers = [], shapes = [], onSettle, onPress, renderProblem } = props;
  const map = useRef<NativeMap>(null);
  /** The library tells of every rest, and on iOS not who moved the map. */
  const isMovedByHand = useRef(false);
  const noteHand = () => {
    isMovedByHand.current = true;
  };
  // The flag is cleared before the move starts, or the rest that ends this jump would be reported
  // as the user's. After a gesture it stays set until the next jump, so later rests are reported
  // as well.
  useImperativeHandle(ref, () => ({
    jumpTo(region) {
      isMovedByHand.current = false;
      // One millisecond makes the animation a jump.
      map.current?.animateToRegion(region, 1);
    },
  }));

  // Android's map ends the app when it has no key.
  if (Platform.OS === "android" && !process.env.EXPO_PUBLIC_ANDROID_MAPS_KEY) {
    return renderProblem("This build of the app has no key for the map.");
  }
  // The wrapper's touches and the map's own events both set the flag; a double press zooms without
  // any drag, so it counts by itself. A shape needs three points to be an area: two make a line,
  // and none draws nothing.
  return (
    <View style={StyleSheet.absoluteFill} onTouchMove={noteHand}>
      <NativeMap
        ref={map}
        style={StyleSheet.absoluteFill}
        initialRegion={start}
        moveOnMarkerPress={false}
        toolbarEnabled={false}
        onPanDrag={noteHand}
        onDoublePress={noteHand}
        onRegionChangeComplete={(region) => isMovedByHand.current && onSettle?.(region)}
        onPress={({ nativeEvent }) => nativeEvent.action !== "marker-press" && onPress?.(nativeEvent.coordinate)}
      >
        {tiles && <UrlTile urlTemplate={tiles} maximumZ={19} shouldReplaceMapContent zIndex={-1} />}
        {shapes.map(({ id, points, stroke, fill }) =>
          points.length >= 3 ? (
            <Polygon key={id} coordinates={points} strokeColor={stroke} strokeWidth={1} fillColor={fill} />
          ) : (
            points.length > 0 && <Polyline key={id} coordinates={points} strokeColor={stroke} strokeWidth={1} />
          ),
        )}
        {markers.map((marker) => (
          <StillMarker key={`${marker.id} ${marker.label} ${marker.look}`} {...marker} />
        ))}
      </NativeMap>
    </View>
  );
}

/** A marker that follows its view is pictured anew at every frame: this one does so only until the view is laid out. */
function StillMarker({ at, label, view, callout, onPress, onCalloutPress }: MapMarker) {
  // The marker's key holds its ID, label and look, so a change to any of them mounts a new one.
  // This is true again then, and the new view gets pictured; a change to `view` alone may not show
  // after the half second.
  const [isNew, setNew] = useState(true);
  useEffect(() => {
    const timer = setTimeout(() => setNew(false), 500);
    return () => clearTimeout(timer);
  }, []);
  return (
    <Marker
      coordinate={at}
      title={callout}
      accessibilityLabel={label}
      tracksViewChanges={isNew}
      stopPropagation
      onPress={() => onPress?.()}
      onCalloutPress={() => onCalloutPress?.()}
    >
      {view}
    </Marker>
  );
}
