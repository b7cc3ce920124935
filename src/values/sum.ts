export const sum = (numbers: readonly number[]): number => numbers.reduce((total, number) => total + number, 0);

/** Of one figure of each item. One that is missing counts as 0. */
export const sumOf = <Item>(items: readonly Item[], figure: (item: Item) => number | null | undefined): number =>
  items.reduce((total, item) => total + (figure(item) ?? 0), 0);
