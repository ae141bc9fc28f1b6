import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { hitsOf, wordsOf } from '../assistant/questionWords.ts';

const quotes = 3;

/** A line as it answers a question, in the language in which the question found it. */
export interface FoundLine {
  segment: TranscriptSegment;
  text: string;
}

/** Looks for the words of a question in what was said, and in its translations. */
export function findLines(segments: TranscriptSegment[], question: string): FoundLine[] {
  const words = wordsOf(question);
  const seen = new Set<TranscriptSegment>();
  const isFirst = ({ segment }: { segment: TranscriptSegment }) =>
    seen.size < seen.add(segment).size;
  return segments
    .flatMap((segment) =>
      [segment, ...segment.translations].map(({ text }) => ({
        segment,
        text,
        hits: hitsOf(words, text),
      })),
    )
    .filter(({ hits }) => hits > 0)
    .toSorted((one, other) => other.hits - one.hits)
    .filter(isFirst)
    .slice(0, quotes);
}
