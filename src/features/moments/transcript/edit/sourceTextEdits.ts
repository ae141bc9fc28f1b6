import type {
  EditableTranscript,
  EditableTranscriptSegment,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';

/** Maximum length of a segment in UTF-16 code units. */
const longestSegment = 65_536;

/**
 * Returns where to split the text: at the end of a paragraph, or else of a line, or else at the limit. Never splits a
 * surrogate pair.
 */
function cutOf(text: string, limit: number): number {
  for (const end of ['\n\n', '\n']) {
    const cut = text.lastIndexOf(end, limit);
    if (cut > 0) return cut;
  }
  return /[\uD800-\uDBFF]/.test(text[limit - 1]!) ? limit - 1 : limit;
}

/** Splits a text into pieces that fit into segments. */
export function splitSourceText(text: string, limit = longestSegment): string[] {
  const pieces: string[] = [];
  let rest = text.trim();
  while (rest.length > limit) {
    const cut = cutOf(rest, limit);
    pieces.push(rest.slice(0, cut).trim());
    rest = rest.slice(cut).trim();
  }
  return [...pieces, rest].filter(Boolean);
}

/** Returns the edits that replace a whole transcript by the text. */
export function sourceTextEdits(
  segments: readonly EditableTranscriptSegment[],
  text: string,
): TranscriptEditInput[] {
  const [first, ...others] = segments;
  const [beginning, ...more] = splitSourceText(text);
  if (!first || beginning === undefined) return [];
  const { segment_id } = first;
  return [
    { kind: 'upsert', segment_id, text: beginning },
    ...others.map((other) => ({ kind: 'delete' as const, segment_id: other.segment_id })),
    ...more
      .toReversed()
      .map((piece) => ({ kind: 'upsert' as const, text: piece, after_segment_id: segment_id })),
  ];
}

/** Returns the edits that replace one segment by the text, or the whole transcript if no segment is given. */
export const transcriptEdits = (
  { segments }: Pick<EditableTranscript, 'segments'>,
  text: string,
  segmentId?: string,
): TranscriptEditInput[] =>
  segmentId === undefined
    ? sourceTextEdits(segments, text)
    : [{ kind: 'upsert', segment_id: segmentId, text }];
