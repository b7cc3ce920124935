/** How the browser's map lays out its layers and looks. The library's own sheet would load with the first page. */
export const mapStyle = `
.leaflet-container { overflow: hidden; background: #E9ECEF; outline: none; touch-action: none; cursor: grab; user-select: none; font: 12px sans-serif }
.leaflet-pane, .leaflet-layer, .leaflet-tile, .leaflet-tile-container, .map-board, .leaflet-pane > svg { position: absolute; left: 0; top: 0 }
.leaflet-tile { visibility: hidden; pointer-events: none }
.leaflet-tile-loaded { visibility: inherit; width: 257px !important; height: 257px !important; mix-blend-mode: darken } /* no gaps, and sharp, at any zoom */
.leaflet-zoom-animated { transform-origin: 0 0 }
.leaflet-pane > svg { pointer-events: none }
.leaflet-tile-pane { z-index: 1 }
.leaflet-map-pane, .leaflet-overlay-pane { z-index: 2 }
.leaflet-marker-pane { z-index: 3 }
.leaflet-top { position: absolute; z-index: 5; pointer-events: none; display: flex; flex-direction: column; align-items: flex-end; gap: 4px }
.leaflet-top.leaflet-left { left: 12px; top: 84px } /* below the buttons of the deliveries */
[data-in-page] .leaflet-top.leaflet-left { top: 12px }
.leaflet-top.leaflet-right { right: 4px; top: 4px; flex-direction: row-reverse; align-items: flex-start; gap: 8px }
.leaflet-control { pointer-events: auto }
.leaflet-control-zoom, .map-callout { border-radius: 8px; overflow: hidden; box-shadow: 0 1px 4px #0004 }
.leaflet-control-zoom a { display: block; width: 44px; font: bold 22px/44px sans-serif; text-align: center; text-decoration: none; color: #212121; background: #FFF }
.leaflet-control-attribution, .leaflet-control-scale-line { box-sizing: border-box; padding: 1px 5px; font-size: 10px; white-space: nowrap; background: #FFFB; color: #333 }
.leaflet-control-attribution:empty { visibility: hidden }
.leaflet-control-scale-line { border: solid #777; border-width: 0 2px 2px }
.map-board { pointer-events: none }
.map-marker { position: absolute; width: 0; height: 0; display: flex; flex-direction: column; justify-content: flex-end; align-items: center; gap: 4px }
.map-marker:hover { z-index: 1 }
.map-marker[data-called=true] { z-index: 2 }
.map-marker button { flex: none; width: max-content; padding: 0; border: 0; outline: none; background: none; cursor: pointer; pointer-events: auto }
.map-marker .map-callout { max-width: 280px; padding: 14px 16px; font: 15px DMSans_700Bold; white-space: nowrap; text-overflow: ellipsis; color: #212121; background: #FFF }
.map-tag { display: block; box-sizing: border-box; width: max-content; max-width: 150px; margin: 0 auto 2px; padding: 0 8px 0 13px; border: 1px solid #D7D6D7; border-radius: 6px; font: 13px/26px DMSans_700Bold; text-overflow: ellipsis; white-space: nowrap; overflow: hidden; color: #212121; background: #FFF }
.map-stem { display: block; width: 2px; margin: auto; background: #808080 }
.map-point { display: block; width: 0; margin: auto; border: solid transparent; border-width: 26px 9px 0 }
`;
