/** Returns the record's own value for a key. A key from a URL may be "constructor", which every object inherits. */
export const entryOf = <Value>(
  record: Partial<Record<string, Value>>,
  key: string,
): Value | undefined => (Object.hasOwn(record, key) ? record[key] : undefined);
