/**
 * A copy that shares nothing with the original but the products of its lines: a product is many times larger than the
 * line that was made of it, and nobody writes to it.
 */
export function copyRecord<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.map(copyRecord) as Value;
  if (typeof value !== "object" || value === null) return value;
  const copy = { ...value };
  for (const key in copy) {
    if (typeof copy[key] === "object" && copy[key] !== null && key !== "product") copy[key] = copyRecord(copy[key]);
  }
  return copy;
}
