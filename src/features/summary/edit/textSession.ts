import { type StoreApi, createStore } from 'zustand';
import { type Autosave, type Save, createAutosave } from '#ui/saving/autosave.ts';
import { type TemplateSaverOptions, createTemplateSaver, summaryPlace } from './templateSaver.ts';
import {
  type TextEdits,
  readTextEdits,
  refusalOf,
  textEditKey,
  writeTextEdits,
  writtenTexts,
} from './textEdits.ts';
import { wordsOnDevice } from '#ui/saving/wordsOnDevice.ts';

/** Saves the edited texts of a section. One that cannot be stored holds none of the others back, and stays as it was. */
function saveStorableTexts(save: Save): Save {
  let saved = '[]';
  return async (value) => {
    const known = new Map(readTextEdits(saved).map((edit) => [textEditKey(edit.path), edit]));
    const edits = readTextEdits(value);
    const storable = edits.flatMap((edit) =>
      refusalOf(edit) ? (known.get(textEditKey(edit.path)) ?? []) : edit,
    );
    const next = JSON.stringify(storable);
    const isRefused = edits.some(refusalOf);
    const outcome = isRefused && next === saved ? 'saved' : await save(next);
    if (outcome === 'saved') saved = next;
    return outcome === 'saved' && isRefused ? 'refused' : outcome;
  };
}

/** The edited texts of a section, and what saves them. */
export interface TextSession {
  edits: StoreApi<TextEdits>;
  autosave: Autosave;
}

export function createTextSession(section: TemplateSaverOptions): TextSession {
  const edits = createStore<TextEdits>(() => ({}));
  const readValue = () => writeTextEdits(edits.getState());
  const autosave = createAutosave({
    save: saveStorableTexts(createTemplateSaver(section)),
    readValue,
    readWords: () => writtenTexts(edits.getState()),
    onDevice: wordsOnDevice(summaryPlace(section)),
  });
  autosave.prime(readValue());
  return { edits, autosave };
}
