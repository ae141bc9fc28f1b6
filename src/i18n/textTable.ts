/** Texts of one language, in nested groups. */
export interface TextTable {
  [key: string]: string | TextTable;
}

export const isTable = (value: unknown): value is TextTable =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Returns the texts of both tables. If both contain a key, the text of the second table is used. */
export function mergeTexts(base: TextTable, more: TextTable): TextTable {
  const merged = { ...base };
  for (const [key, value] of Object.entries(more)) {
    const below = merged[key];
    merged[key] = isTable(below) && isTable(value) ? mergeTexts(below, value) : value;
  }
  return merged;
}

export function findIn(table: TextTable | undefined, key: string): string | TextTable | undefined {
  let found: string | TextTable | undefined = table;
  for (const name of key.split('.')) found = isTable(found) ? found[name] : undefined;
  return found;
}
