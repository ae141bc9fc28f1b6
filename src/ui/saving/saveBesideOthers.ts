import { isSameJson } from '#base/isSameJson.ts';
import type { Merge } from './mergeLists.ts';
import type { SaveOutcome } from './saveOutcome.ts';
import type { StoredValue } from './storedBase.ts';

/** What `createSharedSaver` returns. */
interface SharedSaver<Value> {
  save: (value: Value) => Promise<SaveOutcome | StoredValue<Value>>;
  known: () => { value: Value };
}

/**
 * Returns a function that merges changes by other users into a value before saving, but doesn't show these changes in
 * the editor. If there is a conflict, nothing is saved.
 */
export function saveBesideOthers<Value>(
  { save, known }: SharedSaver<Value>,
  merge: Merge<Value>,
): (value: Value) => Promise<SaveOutcome> {
  const mergeChanged: Merge<Value> = (before, mine, theirs) => {
    if (isSameJson(theirs, before)) return mine;
    return isSameJson(mine, before) ? theirs : merge(before, mine, theirs);
  };
  /** The last value of the editor, and the same value merged with the changes by other users. */
  let { value } = known();
  let merged = value;
  /** The stored value on which `merged` is based. */
  let ground = value;

  return async function saveBeside(next): Promise<SaveOutcome> {
    const { value: stored } = known();
    const written = mergeChanged(value, next, merged);
    const merge = written === undefined ? undefined : mergeChanged(ground, written, stored);
    if (merge === undefined) return 'conflict';
    [value, merged, ground] = [next, merge, stored];
    const outcome = await save(merge);
    if (outcome === 'saved' || (typeof outcome === 'object' && outcome.isOwn))
      ground = known().value;
    return typeof outcome === 'string' ? outcome : saveBeside(next);
  };
}
