import type { Time } from "@/records/common";
import { type Call, findLocation, Refusal } from "../call";
import type { Office } from "../office/office";

/** What a report covers. Both ends belong to the range. */
export interface Scope {
  office: Office;
  locations: number[];
  start: Time;
  end: Time;
}

export const covers = ({ start, end }: Scope, time: Time | null | undefined): boolean =>
  time != null && time >= start && time <= end;

/** The request's range, at the calling device's location. */
export function ownScope({ office, location, number }: Call): Scope {
  const [start, end] = [number("START_EPOCH"), number("END_EPOCH")];
  if (end < start) throw new Refusal("REQUEST_INVALID", "The range ends before it starts");
  return { office, locations: [location.ID], start, end };
}

/** The request's range, at the locations that it names. */
export function chosenScope(call: Call): Scope {
  const locations = call.list<number>("LOCATION_ID_ARRAY");
  const allowed = companyLocations(call);
  if (!locations.length || !locations.every((id) => allowed.includes(id))) {
    throw new Refusal("LOCATION_INVALID", `No locations of this company: ${locations}`);
  }
  return { ...ownScope(call), locations };
}

export const companyLocations = ({ account, location }: Call): number[] =>
  account.LOCATIONS.filter(({ COMPANY_ID }) => COMPANY_ID === location.COMPANY_ID).map(({ ID }) => ID);

export const locationName = (id: number | undefined): string => findLocation(id ?? 0)?.NAME ?? "";

/** What the request has chosen under this name. */
export const selection = <Item>(call: Call, name: string): Item[] => (call.body[name] == null ? [] : call.list(name));

/** To choose nothing is to filter nothing. */
export const passes = <Item>(chosen: Item[], item: Item): boolean => !chosen.length || chosen.includes(item);

export function oneOf<Choice>(choices: readonly Choice[], value: unknown): Choice {
  if (!choices.includes(value as Choice)) throw new Refusal("REQUEST_INVALID", `${value} is none of ${choices}`);
  return value as Choice;
}
