export const MAX_TRANSCRIPT_OUTPUT_LANGUAGES = 5;

/**
 * Returns the languages into which a transcript is translated, without duplicates, in the order in which they were
 * chosen.
 */
export const realtimeOutputLanguages = (languages: readonly string[], extra = ''): string[] =>
  [...new Set([...languages, extra].map((language) => language.trim()))]
    .filter(Boolean)
    .slice(0, MAX_TRANSCRIPT_OUTPUT_LANGUAGES);
