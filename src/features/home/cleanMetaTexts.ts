/** Removes separators from the start and end of each text, and drops texts that are empty after that. */
export const cleanMetaTexts = (texts: (string | undefined)[]): string[] =>
  texts.map((text = '') => text.replace(/^[\s·•|]+|[\s·•|]+$/g, '')).filter(Boolean);
