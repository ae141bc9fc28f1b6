import type { SaveOutcome, SaveValue } from './autosave.ts';
import type { MergeTexts } from './mergeLists.ts';
import type { SharedTextSaver } from './sharedTextSaver.ts';

/**
 * Saves a text whose writer does not see what others write there: what they have changed is kept beside each value.
 * Where both have changed the same, nothing is saved until one of them gives way.
 */
export function saveBesideOthers(
  { save, known }: Pick<SharedTextSaver, 'save' | 'known'>,
  merge: MergeTexts,
): SaveValue {
  const mergeChanged: MergeTexts = (before, mine, theirs) => {
    if (theirs === before) return mine;
    return mine === before ? theirs : merge(before, mine, theirs);
  };
  /** The last value, and the same with what others have written. */
  let value = known().text;
  let merged = value;
  /** The newest text that `merged` goes on from. */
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
