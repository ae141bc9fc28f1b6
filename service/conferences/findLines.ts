import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { hitsOf, wordsOf } from '../assistant/questionWords.ts';

const quotes = 3;

/** A line of the transcript that matches a question. `text` is the original or the translation, whichever matches. */
export interface FoundLine {
  segment: TranscriptSegment;
  text: string;
}

/** Returns the lines that contain the most words of a question, in the original or in a translation. */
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
