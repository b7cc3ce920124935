/** An entry of a list to choose from. */
export interface Choice<Value = number> {
  label: string;
  value: Value;
}

interface Named {
  ID: number;
  NAME: string;
}

export const toChoices = (records: readonly Named[]): Choice[] =>
  records.map(({ ID, NAME }) => ({ label: NAME, value: ID }));

/** For a record whose id is saved as a text. */
export const toTextChoice = ({ ID, NAME }: Named, prefix = "") => ({
  label: NAME,
  value: `${prefix}${ID}`,
});

/** Texts that are shown as they are saved. */
export const plainChoices = (...texts: string[]) => texts.map((text) => ({ label: text, value: text }));
