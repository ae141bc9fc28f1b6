import type { SaveValue } from '#ui/saving/autosave.ts';
import { readTextEdits, refusalOf, textEditKey } from './textEdits.ts';

/**
 * Saves the edited texts of a section. If a text is empty or too long, its last saved version is sent instead, so that
 * the other texts can be saved.
 */
export function saveStorableTexts(save: SaveValue): SaveValue {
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
