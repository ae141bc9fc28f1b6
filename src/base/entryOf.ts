/** Returns the value for a key. Ignores inherited properties such as "constructor". */
export const entryOf = <Value>(
  record: Partial<Record<string, Value>>,
  key: string,
): Value | undefined => (Object.hasOwn(record, key) ? record[key] : undefined);
