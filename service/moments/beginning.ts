import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { markdownPlainText } from '#ui/markdown/markdownPlainText.ts';
import { shortened } from '../summary/shortened.ts';

/** The end of a sentence. A full stop behind a shorter word may belong to an abbreviation or a date. */
const sentenceEnd = /(?<=[!?。！？]|\p{L}{5}\.(?=\s|$))/u;

/** Returns the first sentence of a Markdown text as a title: plain text without its full stop, in at most 80 letters. */
export const titleFrom = (markdown: string): string =>
  shortened(
    markdownPlainText(markdown)
      .split(sentenceEnd)[0]!
      .replace(/[.。]+$/, ''),
    80,
  );

/** What a moment says of itself now. A title that was made from it follows, unless somebody has given it another one. */
export const withBeginning = ({ title, summary: before }: MomentMessage, summary: string) => ({
  summary,
  title: before && title === titleFrom(before) ? titleFrom(summary) : title,
});
