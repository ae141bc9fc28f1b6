/** What a record has under a key, and nothing that every object has: a key may come from an address. */
export const entryOf = <Value>(
  record: Partial<Record<string, Value>>,
  key: string,
): Value | undefined => (Object.hasOwn(record, key) ? record[key] : undefined);
