// Settings hold "1" for on and "0" for off; records hold the numbers.

export const numberToBoolean = (value: unknown): boolean => value === 1 || value === "1";

/** The setting after its switch was tapped. Whatever isn't off counts as on. */
export const inverseString = (flag: unknown): "0" | "1" => (flag === "0" || flag === 0 ? "1" : "0");
