import { Directory, File, Paths } from "expo-file-system";
import type { DropLeftPictures, DropPicture, ReadPicture } from "./contracts";

// The system's own Blob can't hold a file; requests take any record that can give its bytes.
export const readPicture: ReadPicture = async (path, name, type) =>
  ({ name, type, bytes: () => new File(path).bytes() }) as unknown as Blob;

export const dropPicture: DropPicture = (path) => drop(new File(path));

/** Of the app's cache. Into the last, earlier versions put the back office's answers, with every PIN. */
const FOLDERS = ["Camera", "ImageManipulator", "ImagePicker", "http-cache"];

export const dropLeftPictures: DropLeftPictures = () => {
  for (const name of FOLDERS) drop(new Directory(Paths.cache, name));
};

function drop(item: File | Directory): void {
  try {
    if (item.exists) item.delete();
  } catch {} // the app's next start tries again
}
