import type {
  EditableTranscript,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';
import { randomUuid } from '#base/random.ts';
import { diffTranscriptRows, type TranscriptDraftRow } from './diffTranscriptRows.ts';

/** The lines of a transcript, to be edited. */
export const rowsOf = ({ segments }: EditableTranscript): TranscriptDraftRow[] =>
  segments.map(({ segment_id, text, speaker_display_name, speaker_subject }) => ({
    key: segment_id,
    segment_id,
    text,
    speaker_display_name,
    speaker_subject,
  }));

/** What can be done with a line, by its key. */
export const lineActions = (
  change: (next: (rows: TranscriptDraftRow[]) => TranscriptDraftRow[]) => void,
) => ({
  write: (key: string, text: string) =>
    change((rows) => rows.map((row) => (row.key === key ? { ...row, text } : row))),
  insertBelow: (key: string) =>
    change((rows) => {
      const place = rows.findIndex((row) => row.key === key) + 1;
      return rows.toSpliced(place, 0, { key: `new-${randomUuid()}`, text: '' });
    }),
  remove: (key: string) =>
    change((rows) => (rows.length > 1 ? rows.filter((row) => row.key !== key) : rows)),
});

export const isBlank = ({ text }: TranscriptDraftRow): boolean => text.trim() === '';

/** For whoever leaves in the middle of their work: a line that they had just emptied stays as it was. */
export function filledRows(
  { segments }: EditableTranscript,
  rows: readonly TranscriptDraftRow[],
): TranscriptDraftRow[] {
  const known = new Map(segments.map(({ segment_id, text }) => [segment_id, text]));
  return rows.flatMap((row) => {
    if (!isBlank(row)) return row;
    const text = known.get(row.segment_id ?? '');
    return text === undefined ? [] : { ...row, text };
  });
}

const withTrimmedText = (edit: TranscriptEditInput): TranscriptEditInput =>
  edit.kind === 'delete' ? edit : { ...edit, text: edit.text.trim() };

const saysTheSame = ({ segments }: EditableTranscript, rows: readonly TranscriptDraftRow[]) =>
  segments.length === rows.length &&
  segments.every(({ text }, place) => text.trim() === rows[place]!.text.trim());

/** What was written, for a reader. */
export function newWords(
  { segments }: EditableTranscript,
  rows: readonly TranscriptDraftRow[],
): string {
  const known = new Map(segments.map(({ segment_id, text }) => [segment_id, text]));
  const written = rows.filter(
    (row) => !isBlank(row) && known.get(row.segment_id ?? '') !== row.text,
  );
  return written.map(({ text }) => text).join('\n\n');
}

export const isRewritten = (
  { segments }: EditableTranscript,
  rows: readonly TranscriptDraftRow[],
): boolean =>
  rows.length !== segments.length ||
  rows.some(({ segment_id, text }, place) => !segment_id || text !== segments[place]!.text);

/** What makes the rows out of a transcript. */
export const editsOf = (
  { segments }: EditableTranscript,
  rows: readonly TranscriptDraftRow[],
): TranscriptEditInput[] => diffTranscriptRows(segments, rows).map(withTrimmedText);

/**
 * What is left to save where somebody seems to have changed the transcript, but it says what was sent from here: only
 * the answer was lost. Nothing when others have written it.
 */
export function editsAfterLostAnswer(
  current: EditableTranscript,
  sent: readonly TranscriptDraftRow[][],
  rows: readonly TranscriptDraftRow[],
): TranscriptEditInput[] | undefined {
  const saved = sent.find((each) => saysTheSame(current, each));
  if (!saved) return undefined;
  const ids = new Map(saved.map(({ key }, place) => [key, current.segments[place]!.segment_id]));
  const rest = editsOf(
    current,
    rows.map((row) => ({ ...row, segment_id: ids.get(row.key) })),
  );
  const [{ segment_id, text }] = current.segments as [EditableTranscript['segments'][number]];
  // Sent once more, it also reaches whoever shows the transcript.
  return rest.length > 0 ? rest : [{ kind: 'upsert', segment_id, text }];
}
