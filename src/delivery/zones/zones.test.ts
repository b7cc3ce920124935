/*
 * Checks the zone and fee lookups against a store filled once for the module, and the form's rules
 * against its conversion.
 */
import { exampleLocation } from "@/records/examples";
import { setupStore } from "@/store/setupStore";
import { exampleZones, nearCafe } from "../../../demo/seed/zones";
import { toZoneFields, toZoneValues, zoneSchema } from "./zoneForm";
import { findDeliveryFee, findDeliveryZone } from "./zones";

const [harbor, hill] = exampleZones as [(typeof exampleZones)[0], (typeof exampleZones)[0]];
/**
 * The order matters: a zone without corners comes first and has to be passed over, then a disabled
 * one, then a usable one.
 */
const zones = [{ ...hill, POINTS: [] }, { ...harbor, ENABLED: 0 as const }, hill];
setupStore({ delivery: { zones }, shop: { location: exampleLocation, settings: { DELIVERY_FEE: "700" } } });

// The first case shows the difference between the lookups: the disabled zone is not found, yet its
// fee of 250 applies rather than the flat 700.
test.each([
  ["a zone that is switched off", nearCafe(0, 1), null, 250],
  ["a zone with a fee for each mile, 1.88 miles out", nearCafe(0, 4), "Mill Hill", 494],
  ["no zone", nearCafe(9, 9), null, 700],
])("an address in %s", (_, { LATITUDE, LONGITUDE }, name, fee) => {
  expect(findDeliveryZone(LATITUDE, LONGITUDE)?.NAME ?? null).toBe(name);
  expect(findDeliveryFee(LATITUDE, LONGITUDE)).toBe(fee);
});

// "1 250" has to pass the schema and also be converted to 125000, with the other amounts
// unchanged.
test("a zone's amount is saved as it was checked", () => {
  const withFee = (fee: string) => ({ ...toZoneValues(hill), fee });
  expect(
    ["", " ", "$2", "1e3", "1 250", "-2.5", "036000291452"].filter((fee) => zoneSchema.isValidSync(withFee(fee))),
  ).toEqual(["1 250", "-2.5"]);
  expect(toZoneFields(withFee("1 250"))).toMatchObject({ DELIVERY_FEE: 125_000, MIN_ORDER: hill.MIN_ORDER });
});
