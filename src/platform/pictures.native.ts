import { File } from "expo-file-system";
import type { DropPicture, ReadPicture } from "./contracts";

// The system's own Blob can't hold a file; requests take any record that can give its bytes.
export const readPicture: ReadPicture = async (path, name, type) =>
  ({ name, type, bytes: () => new File(path).bytes() }) as unknown as Blob;

export const dropPicture: DropPicture = (path) => {
  const file = new File(path);
  if (file.exists) file.delete();
};
