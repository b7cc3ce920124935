import type { Time } from "@/records/common";
import type { GiftCardRecord } from "@/records/customers";
import { defineSlice } from "../defineSlice";

/** The location's gift cards. */
export interface CardsState {
  selected: number | string | null;
  /** With "P" before each `ID`. */
  physical: GiftCardRecord[];
  /** With "D" before each `ID`. */
  digital: GiftCardRecord[];
  search: string;
  /** Those the screen shows. */
  data: GiftCardRecord[];
  filter: {
    /** Empty: every location. */
    LOCATION_ID: number[];
    /** An empty list until somebody chooses a range. */
    DATE_CREATED: { start: Time | null; end: Time | null } | never[];
  };
}

const { sets, reducer } = defineSlice<CardsState>({
  selected: null,
  physical: [],
  digital: [],
  search: "",
  data: [],
  filter: { LOCATION_ID: [], DATE_CREATED: [] },
});

export const updatePhysicalCards = sets("physical", "UPDATE_PHYSICAL_CARDS");
export const updateDigitalCards = sets("digital", "UPDATE_DIGITAL_CARDS");

export default reducer();
