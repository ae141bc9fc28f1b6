import { useState } from 'react';
import { type Save, useSaving } from '#ui/toast/useSaving.ts';

/**
 * Runs a function that saves. `key` names the button that was pressed. Resolves to whether the function has succeeded.
 */
export type KeyedSave<Key extends string = string> = (
  key: Key,
  ...saving: Parameters<Save>
) => Promise<boolean>;

/** Saves for several buttons, only one at a time. `pending` is the key of the button that is saving. */
export function useKeyedSaving<Key extends string = string>(): {
  pending: Key | '';
  save: KeyedSave<Key>;
} {
  const { saving, save } = useSaving();
  const [key, setKey] = useState<Key | ''>('');
  return {
    pending: saving ? key : '',
    save: (nextKey, work, message) =>
      save(() => {
        setKey(nextKey);
        return work();
      }, message),
  };
}
