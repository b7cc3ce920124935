import type { Location } from "@/records/shop";
import type { News } from "./events";
import type { Habits } from "./habits";
import type { OfficeDevice } from "./office/access";
import type { Office } from "./office/office";
import { type Account, accounts } from "./seed/accounts";

/** An answer of `success` false. The caller acts on the code; the message helps whoever reads the log. */
export class Refusal extends Error {
  constructor(
    readonly code: string,
    message = code,
    /** What else the answer carries. */
    readonly more: object = {},
  ) {
    super(message);
  }
}

type Body = Record<string, unknown>;

/** One request, and who sent it. Whatever is asked of it and isn't there refuses the request. */
export class Call {
  /** Told to the devices once the change is written down. */
  readonly news: News[] = [];

  constructor(
    readonly office: Office,
    readonly params: Record<string, string>,
    readonly body: Body,
    private readonly headers: Record<string, string | string[] | undefined>,
    readonly habits: Habits = {},
  ) {}

  get token(): string {
    return String(this.headers.authentication);
  }

  /** Who is signed in. */
  get account(): Account {
    const session = this.office.sessions.get(this.token);
    if (!session) throw new Refusal("SESSION_INVALID");
    if (session.EXPIRED) throw new Refusal("SESSION_EXPIRED");
    return accounts.find(({ ID }) => ID === session.ACCOUNT)!;
  }

  /** The registered device that speaks: its token has to belong to the location that it names, and so has the account. */
  get device(): OfficeDevice {
    const token = this.headers["device-token"];
    const device = this.office.devices.find(({ UNIQUE_ID }) => UNIQUE_ID === token);
    if (!device || Number(device.STATUS) !== 1 || String(device.LOCATION_ID) !== this.headers.location) {
      throw new Refusal("DEVICE_INVALID");
    }
    if (!this.account.LOCATIONS.some(({ ID }) => ID === device.LOCATION_ID)) {
      throw new Refusal("DEVICE_INVALID", "This account doesn't belong to the location");
    }
    return device;
  }

  get location(): Location {
    return findLocation(this.device.LOCATION_ID)!;
  }

  /** Tells the devices of the location, or whoever else the event is for. */
  readonly tell = (name: string, payload: unknown, to?: News["to"]): void => {
    const { ID: device, LOCATION_ID: location } = this.device;
    this.news.push({ name, payload, to, location, device });
  };

  /** The same request as if it named all fields of the record that it changes. */
  over = (record: object): Call =>
    new Call(this.office, this.params, { ...record, ...this.body }, this.headers, this.habits);

  readonly param = (name: string): string => this.params[name] ?? "";

  readonly text = (name: string): string =>
    this.read(name, (value): value is string => typeof value === "string" && value !== "");

  /** Whole cents, ids, counts: a whole number. */
  readonly number = (name: string): number => this.read(name, (value): value is number => Number.isInteger(value));

  readonly list = <Item>(name: string): Item[] => this.read(name, (value): value is Item[] => Array.isArray(value));

  readonly record = <Item = Record<string, unknown>>(name: string): Item =>
    this.read(name, (value): value is Item => typeof value === "object" && value !== null);

  private read<Value>(name: string, fits: (value: unknown) => value is Value): Value {
    const value = this.body[name];
    if (!fits(value)) throw new Refusal("REQUEST_INVALID", `${name} can't be ${JSON.stringify(value)}`);
    return value;
  }
}

export const findLocation = (id: number): Location | undefined =>
  accounts.flatMap(({ LOCATIONS }): Location[] => LOCATIONS).find(({ ID }) => ID === id);

/**
 * What stands behind a path; undefined counts as a success without data. A refusal that is thrown takes back what was
 * changed, one that is returned doesn't.
 */
export type Handler = (call: Call) => unknown;
/** "METHOD path/:parameter" and what answers it. */
export type Routes = Record<string, Handler>;
