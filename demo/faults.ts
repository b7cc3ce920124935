// Ways to make the back office fail, for tests and for the curious.

/** What can go wrong with a request, and whether its work is done all the same. */
export const faultKinds = {
  hold: "The work is done, the answer is held back",
  lose: "The work is done, the answer is lost",
  unreachable: "The line is cut before anything happens",
  refuse: "It is refused with an error code",
  garble: "The answer is a web page instead of JSON",
} as const;

export interface Fault {
  kind: keyof typeof faultKinds;
  /** Below "/api/"; "*" stands for any text. */
  path: string;
  /** Any, when absent. */
  method?: string;
  /** How often it happens; always, when absent. */
  count?: number;
  /** How many requests it lets through first. */
  skip?: number;
  /** Milliseconds that an answer is held back; until the fault is taken back, when absent. */
  delay?: number;
  /** The code of a refusal. */
  error?: string;
}

export function makeFaults() {
  let faults: (Fault & { id: number })[] = [];
  let lastID = 0;
  const held = new Map<() => void, number>();

  const remove = (id: number) => {
    faults = faults.filter((fault) => fault.id !== id);
    for (const [release, of] of held) if (of === id) release();
  };
  return {
    list: () => faults,
    /** Answers with what takes it back. */
    add(fault: Fault) {
      const id = ++lastID;
      faults = [...faults, { ...fault, id }];
      return () => remove(id);
    },
    remove,
    clear: () => faults.map(({ id }) => id).forEach(remove),
    /** The first fault that is meant for this request. It has then happened once more. */
    next(method: string, path: string) {
      const fault = faults.find((each) => (!each.method || each.method === method) && matches(each.path, path));
      if (fault?.skip) {
        faults = faults.map((each) => (each === fault ? { ...each, skip: fault.skip! - 1 } : each));
        return undefined;
      }
      if (fault?.count !== undefined) {
        const count = fault.count - 1;
        // A spent one leaves the list, but what it holds back stays so for its time.
        faults = faults.flatMap((each) => (each !== fault ? [each] : count > 0 ? [{ ...each, count }] : []));
      }
      return fault;
    },
    hold: ({ id, delay }: Fault & { id: number }) =>
      new Promise<void>((resolve) => {
        const release = () => {
          clearTimeout(timer);
          held.delete(release);
          resolve();
        };
        const timer = delay === undefined ? undefined : setTimeout(release, delay);
        held.set(release, id);
      }),
  };
}

const matches = (pattern: string, path: string) =>
  new RegExp(`^${pattern.split("*").map(literally).join(".*")}$`).test(path);
const literally = (text: string) => text.replace(/[.+?^${}()|[\]\\]/g, "\\$&");
