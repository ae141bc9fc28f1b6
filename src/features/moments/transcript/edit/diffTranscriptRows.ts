import type {
  EditableTranscriptSegment,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';

/** A line of a transcript in the editor for all lines. */
export interface TranscriptDraftRow extends Pick<
  EditableTranscriptSegment,
  'speaker_display_name' | 'speaker_subject'
> {
  key: string;
  /** Undefined for a new line. */
  segment_id?: string;
  text: string;
}

/**
 * Returns the edits that insert the new lines. Each edit inserts its line directly below an existing line, so several
 * new lines are sent in reverse order.
 */
function insertsOf(rows: readonly TranscriptDraftRow[]): TranscriptEditInput[] {
  const groups: { anchor?: string; texts: string[] }[] = [{ texts: [] }];
  for (const { segment_id, text } of rows) {
    if (segment_id) groups.push({ anchor: segment_id, texts: [] });
    else groups.at(-1)!.texts.push(text);
  }
  return groups.flatMap(({ anchor, texts }) =>
    texts.toReversed().map((text) => ({ kind: 'upsert' as const, text, after_segment_id: anchor })),
  );
}

/** Returns the edits that turn the original segments into the edited rows. */
export function diffTranscriptRows(
  segments: readonly EditableTranscriptSegment[],
  rows: readonly TranscriptDraftRow[],
): TranscriptEditInput[] {
  const kept = new Set(rows.map(({ segment_id }) => segment_id));
  const before = new Map(segments.map(({ segment_id, text }) => [segment_id, text]));
  const deletes = segments
    .filter(({ segment_id }) => !kept.has(segment_id))
    .map(({ segment_id }) => ({ kind: 'delete' as const, segment_id }));
  const replaces = rows.flatMap(({ segment_id, text }) =>
    segment_id && before.has(segment_id) && before.get(segment_id) !== text
      ? [{ kind: 'upsert' as const, segment_id, text }]
      : [],
  );
  return [...deletes, ...replaces, ...insertsOf(rows)];
}
