import { cutWords, truncate } from '#base/truncate.ts';

export const longestMadeTitle = 24;

/** Returns the first words of a text, as the title of a moment that the user has given none. */
export const titleFromText = (text: string): string =>
  cutWords(truncate(text.trim(), 200).normalize().split(/\s+/).join(' '), longestMadeTitle);
