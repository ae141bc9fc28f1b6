import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { shortened } from '../summary/shortened.ts';

/** The end of a sentence. In "31. December" and "2.5", a point is none. */
const sentenceEnd = /(?<=[!?。！？]|(?<!\d)\.(?=\s|$))/;

/** The first sentence as a title: without its full stop, and no longer than one has room for. */
export const titleFrom = (text: string): string =>
  shortened(text.split(sentenceEnd)[0]!.replace(/[.。]+$/, ''), 80);

/** What a moment says of itself now. A title that was made from it follows, unless somebody has given it another one. */
export const withBeginning = ({ title, summary: before }: MomentMessage, summary: string) => ({
  summary,
  title: before && title === titleFrom(before) ? titleFrom(summary) : title,
});
