import { base, getMode, servers } from "./config";

/** Where the pictures of records lie. The demo back office serves them beside the app. */
const host = () =>
  base(
    process.env.EXPO_PUBLIC_PICTURES ??
      (getMode() === "LOCAL" ? `${servers.local()}pictures` : "https://pictures.tavero.example"),
  );

/** The address of a picture by its key; an address stays what it is. */
export const getUrl = (key: string): string => (key.startsWith("http") ? key : host() + key);

/** The address of a record's picture, or of the fallback where it has none. */
export function getObjectImage(record: object, field: string, fallback: string, isLowResolution = false): string {
  const key = (record as Record<string, string | null | undefined>)[field];
  if (key == null) return getUrl(fallback);
  // Only pictures on our own host have a small copy.
  return getUrl(isLowResolution && !key.startsWith("http") ? `LOW_${key}` : key);
}
