import type * as Leaflet from "leaflet";
import { memo, type RefObject, useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from "react";
import { createPortal } from "react-dom";
import { isEqual } from "@/values/isEqual";
import type { MapHandle, MapMarker, MapShape, MapViewProps, Point, Region } from "./map";
import { mapStyle } from "./mapStyle";

interface Shown extends MapHandle {
  L: typeof Leaflet;
  map: Leaflet.Map;
}

type Latest = RefObject<MapViewProps>;

export function MapView(props: MapViewProps) {
  const { ref, markers = [], shapes = [], renderProblem } = props;
  const frame = useRef<HTMLElement>(null);
  const latest = useRef(props);
  latest.current = props;
  const [shown, setShown] = useState<Shown | "failed">();
  useImperativeHandle(ref, () => ({ jumpTo: (region) => shown !== "failed" && shown?.jumpTo(region) }));

  useEffect(() => {
    let isOver = false;
    let close: (() => void) | undefined;
    import("leaflet").then(
      (L) => {
        if (!isOver) close = openMap(L, frame.current!, latest, setShown);
      },
      () => setShown("failed"),
    );
    return () => {
      isOver = true;
      close?.();
    };
  }, []);

  if (shown === "failed") return renderProblem("The map could not be loaded. Please check the connection.");
  return (
    <>
      <style href="map" precedence="default">
        {mapStyle}
      </style>
      <section ref={frame} aria-label="Map" style={{ position: "absolute", inset: 0, zIndex: 0 }} />
      {shown && shapes.map((shape) => <Shape key={shape.id} shown={shown} shape={shape} />)}
      {shown &&
        markers.map(({ id, at, label, look, view }) => (
          <Marker key={id} {...{ shown, latest, id, label, look, view }} {...at} />
        ))}
    </>
  );
}

const TILES = process.env.EXPO_PUBLIC_MAP_TILES ?? "https://tile.openstreetmap.org/{z}/{x}/{y}.png";
const CREDIT =
  process.env.EXPO_PUBLIC_MAP_CREDIT ??
  '© <a href="https://www.openstreetmap.org/copyright" target="_blank">OpenStreetMap</a> contributors';

/** Returns the map's end. */
function openMap(L: typeof Leaflet, frame: HTMLElement, latest: Latest, onShown: (shown: Shown) => void) {
  const map = L.map(frame, { zoomControl: false, zoomSnap: 0.25, fadeAnimation: false, zoomAnimation: false });
  map.attributionControl.setPrefix(false).setPosition("topright");
  L.tileLayer(TILES, { attribution: CREDIT, maxZoom: 19 }).addTo(map); // one that fails stays hidden
  L.control.zoom({ position: "topleft" }).addTo(map);
  L.control.scale({ metric: false, position: "topright" }).addTo(map);

  let isOwnMove = false;
  const quietly = (move: () => void) => {
    isOwnMove = true;
    move();
    isOwnMove = false;
  };
  const jumpTo = (region: Region) => quietly(() => map.fitBounds(toBounds(region), { animate: false }));
  map.on("moveend", () => isOwnMove || latest.current.onSettle?.(toRegion(map)));
  map.on("click", ({ latlng }) => latest.current.onPress?.({ latitude: latlng.lat, longitude: latlng.lng }));
  if (latest.current.onPress) map.doubleClickZoom.disable(); // two quick taps are two points

  // How far to zoom depends on the size, and a hidden map has none.
  let isPlaced = false;
  const sizes = new ResizeObserver(() => {
    if (!frame.clientWidth || !frame.clientHeight) return;
    if (isPlaced) return quietly(() => map.invalidateSize());
    isPlaced = true;
    jumpTo(latest.current.start);
    onShown({ L, map, jumpTo });
  });
  sizes.observe(frame);
  return () => {
    sizes.disconnect();
    map.remove();
  };
}

/** A little less than all, so that a region which the map has told comes back at the same zoom. */
function toBounds({ latitude, longitude, latitudeDelta, longitudeDelta }: Region): Leaflet.LatLngBoundsLiteral {
  const [up, across] = [latitudeDelta * 0.49, longitudeDelta * 0.49];
  return [
    [latitude - up, longitude - across],
    [latitude + up, longitude + across],
  ];
}

function toRegion(map: Leaflet.Map): Region {
  const [{ lat, lng }, bounds] = [map.getCenter(), map.getBounds()];
  const latitudeDelta = bounds.getNorth() - bounds.getSouth();
  return { latitude: lat, longitude: lng, latitudeDelta, longitudeDelta: bounds.getEast() - bounds.getWest() };
}

const Shape = memo(
  function Shape({ shown: { L, map }, shape }: { shown: Shown; shape: MapShape }) {
    useLayoutEffect(() => {
      const points = shape.points.map(({ latitude, longitude }) => L.latLng(latitude, longitude));
      const look = { color: shape.stroke, weight: 1, interactive: false };
      // A line of one point would show nothing: its corners are marked.
      const layer =
        points.length >= 3
          ? L.polygon(points, { ...look, fillColor: shape.fill, fillOpacity: 1 })
          : L.layerGroup([L.polyline(points, look), ...points.map((at) => L.circleMarker(at, { ...look, radius: 3 }))]);
      layer.addTo(map);
      return () => void layer.remove();
    }, [L, map, shape]);
    return null;
  },
  (before, now) => isEqual(before.shape, now.shape),
);

type MarkerProps = Point & Pick<MapMarker, "id" | "label" | "look" | "view"> & { shown: Shown; latest: Latest };

const Marker = memo(
  function Marker({ shown: { L, map }, latest, id, latitude, longitude, label, view }: MarkerProps) {
    const [holder] = useState(() => document.createElement("div"));
    useLayoutEffect(() => {
      const find = () => latest.current.markers?.find((marker) => marker.id === id);
      const icon = L.divIcon({ html: holder, className: "map-marker", iconSize: [0, 0] });
      const marker = L.marker([latitude, longitude], { icon, keyboard: false, riseOnHover: true }).addTo(map);
      let popup: Leaflet.Popup | undefined;
      marker.on("click", () => {
        const { callout, onPress } = find() ?? {};
        onPress?.();
        if (!callout) return;
        const button = Object.assign(document.createElement("button"), { textContent: callout }); // never as HTML
        button.onclick = () => {
          popup?.remove();
          find()?.onCalloutPress?.();
        };
        const options = { closeButton: false, autoPan: false, offset: L.point(0, -holder.offsetHeight - 4) };
        popup = L.popup(marker.getLatLng(), { ...options, content: button }).openOn(map);
      });
      return () => {
        popup?.remove();
        marker.remove();
      };
    }, [L, map, latest, holder, id, latitude, longitude]);
    return createPortal(
      <button type="button" aria-label={label} tabIndex={-1}>
        {view}
      </button>,
      holder,
    );
  },
  (before, now) => (["label", "look", "latitude", "longitude"] as const).every((key) => before[key] === now[key]),
);
