import type { PictureProps } from "./contracts";

/** The browser loads and fits it by itself: a page of tiles shows much sooner than with React Native's element. */
export const Picture = ({ uri, width, height, onLoad, onError }: PictureProps) => (
  <img
    key={uri}
    // Before the address: a page of tiles shows before its pictures are asked for. Who waits for one may draw out of sight.
    loading={onLoad ? "eager" : "lazy"}
    src={uri}
    alt=""
    draggable={false}
    onLoad={onLoad}
    onError={({ currentTarget }) => {
      currentTarget.style.visibility = "hidden"; // offline: not with the browser's sign for a broken one
      onError?.();
    }}
    style={{ width, height, objectFit: "contain" }}
  />
);
