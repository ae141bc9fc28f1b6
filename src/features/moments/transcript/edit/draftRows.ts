import { randomUuid } from '#base/random.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import type { TranscriptDraftRow } from './diffTranscriptRows.ts';

/** Returns the lines of a transcript for the editor. */
export const rowsOf = ({ segments }: EditableTranscript): TranscriptDraftRow[] =>
  segments.map(({ segment_id, text, speaker_display_name, speaker_subject }) => ({
    key: segment_id,
    segment_id,
    text,
    speaker_display_name,
    speaker_subject,
  }));

/** Gives each new line the speaker of the nearest existing line above. */
function withSpeakers(rows: readonly TranscriptDraftRow[]): TranscriptDraftRow[] {
  let above: Pick<TranscriptDraftRow, 'speaker_display_name' | 'speaker_subject'> = {};
  return rows.map((row) => {
    if (!row.segment_id) return { ...row, ...above };
    above = {
      speaker_display_name: row.speaker_display_name,
      speaker_subject: row.speaker_subject,
    };
    return row;
  });
}

/** Returns functions that change the line with the given key. */
export const lineActions = (
  change: (next: (rows: TranscriptDraftRow[]) => TranscriptDraftRow[]) => void,
) => ({
  write: (key: string, text: string) =>
    change((rows) => rows.map((row) => (row.key === key ? { ...row, text } : row))),
  insertBelow: (key: string) =>
    change((rows) => {
      const rowIndex = rows.findIndex((row) => row.key === key) + 1;
      return withSpeakers(rows.toSpliced(rowIndex, 0, { key: `new-${randomUuid()}`, text: '' }));
    }),
  remove: (key: string) =>
    change((rows) =>
      rows.length > 1 ? withSpeakers(rows.filter((row) => row.key !== key)) : rows,
    ),
});

export const isBlank = ({ text }: TranscriptDraftRow): boolean => text.trim() === '';

/**
 * Returns the lines to save when the user leaves the page without pressing "Save". An existing line that the user has
 * emptied gets its old text back.
 */
export function filledRows(
  { segments }: EditableTranscript,
  rows: readonly TranscriptDraftRow[],
): TranscriptDraftRow[] {
  const textsById = new Map(segments.map(({ segment_id, text }) => [segment_id, text]));
  return rows.flatMap((row) => {
    if (!isBlank(row)) return row;
    const text = textsById.get(row.segment_id ?? '');
    return text === undefined ? [] : { ...row, text };
  });
}

/** Returns the text of all new and changed lines, so that the user can copy it. */
export function newWords(
  { segments }: EditableTranscript,
  rows: readonly TranscriptDraftRow[],
): string {
  const textsById = new Map(segments.map(({ segment_id, text }) => [segment_id, text]));
  const written = rows.filter(
    (row) => !isBlank(row) && textsById.get(row.segment_id ?? '') !== row.text,
  );
  return written.map(({ text }) => text).join('\n\n');
}

export const isRewritten = (
  { segments }: EditableTranscript,
  rows: readonly TranscriptDraftRow[],
): boolean =>
  rows.length !== segments.length ||
  rows.some(({ segment_id, text }, index) => !segment_id || text !== segments[index]!.text);
