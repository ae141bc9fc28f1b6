import type {
  EditableTranscript,
  EditableTranscriptSegment,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';

/** No segment holds more, in UTF-16 units. */
const longestSegment = 65_536;

/** Behind the last paragraph that fits, else behind the last line, else never inside a character. */
function cutOf(text: string, limit: number): number {
  for (const end of ['\n\n', '\n']) {
    const cut = text.lastIndexOf(end, limit);
    if (cut > 0) return cut;
  }
  return /[\uD800-\uDBFF]/.test(text[limit - 1]!) ? limit - 1 : limit;
}

/** Cuts a text into pieces that fit into segments. */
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

/** The edits that put a text in place of a whole transcript. */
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

/** The edits that put a text in place of one line, or of all. */
export const transcriptEdits = (
  { segments }: Pick<EditableTranscript, 'segments'>,
  text: string,
  segmentId?: string,
): TranscriptEditInput[] =>
  segmentId === undefined
    ? sourceTextEdits(segments, text)
    : [{ kind: 'upsert', segment_id: segmentId, text }];
