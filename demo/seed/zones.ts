import type { DeliveryZone } from "@/records/delivery";
import { exampleLocation } from "@/records/examples";

/** A place so many hundredths of a degree north and east of the café. */
export const nearCafe = (north: number, east: number) => ({
  LATITUDE: Number((Number(exampleLocation.LATITUDE) + north / 100).toFixed(5)),
  LONGITUDE: Number((Number(exampleLocation.LONGITUDE) + east / 100).toFixed(5)),
});

/** The water lies to the west: the town reaches eastwards. */
export const exampleZones: DeliveryZone[] = [
  {
    ID: 1,
    NAME: "Harbor",
    COLOR: "4ace9c",
    ENABLED: 1,
    POINTS: [nearCafe(1.6, -0.6), nearCafe(2, 2.6), nearCafe(-1.8, 3), nearCafe(-2.2, -0.8)],
    MIN_ORDER: 1000,
    DELIVERY_FEE: 250,
    DELIVERY_FEE_MILE: 0,
    DELIVERY_COMPENSATION: 150,
    MILE_COMPENSATION: 0,
  },
  {
    ID: 2,
    NAME: "Mill Hill",
    COLOR: "5660ed",
    ENABLED: 1,
    POINTS: [nearCafe(2, 2.6), nearCafe(0.8, 6), nearCafe(-3.4, 6.2), nearCafe(-3.8, 2), nearCafe(-1.8, 3)],
    MIN_ORDER: 2000,
    DELIVERY_FEE: 400,
    DELIVERY_FEE_MILE: 50,
    DELIVERY_COMPENSATION: 200,
    MILE_COMPENSATION: 40,
  },
];
