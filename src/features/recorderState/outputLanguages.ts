export const MAX_TRANSCRIPT_OUTPUT_LANGUAGES = 5;

/** The languages that a transcript is translated into: each once, in the order of choice. */
export const realtimeOutputLanguages = (languages: readonly string[], extra = ''): string[] =>
  [...new Set([...languages, extra].map((language) => language.trim()))]
    .filter(Boolean)
    .slice(0, MAX_TRANSCRIPT_OUTPUT_LANGUAGES);
