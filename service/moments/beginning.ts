import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { markdownPlainText } from '#ui/markdown/markdownPlainText.ts';
import { shortened } from '../summary/shortened.ts';

/**
 * The end of a sentence. After a word of fewer than five letters, a full stop is ignored, because it may belong to an
 * abbreviation or a date.
 */
const sentenceEnd = /(?<=[!?。！？]|\p{L}{5}\.(?=\s|$))/u;

/**
 * Returns the first sentence of a Markdown text as a title: plain text without a full stop, with up to 80 characters.
 */
export const titleFrom = (markdown: string): string =>
  shortened(
    markdownPlainText(markdown)
      .split(sentenceEnd)[0]!
      .replace(/[.。]+$/, ''),
    80,
  );

/**
 * Returns the new summary of a moment, and its title. A title that was made from the former summary is replaced. A
 * title that the user has chosen stays.
 */
export const withBeginning = ({ title, summary: before }: MomentMessage, summary: string) => ({
  summary,
  title: before && title === titleFrom(before) ? titleFrom(summary) : title,
});
