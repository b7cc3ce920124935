// The rows that narrow a report. A new choice loads nothing: it goes out with the next request.
import { showFilterModal } from "@/ui/dialogs/showFilterModal";

export interface Filter {
  label: string;
  /** What is chosen now. */
  value: string;
  onTouch: () => void;
}

export interface Choice<Id = unknown> {
  id: Id;
  label: string;
}

interface Question<Id> {
  /** Of the row, and of its list where that has no title of its own. */
  label: string;
  title?: string;
  offered: readonly Choice<Id>[];
}

/** A row with one choice. To unmark it and close the list changes nothing. */
export function chooseOne<Id>({ label, title = label, offered }: Question<Id>, id: Id, set: (id: Id) => void): Filter {
  const chosen = offered.filter((choice) => choice.id === id);
  const onTouch = async () => {
    const [answer] = await showFilterModal<Choice<Id>>([...offered], chosen, { label: title, isSingleSelect: true });
    if (answer) set(answer.id);
  };
  return { label, value: chosen[0]?.label ?? "", onTouch };
}

/** A row with any number of choices. */
export function chooseMany(
  { label, title = label, offered }: Question<unknown>,
  chosen: Choice[],
  set: (chosen: Choice[]) => void,
): Filter {
  const some = chosen.length === offered.length ? `All ${title}` : chosen.map((choice) => choice.label).join(", ");
  const onTouch = async () => set(await showFilterModal([...offered], chosen, { label: title, isSelectAll: true }));
  return { label, value: chosen.length ? some : "None", onTouch };
}

export const idsOf = (choices: Choice[]) => choices.map(({ id }) => id);

/**
 * What asks for a filter's choices when its page opens, and again with every report until they have come. The report
 * doesn't wait for them.
 */
export function choicesLoader(load: () => Promise<void>): () => Promise<void> {
  let isAsked = false;
  return async () => {
    if (isAsked) return;
    isAsked = true;
    load().catch(() => {
      isAsked = false;
    });
  };
}
