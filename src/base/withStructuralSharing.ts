const isPlain = (value: unknown): boolean =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;

/**
 * Returns the new value, but reuses every part of the known value that is equal. React then renders only what has
 * changed.
 */
export function withStructuralSharing<Value>(previous: unknown, next: Value): Value {
  if (Object.is(previous, next)) return next;
  const isAlike = Array.isArray(next)
    ? Array.isArray(previous)
    : isPlain(next) && isPlain(previous);
  if (!isAlike) return next;
  const before = previous as Record<string, unknown>;
  const parts = Object.entries(next as object).map(
    ([name, part]) => [name, withStructuralSharing(before[name], part)] as const,
  );
  const isEqual =
    parts.length === Object.keys(before).length &&
    parts.every(([name, part]) => Object.hasOwn(before, name) && Object.is(part, before[name]));
  if (isEqual) return previous as Value;
  return (Array.isArray(next) ? parts.map(([, part]) => part) : Object.fromEntries(parts)) as Value;
}
