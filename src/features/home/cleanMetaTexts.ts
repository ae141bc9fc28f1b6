/** Takes away the separators at the ends of short remarks, and remarks that hold nothing else. */
export const cleanMetaTexts = (texts: (string | undefined)[]): string[] =>
  texts.map((text = '') => text.replace(/^[\s·•|]+|[\s·•|]+$/g, '')).filter(Boolean);
