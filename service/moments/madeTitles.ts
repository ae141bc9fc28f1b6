import { titleFromText } from '#models/moments/titleFromText.ts';
import { markdownPlainText } from '#ui/markdown/markdownPlainText.ts';
import { shortened } from '../core/shortened.ts';

/**
 * The end of a sentence. After a word of fewer than five letters, a full stop is ignored, because it may belong to an
 * abbreviation or a date.
 */
const sentenceEnd = /(?<=[!?。！？]|\p{L}{5}\.(?=\s|$))/u;

/**
 * Returns the first sentence of a Markdown text as a title: plain text without a full stop, with up to 80 characters.
 * The service gives this title to a recording that the user hasn't named.
 */
export const titleFromSummary = (markdown: string): string =>
  shortened(
    markdownPlainText(markdown)
      .split(sentenceEnd)[0]!
      .replace(/[.。]+$/, ''),
    80,
  );

/** More segments than a title can quote. */
const quotedSegments = 20;

/** Returns the title of a note that the user hasn't named: its first words. */
export const titleOfNote = (segments: readonly { text: string }[]): string => {
  const beginning = segments.slice(0, quotedSegments).map(({ text }) => text);
  return titleFromText(markdownPlainText(beginning.join('\n')));
};
