/** Worked minutes as hours with two decimals: 90 is "1.50". */
export const minutesToHours = (minutes: number | null | undefined): string | 0 =>
  minutes ? (minutes / 60).toFixed(2) : 0;
