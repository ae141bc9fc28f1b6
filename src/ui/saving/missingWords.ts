const linesOf = (value: unknown): string[] => {
  if (typeof value === 'string') return value.split('\n').map((line) => line.trim());
  return typeof value === 'object' && value !== null ? Object.values(value).flatMap(linesOf) : [];
};

/** Returns the lines of `words` that are missing in the stored text, with the empty lines between them. */
export function missingWords(stored: unknown, words: string): string {
  const storedLines = new Set(linesOf(stored));
  return words
    .split('\n')
    .filter((line) => !line.trim() || !storedLines.has(line.trim()))
    .join('\n')
    .replaceAll(/\n\s*\n/g, '\n\n')
    .trim();
}
