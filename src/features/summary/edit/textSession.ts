import { createStore, type StoreApi } from 'zustand';
import type { SummarySection } from '#models/summary/records.ts';
import { type Autosave, createAutosave } from '#ui/saving/autosave.ts';
import { storedDraft } from '#ui/saving/storedDraft.ts';
import { saveStorableTexts } from './saveStorableTexts.ts';
import { createTemplateSaver } from './templateSaver.ts';
import { type TextEdits, writeTextEdits, writtenTexts } from './textEdits.ts';
import type { WrittenSection } from './writtenSection.ts';

type Template = SummarySection['template_json'];

/** The edited texts of a section, and the autosave for them. */
export interface TextSession {
  edits: StoreApi<TextEdits>;
  autosave: Autosave;
}

/** Inserts edited texts into the JSON of a section. `edits` is the JSON from `writeTextEdits`. */
export type ProjectTemplate = (template: Template, edits: string) => Template;

interface EditedSection extends WrittenSection {
  project: ProjectTemplate;
}

export function createTextSession({ project, ...written }: EditedSection): TextSession {
  const edits = createStore<TextEdits>(() => ({}));
  const readValue = () => writeTextEdits(edits.getState());
  const { save, isReplaced, place } = createTemplateSaver(written);
  // The edits contain all changes since editing began, so they are applied to the section as it was then.
  const saveEdits = async (value: string) => save(project(written.section.template_json, value));
  const autosave = createAutosave({
    save: saveStorableTexts(saveEdits),
    isReplaced,
    readValue,
    readWords: () => writtenTexts(edits.getState()),
    onDevice: storedDraft(place),
  });
  autosave.prime(readValue());
  return { edits, autosave };
}
