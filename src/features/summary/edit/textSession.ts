import { createStore, type StoreApi } from 'zustand';
import { type Autosave, createAutosave } from '#ui/saving/autosave.ts';
import { saveStorableTexts } from './saveStorableTexts.ts';
import { createTemplateSaver, summaryPlace, type WrittenTemplate } from './templateSaver.ts';
import { type TextEdits, writeTextEdits, writtenTexts } from './textEdits.ts';
import { storedDraft } from '#ui/saving/storedDraft.ts';

/** The edited texts of a section, and the autosave for them. */
export interface TextSession {
  edits: StoreApi<TextEdits>;
  autosave: Autosave;
}

export function createTextSession(section: WrittenTemplate): TextSession {
  const edits = createStore<TextEdits>(() => ({}));
  const readValue = () => writeTextEdits(edits.getState());
  const autosave = createAutosave({
    save: saveStorableTexts(createTemplateSaver(section)),
    readValue,
    readWords: () => writtenTexts(edits.getState()),
    onDevice: storedDraft(summaryPlace(section)),
  });
  autosave.prime(readValue());
  return { edits, autosave };
}
