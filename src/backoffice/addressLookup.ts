// Street addresses come from the web services of a maps platform, which know nothing of the back office's headers.
import type { Address } from "@/records/customers";
import { base, getMode, servers } from "./config";

export interface Suggestion {
  place_id: string;
  /** The whole address. */
  description: string;
}

interface Component {
  long: string;
  short: string;
}

/** A place, and the parts of its address by their kinds. It has other kinds, too, and may lack any of these. */
export interface GeocodedAddress {
  latitude: number;
  longitude: number;
  street_number?: Component;
  route?: Component;
  locality?: Component;
  administrative_area_level_1?: Component;
  postal_code?: Component;
}

/** Whether this build knows where to ask. */
export const canLookUpAddresses = (): boolean => getService() !== null;

/** The addresses that a typed text may be the beginning of. */
export async function getAutoComplete(text: string): Promise<Suggestion[]> {
  const { predictions } = await ask<{ predictions?: Suggestion[] }>("place/autocomplete", (key) => ({
    types: "address",
    key,
    input: text,
  }));
  return predictions ?? [];
}

interface Result {
  geometry: { location: { lat: number; lng: number } };
  address_components: { long_name: string; short_name: string; types: string[] }[];
}

/** Null when the service finds nothing, or nobody answers. */
export const findPlace = ({ LINE_ONE, CITY, STATE, ZIPCODE }: Address): Promise<GeocodedAddress | null> =>
  getAddress([LINE_ONE, CITY, STATE, ZIPCODE].filter(Boolean).join(", ")).catch(() => null);

/** Null when the service finds nothing. */
export async function getAddress(text: string): Promise<GeocodedAddress | null> {
  const { results } = await ask<{ results?: Result[] }>("geocode", (key) => ({
    address: text.replaceAll(" ", ","),
    key,
  }));
  const [found] = results ?? [];
  if (!found) return null;
  const parts = found.address_components.flatMap(({ long_name, short_name, types }) =>
    types.map((type) => [type, { long: long_name, short: short_name }]),
  );
  const { lat, lng } = found.geometry.location;
  return { latitude: lat, longitude: lng, ...Object.fromEntries(parts) };
}

async function ask<Answer>(name: string, query: (key: string) => Record<string, string>): Promise<Answer> {
  const service = getService();
  if (!service) throw new Error("This build has no service that looks addresses up");
  const pairs = Object.entries(query(service.key)).map(([key, value]) => `${key}=${encodeURIComponent(value)}`);
  return (await fetch(`${service.address}maps/api/${name}/json?${pairs.join("&")}`)).json();
}

function getService(): { address: string; key: string } | null {
  const address = process.env.EXPO_PUBLIC_MAPS_API;
  const key = process.env.EXPO_PUBLIC_MAPS_KEY;
  if (address && key) return { address: base(address), key };
  return getMode() === "LOCAL" ? { address: servers.local(), key: "local" } : null;
}
