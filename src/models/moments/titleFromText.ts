import { cutWords, truncate } from '#base/truncate.ts';

export const longestMadeTitle = 24;

/** Returns the first words of a text. They become the title of a moment that the user hasn't named. */
export const titleFromText = (text: string): string =>
  cutWords(truncate(text.trim(), 200).normalize().split(/\s+/).join(' '), longestMadeTitle);
