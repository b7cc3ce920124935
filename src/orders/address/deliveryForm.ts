import type { Flag } from "@/records/common";
import type { Address } from "@/records/customers";
import type { Delivery } from "@/records/tickets";

/** The values that a form has for a delivery. */
export interface DeliveryValues {
  door: Flag;
  lineOne: string;
  lineTwo: string;
  city: string;
  state: string;
  zipcode: string;
  /** Null until an address is picked, and again once its street is typed over. */
  latitude: number | null;
  longitude: number | null;
  deliveryNotes: string;
}

/** What a register says of a delivery; the rest is the driver's. */
type DeliveryOrder = Pick<Delivery, "PAY_AT_DOOR" | "ADDRESS">;

export const NO_ADDRESS = "Please enter and select an address";

export const deliveryValues = (delivery?: DeliveryOrder | null): DeliveryValues => ({
  door: delivery?.PAY_AT_DOOR ? 1 : 0,
  ...addressValues(delivery?.ADDRESS),
  deliveryNotes: delivery?.ADDRESS?.NOTES ?? "",
});

/** Without an address, those of an empty one. */
export const addressValues = (address?: Partial<Address> | null) => ({
  lineOne: address?.LINE_ONE ?? "",
  lineTwo: address?.LINE_TWO ?? "",
  city: address?.CITY ?? "",
  state: address?.STATE ?? "",
  zipcode: address?.ZIPCODE ?? "",
  latitude: address?.LATITUDE ?? null,
  longitude: address?.LONGITUDE ?? null,
});

/** They mean something only as a whole. */
export const ADDRESS_FIELDS = Object.keys(addressValues()) as (keyof DeliveryValues)[];

/** Null while no address is picked: a driver needs a place on the map. */
export function toDeliveryOrder(values: DeliveryValues): DeliveryOrder | null {
  const { door, lineOne, lineTwo, city, state, zipcode, latitude, longitude, deliveryNotes } = values;
  if (latitude === null || longitude === null) return null;
  return {
    PAY_AT_DOOR: door,
    ADDRESS: {
      LINE_ONE: lineOne,
      LINE_TWO: lineTwo.trim() ? lineTwo : null,
      CITY: city,
      STATE: state,
      ZIPCODE: zipcode,
      LATITUDE: latitude,
      LONGITUDE: longitude,
      NOTES: deliveryNotes || null,
    },
  };
}
