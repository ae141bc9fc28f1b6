const isPlain = (value: unknown): boolean =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;

/**
 * Returns the new value, but reuses every part of the known value that is equal. React then renders only what has
 * changed.
 */
export function withStructuralSharing<Value>(known: unknown, next: Value): Value {
  if (Object.is(known, next)) return next;
  const isAlike = Array.isArray(next) ? Array.isArray(known) : isPlain(next) && isPlain(known);
  if (!isAlike) return next;
  const before = known as Record<string, unknown>;
  const parts = Object.entries(next as object).map(
    ([name, part]) => [name, withStructuralSharing(before[name], part)] as const,
  );
  const isEqual =
    parts.length === Object.keys(before).length &&
    parts.every(([name, part]) => Object.hasOwn(before, name) && Object.is(part, before[name]));
  if (isEqual) return known as Value;
  return (Array.isArray(next) ? parts.map(([, part]) => part) : Object.fromEntries(parts)) as Value;
}
