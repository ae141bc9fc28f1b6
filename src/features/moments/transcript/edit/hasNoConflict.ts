import type {
  EditableTranscript,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';

const textsById = ({ segments }: Pick<EditableTranscript, 'segments'>) =>
  new Map(segments.map(({ segment_id, text }) => [segment_id, text]));

/** Whether others have changed nothing of what these edits change, so that both can stand. */
export function hasNoConflict(
  edits: readonly TranscriptEditInput[],
  known: Pick<EditableTranscript, 'segments'>,
  newest: Pick<EditableTranscript, 'segments'>,
): boolean {
  const [then, now] = [textsById(known), textsById(newest)];
  return edits.every((edit) => {
    if (edit.segment_id) return now.get(edit.segment_id) === then.get(edit.segment_id);
    const above = edit.kind === 'upsert' && edit.after_segment_id;
    return !above || now.has(above);
  });
}
