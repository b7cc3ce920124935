/*
 * Builds ready-made modifier groups from short rows of names and prices, with the fields that they
 * share filled in by one helper.
 */
import type { Cents } from "@/records/common";
import { CUSTOMIZATION_TYPES, type Customization, type ModifierPreset } from "@/records/menu";

type Options = [name: string, price: Cents][];

/**
 * Option IDs follow from the group's: 91 gives 9101, 9102 and 9103. The first is the default, so
 * the order of a row counts. More than a hundred options would run into the next group's IDs.
 */
const preset = (ID: number, NAME: string, INTERNAL_NAME: string, TYPE: number, options: Options) => ({
  ID,
  NAME,
  INTERNAL_NAME,
  TYPE,
  SEQ: 1,
  PRODUCT_ID: null,
  REQUIRED: 1 as const,
  MIN_SELECTIONS: 1,
  MAX_SELECTIONS: 1,
  DEPENDENCIES: [],
  DEFAULT_OPTION: ID * 100 + 1,
  ENABLED: 1 as const,
  OPTIONS: options.map(([name, PRICE], at) => ({
    ID: ID * 100 + at + 1,
    NAME: name,
    PRICE,
    MODIFIER: 1,
    ENABLED: 1 as const,
  })),
});

/** Ready-made groups that a new product can be given. */
// biome-ignore format: a preset a line
export const examplePresets: (Customization & ModifierPreset)[] = [
  preset(91, "Size", "Cups", CUSTOMIZATION_TYPES.VARIANT, [["8 oz", 350], ["12 oz", 425], ["16 oz", 495]]),
  preset(92, "Portion", "", CUSTOMIZATION_TYPES.VARIANT, [["Half", 650], ["Whole", 1100]]),
  preset(93, "Spice", "", CUSTOMIZATION_TYPES.SINGLE_SELECT, [["Mild", 0], ["Hot", 0]]),
];
