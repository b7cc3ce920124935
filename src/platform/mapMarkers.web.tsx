// The markers of the browser's map. The library's own would each be a layer for the browser and a portal for React,
// which takes seconds for some hundred. These all stand on one board, and a move of the map moves only that.
import type * as Leaflet from "leaflet";
import { memo, useEffect, useState } from "react";
import { createPortal } from "react-dom";
import type { MapMarker, Point } from "./map";

export interface Board {
  element: HTMLElement;
  /** Where a point lies on it, at any zoom. */
  place: (point: Point) => { left: string; top: string };
}

/** The board is as large as one dot of the whole world's tile has become: what stands on it follows a zoom by itself. */
export function openBoard(map: Leaflet.Map): Board {
  const element = Object.assign(document.createElement("div"), { className: "map-board" });
  const corner = map.getCenter();
  const follow = () => {
    const { x, y } = map.latLngToLayerPoint(corner);
    const size = map.getZoomScale(map.getZoom(), 0);
    element.style.cssText = `transform: translate3d(${x}px, ${y}px, 0); width: ${size}px; height: ${size}px`;
  };
  follow();
  map.on("zoom viewreset", follow).getPanes().markerPane.append(element);
  const origin = map.project(corner, 0);
  return {
    element,
    place({ latitude, longitude }) {
      const { x, y } = map.project([latitude, longitude], 0).subtract(origin);
      return { left: `${x * 100}%`, top: `${y * 100}%` };
    },
  };
}

/** Taps come from the map, which knows them from drags. */
export const findMarkerID = (tap: Leaflet.LeafletMouseEvent) => around(tap, ".map-marker")?.dataset.id;

const around = ({ originalEvent }: Leaflet.LeafletMouseEvent, selector: string) =>
  (originalEvent.target as Element).closest<HTMLElement>(selector);

export function Markers({ map, board, markers }: { map: Leaflet.Map; board: Board; markers: MapMarker[] }) {
  /** The one that shows its callout. */
  const [called, setCalled] = useState<string>();
  useEffect(() => {
    const press = (tap: Leaflet.LeafletMouseEvent) => {
      const tapped = findMarkerID(tap);
      const marker = markers.find(({ id }) => id === tapped);
      const isOnCallout = around(tap, ".map-callout");
      setCalled(isOnCallout ? undefined : tapped);
      (isOnCallout ? marker?.onCalloutPress : marker?.onPress)?.();
    };
    map.on("click", press);
    return () => void map.off("click", press);
  }, [map, markers]);

  const northFirst = [...markers].sort((a, b) => b.at.latitude - a.at.latitude);
  return createPortal(
    northFirst.map((marker) => (
      <Marker key={marker.id} board={board} marker={marker} callout={marker.id === called ? marker.callout : ""} />
    )),
    board.element,
  );
}

const Marker = memo(
  ({ board, marker: { id, at, label, view }, callout }: { board: Board; marker: MapMarker; callout?: string }) => (
    <div className="map-marker" data-id={id} data-called={Boolean(callout)} style={board.place(at)}>
      {callout ? (
        <button type="button" className="map-callout">
          {callout}
        </button>
      ) : null}
      <button type="button" aria-label={label} tabIndex={-1}>
        {view}
      </button>
    </div>
  ),
  ({ marker: before, callout }, { marker: now, ...props }) =>
    callout === props.callout &&
    before.label === now.label &&
    before.look === now.look &&
    before.at.latitude === now.at.latitude &&
    before.at.longitude === now.at.longitude,
);
