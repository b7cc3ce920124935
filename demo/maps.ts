// The web services of a maps platform: two suggest and find addresses, and one draws the map. They are no part of the
// back office: they know no devices, and answer without its envelope.
import type { ServerResponse } from "node:http";
import type { Address } from "@/records/customers";
import { townAddresses } from "./seed/addresses";
import { drawTile } from "./townMap";

const services: Record<string, (query: URLSearchParams) => object> = {
  "/maps/api/place/autocomplete/json": (query) => ({
    predictions: find(query.get("input"))
      .slice(0, 5)
      .map((address) => ({ description: describe(address), place_id: `place_${townAddresses.indexOf(address)}` })),
  }),
  "/maps/api/geocode/json": (query) => ({ results: find(query.get("address")).map(geocode) }),
};

/** Answers whether the request was for one of them. */
export async function serveMaps(response: ServerResponse, { pathname, searchParams }: URL): Promise<boolean> {
  const [, ...tile] = /^\/maps\/tiles\/(\d+)\/(\d+)\/(\d+)\.png$/.exec(pathname) ?? [];
  if (tile.length) {
    const picture = await drawTile(...(tile.map(Number) as [number, number, number]));
    response.writeHead(200, { "content-type": "image/png", "cache-control": "max-age=3600" });
    response.end(picture);
    return true;
  }
  const service = services[pathname];
  if (!service) return false;
  const answer = searchParams.get("key") ? { status: "OK", ...service(searchParams) } : { status: "REQUEST_DENIED" };
  response.writeHead(200, { "content-type": "application/json", "access-control-allow-origin": "*" });
  response.end(JSON.stringify(answer));
  return true;
}

const describe = ({ LINE_ONE, CITY, STATE }: Address) => `${LINE_ONE}, ${CITY}, ${STATE}, USA`;

const wordsOf = (text: string) => text.toLowerCase().match(/[a-z\d]+/g) ?? [];

/** Those that have a word beginning with each typed one; the houses of a street come in rising order. */
function find(text: string | null): Address[] {
  const typed = wordsOf(text ?? "");
  return townAddresses.filter((address) => {
    const words = wordsOf(`${describe(address)} ${address.ZIPCODE}`);
    return typed.length > 0 && typed.every((start) => words.some((word) => word.startsWith(start)));
  });
}

function geocode(address: Address) {
  const [, house, street = ""] = /^(?:(\d+) )?(.*)$/.exec(address.LINE_ONE) ?? [];
  const part = (types: string[], long_name: string, short_name = long_name) => ({ long_name, short_name, types });
  return {
    formatted_address: describe(address),
    geometry: { location: { lat: address.LATITUDE, lng: address.LONGITUDE } },
    address_components: [
      ...(house ? [part(["street_number"], house)] : []),
      part(["route"], street, street.replace("Street", "St").replace("Road", "Rd").replace("Avenue", "Ave")),
      part(["locality", "political"], address.CITY),
      part(["administrative_area_level_1", "political"], "Washington", address.STATE),
      part(["country", "political"], "United States", "US"),
      part(["postal_code"], address.ZIPCODE),
    ],
  };
}
