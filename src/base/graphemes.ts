const segmenter = new Intl.Segmenter();

/** The characters of a text as a reader counts them: an emoji is one, whatever it is made of, and a letter with its marks. */
export const graphemesOf = (text: string): string[] =>
  Array.from(segmenter.segment(text), ({ segment }) => segment);
