import { uploadImage } from "@/backoffice/request";
import type { LocalPicture } from "@/platform/contracts";
import { tell } from "../common/tellFailure";

/** Resolves with what the back office answers. Null: it failed, and the user has been told. */
export const uploadPhoto = <Stored>(path: string, photo: LocalPicture) =>
  new Promise<Stored | null>((resolve) =>
    uploadImage<Stored>(path, photo, (_failure, stored) => {
      if (!stored) tell(["Error Uploading Image", "We have a problem trying to upload your image, please try again."]);
      resolve(stored ?? null);
    }),
  );

/** The address of a punch's photo. Null: there is none, since it was left untaken or didn't arrive. */
export const uploadClockImage = async (photo: LocalPicture | null): Promise<string | null> =>
  (photo && (await uploadPhoto<{ url: string }>("team/timesheet/image", photo))?.url) ?? null;
