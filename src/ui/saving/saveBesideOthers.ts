import type { SaveOutcome, SaveValue } from './autosave.ts';
import type { MergeTexts } from './mergeLists.ts';
import type { SharedTextSaver } from './sharedTextSaver.ts';

/**
 * Returns a function that saves the text of an editor that doesn't show changes by others. Each value is merged with
 * these changes before it is sent. If others have changed the same place, nothing is saved until one of the writers
 * undoes their change.
 */
export function saveBesideOthers(
  { save, known }: Pick<SharedTextSaver, 'save' | 'known'>,
  merge: MergeTexts,
): SaveValue {
  const mergeChanged: MergeTexts = (before, mine, theirs) => {
    if (theirs === before) return mine;
    return mine === before ? theirs : merge(before, mine, theirs);
  };
  /** The last value of the editor, and the same value merged with the changes by others. */
  let value = known().text;
  let merged = value;
  /** The stored text on which `merged` is based. */
  let ground = value;

  return async function saveBeside(next): Promise<SaveOutcome> {
    const { text: stored } = known();
    const written = mergeChanged(value, next, merged);
    const text = written === undefined ? undefined : mergeChanged(ground, written, stored);
    if (text === undefined) return 'conflict';
    [value, merged, ground] = [next, text, stored];
    const outcome = await save(text);
    if (outcome === 'saved' || (typeof outcome === 'object' && outcome.isOwn))
      ground = known().text;
    return typeof outcome === 'string' ? outcome : saveBeside(next);
  };
}
