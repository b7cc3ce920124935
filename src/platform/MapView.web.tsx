import type * as Leaflet from "leaflet";
import { memo, type RefObject, useImperativeHandle, useLayoutEffect, useMemo, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { isEqual } from "@/values/isEqual";
import type { MapHandle, MapShape, MapViewProps, Region } from "./map";
import { type Board, findMarkerID, Markers, openBoard } from "./mapMarkers.web";
import { mapStyle } from "./mapStyle";

interface Shown extends MapHandle {
  L: typeof Leaflet;
  map: Leaflet.Map;
  board: Board;
}

type Latest = RefObject<MapViewProps>;

export function MapView(props: MapViewProps) {
  const { ref, markers = [], shapes = [], renderProblem } = props;
  const frame = useRef<HTMLElement>(null);
  const latest = useRef(props);
  latest.current = props;
  const [shown, setShown] = useState<Shown | "failed">();
  useImperativeHandle(ref, () => ({ jumpTo: (region) => shown !== "failed" && shown?.jumpTo(region) }));

  const hasFailed = shown === "failed";
  // Asked for at once: it is on its way while the rest of the screen is drawn.
  const library = useMemo(() => (hasFailed ? null : import("leaflet")), [hasFailed]);
  useLayoutEffect(() => {
    let isOver = false;
    let close: (() => void) | undefined;
    library?.then(
      (L) => {
        // At once, or the browser paints the map without its markers first.
        if (!isOver) close = openMap(L, frame.current!, latest, (map) => flushSync(() => setShown(map)));
      },
      () => setShown("failed"),
    );
    return () => {
      isOver = true;
      close?.();
    };
  }, [library]);

  if (hasFailed)
    return renderProblem("The map could not be loaded. Please check the connection.", () => setShown(undefined));
  return (
    <>
      <style href="map" precedence="default">
        {mapStyle}
      </style>
      <section
        ref={frame}
        aria-label="Map"
        data-in-page={props.isInPage}
        style={{ position: "absolute", inset: 0, zIndex: 0 }}
      />
      {shown && shapes.map((shape) => <Shape key={shape.id} shown={shown} shape={shape} />)}
      {shown && <Markers map={shown.map} board={shown.board} markers={markers} />}
    </>
  );
}

const TILES = process.env.EXPO_PUBLIC_MAP_TILES ?? "https://tile.openstreetmap.org/{z}/{x}/{y}.png";
const CREDIT =
  process.env.EXPO_PUBLIC_MAP_CREDIT ??
  '© <a href="https://www.openstreetmap.org/copyright" target="_blank">OpenStreetMap</a> contributors';

/** Returns the map's end. */
function openMap(L: typeof Leaflet, frame: HTMLElement, latest: Latest, onShown: (shown: Shown) => void) {
  const { tiles, isInPage } = latest.current;
  const map = L.map(frame, {
    scrollWheelZoom: !isInPage,
    zoomControl: false,
    zoomSnap: 0, // so that it shows a region as large as it is asked to
    fadeAnimation: false,
    zoomAnimation: false,
    trackResize: false, // `sizes` below does: this would still tell of it when the map is gone
  });
  map.attributionControl.setPrefix(false).setPosition("topright");
  L.tileLayer(tiles ?? TILES, { attribution: tiles ? "" : CREDIT, maxZoom: 19 }).addTo(map); // one that fails stays hidden
  L.control.zoom({ position: "topleft" }).addTo(map);
  L.control.scale({ metric: false, position: "topright" }).addTo(map);

  let isOwnMove = false;
  const quietly = (move: () => void) => {
    isOwnMove = true;
    move();
    isOwnMove = false;
  };
  const jumpTo = (region: Region) => {
    const [shown, fitting] = [map.getZoom(), map.getBoundsZoom(toBounds(region))];
    // It is a hair larger for each street further north, and a new zoom draws all markers and tiles anew.
    const zoom = Math.abs(fitting - shown) < 0.01 ? shown : fitting;
    quietly(() => map.setView([region.latitude, region.longitude], zoom, { animate: false }));
  };
  map.on("moveend", () => isOwnMove || latest.current.onSettle?.(toRegion(map)));
  map.on("click", (tap) => {
    if (!findMarkerID(tap)) latest.current.onPress?.({ latitude: tap.latlng.lat, longitude: tap.latlng.lng });
  });
  if (latest.current.onPress) map.doubleClickZoom.disable(); // two quick taps are two points

  // How far to zoom depends on the size, and a hidden map has none.
  let isPlaced = false;
  const fit = () => {
    if (!frame.clientWidth || !frame.clientHeight) return;
    if (isPlaced) return quietly(() => map.invalidateSize());
    isPlaced = true;
    jumpTo(latest.current.start);
    onShown({ L, map, jumpTo, board: openBoard(map) });
  };
  fit(); // at once, so that the markers come with the map: the observer waits for a frame
  const sizes = new ResizeObserver(fit);
  sizes.observe(frame);
  return () => {
    sizes.disconnect();
    map.remove();
  };
}

function toBounds({ latitude, longitude, latitudeDelta, longitudeDelta }: Region): Leaflet.LatLngBoundsLiteral {
  return [
    [latitude - latitudeDelta / 2, longitude - longitudeDelta / 2],
    [latitude + latitudeDelta / 2, longitude + longitudeDelta / 2],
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
