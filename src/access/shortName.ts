/** The first name, and the initial of the second: "Ada L." */
export function shortName(fullName: string): string {
  const [first = "", second] = fullName.split(" ");
  return second ? `${first} ${second[0]}.` : first;
}
