/** Whether two values have the same content. Use it for values that can be stored as JSON. */
export const isSameJson = (one: unknown, other: unknown): boolean =>
  JSON.stringify(one) === JSON.stringify(other);
