/** A request comes again within moments, or never. */
const KEPT = 200;

/** Does the work of a request once: one that arrives again under its key gets the first reply. */
export function rememberReplies() {
  const replies = new Map<unknown, object>();
  return (key: unknown, work: () => object): object => {
    if (!key) return work();
    if (!replies.has(key)) replies.set(key, work());
    if (replies.size > KEPT) replies.delete(replies.keys().next().value);
    return replies.get(key)!;
  };
}
