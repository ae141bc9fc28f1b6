import type { SaveValue } from '#ui/saving/autosave.ts';
import { readTextEdits, refusalOf, textEditKey } from './textEdits.ts';

/** Saves the edited texts of a section. For a text that is empty or too long, the last saved version is sent. */
export function saveStorableTexts(save: SaveValue): SaveValue {
  let saved = '[]';
  return async (value) => {
    const savedEdits = new Map(readTextEdits(saved).map((edit) => [textEditKey(edit.path), edit]));
    const edits = readTextEdits(value);
    const storable = edits.flatMap((edit) =>
      refusalOf(edit) ? (savedEdits.get(textEditKey(edit.path)) ?? []) : edit,
    );
    const next = JSON.stringify(storable);
    const isRefused = edits.some(refusalOf);
    const outcome = isRefused && next === saved ? 'saved' : await save(next);
    if (outcome === 'saved') saved = next;
    return outcome === 'saved' && isRefused ? 'refused' : outcome;
  };
}
