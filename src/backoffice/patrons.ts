import type {
  Address,
  CreatedPatron,
  Patron,
  PatronChange,
  PatronLookup,
  PatronProfile,
  PatronSavedCard,
} from "@/records/customers";
import type { TicketRecord } from "@/records/tickets";
import { request } from "./request";
import { refusalCode } from "./transport";

/** How a customer is reached. */
export interface Contact {
  PHONE?: string;
  EMAIL?: string;
}

/** Null: there is no such customer. */
export const lookUpPatron = (by: Contact | { ID: number }): Promise<PatronLookup | null> =>
  request<PatronLookup | null>("terminal/patron", "GET", by).catch((failure) => {
    if (refusalCode(failure) === "ACCOUNT_INVALID") return null;
    throw failure;
  });

/** A page of those who answer a search: the first, or the one after this patron. */
export const searchPatrons = async (SEARCH: string, after?: Patron): Promise<Patron[]> => {
  const CURSOR = after ? { KEY: "BEFORE", VALUE: after.ID } : null;
  return (await request<{ data: Patron[] }>("patrons/dumb", "POST", { SEARCH, CURSOR })).data;
};

/** At the counter. Asked twice, it gives the same customer. */
export const signUpCustomer = (FULL_NAME: string, { PHONE, EMAIL }: Contact, birthDate: Date | null) =>
  request<Patron>("terminal/patron", "POST", {
    FULL_NAME,
    PHONE: PHONE ?? null,
    EMAIL: EMAIL ?? null,
    BIRTH_DATE_UTC: birthDate && inUTC(birthDate),
  });

/** From the list of patrons. */
export const addPatron = (FULL_NAME: string, PHONE: string, birthDate: Date | null) =>
  request<CreatedPatron | null>("patrons/create", "POST", {
    FULL_NAME,
    PHONE,
    ...(birthDate && { BIRTH_DATE_UTC: inUTC(birthDate) }),
  });

/** Noon of the day that was chosen here: in UTC, an evening in America is the next day already. */
const inUTC = (day: Date) => new Date(Date.UTC(day.getFullYear(), day.getMonth(), day.getDate(), 12));

export const fetchProfile = (id: number) => request<PatronProfile>(`device/patron/${id}`);
export const changePatron = (id: number, change: PatronChange) =>
  request<Patron>(`device/patron/${id}`, "PATCH", change);

/** A past order, of whichever location. */
export const fetchOrder = (uniqueID: string) => request<TicketRecord>(`ticket/${uniqueID}`);

export const addAddress = ({ ACCOUNT_ID }: Patron, address: Omit<Address, "LATITUDE" | "LONGITUDE">) =>
  request(`addresses/${ACCOUNT_ID}`, "POST", address);

export const keepCardOnFile = (patron: PatronProfile, paymentMethod: string) =>
  request<PatronSavedCard>("device/card/attach", "POST", { paymentMethod, customer: patron.MEMBER_ID, patron });
