import type { SaveValue } from './autosave.ts';
import type { SaveOutcome } from './saveOutcome.ts';
import type { MergeTexts } from './mergeLists.ts';
import type { SharedTextSaver } from './sharedTextSaver.ts';

/**
 * Returns a function that merges changes by other users into a text before saving, but doesn't show these changes in
 * the editor. If there is a conflict, nothing is saved.
 */
export function saveBesideOthers(
  { save, known }: Pick<SharedTextSaver, 'save' | 'known'>,
  merge: MergeTexts,
): SaveValue {
  const mergeChanged: MergeTexts = (before, mine, theirs) => {
    if (theirs === before) return mine;
    return mine === before ? theirs : merge(before, mine, theirs);
  };
  /** The last value of the editor, and the same value merged with the changes by other users. */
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
