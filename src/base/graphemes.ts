const segmenter = new Intl.Segmenter();

/**
 * Splits a text into the characters that a reader sees. An emoji or an accented letter counts as one, even if it
 * consists of several code points.
 */
export const graphemesOf = (text: string): string[] =>
  Array.from(segmenter.segment(text), ({ segment }) => segment);
