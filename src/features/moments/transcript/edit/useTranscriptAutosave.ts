import { type AutosaveController, useAutosave } from '#ui/saving/useAutosave.ts';
import type { EditableTranscript } from '#records/transcripts/editableTranscript.ts';
import { sourceTextEdits } from './sourceTextEdits.ts';
import { createTranscriptSaver, type TranscriptEditsOf } from './transcriptSaver.ts';

/** Saves what an editor holds into a transcript while its user writes. */
export const useTranscriptAutosave = (
  momentId: number,
  transcript: EditableTranscript,
  readText: () => string,
  editsOf: TranscriptEditsOf,
): AutosaveController =>
  useAutosave({
    createSave: () => createTranscriptSaver(momentId, transcript, editsOf),
    readValue: readText,
    place: { kind: 'transcript', momentId },
  });

/** Saves a text that is the whole transcript. */
export const useSourceTextAutosave = (
  momentId: number,
  transcript: EditableTranscript,
  readText: () => string,
): AutosaveController => useTranscriptAutosave(momentId, transcript, readText, sourceTextEdits);
