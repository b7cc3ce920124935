export type Dice = ReturnType<typeof makeDice>;

/** Chance that comes out the same each time. */
export function makeDice(seed: number) {
  let state = Math.imul(seed, 2_654_435_761) >>> 0;
  /** From 0 up to, but without, 1. */
  const roll = () => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return state / 2 ** 32;
  };
  return {
    roll,
    percent: (chance: number) => roll() * 100 < chance,
    between: (least: number, most: number) => least + Math.floor(roll() * (most - least + 1)),
    oneOf: <Item>(items: readonly Item[]): Item => items[Math.floor(roll() * items.length)]!,
    /** Each as often as its number says, against those of the others. */
    weighted<Item>(items: readonly (readonly [Item, number])[]): Item {
      let left = roll() * items.reduce((total, [, weight]) => total + weight, 0);
      for (const [item, weight] of items) {
        left -= weight;
        if (left < 0) return item;
      }
      return items[0]![0];
    },
  };
}
