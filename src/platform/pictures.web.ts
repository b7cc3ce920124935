import type { DropLeftPictures, DropPicture, ReadPicture } from "./contracts";

export const readPicture: ReadPicture = async (path, _name, type) => {
  const picture = await fetch(path); // an address within the page, such as "blob:..."
  return new Blob([await picture.arrayBuffer()], { type });
};

/** They go with the page. */
export const dropPicture: DropPicture = () => {};
export const dropLeftPictures: DropLeftPictures = () => {};
