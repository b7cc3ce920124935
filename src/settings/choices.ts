/** A record as an entry of a list to choose from. */
export const toChoice = ({ ID, NAME }: { ID: number; NAME: string }) => ({ label: NAME, value: ID });

/** The same, where its id is saved as a text. */
export const toTextChoice = ({ ID, NAME }: { ID: number; NAME: string }, prefix = "") => ({
  label: NAME,
  value: `${prefix}${ID}`,
});

/** Texts that are shown as they are saved. */
export const plainChoices = (...texts: string[]) => texts.map((text) => ({ label: text, value: text }));
