import { useState } from 'react';
import { type Save, useSaving } from '#ui/toast/useSaving.ts';

/** Saves under the key of the button that was pressed, and tells whether it is saved. */
export type KeyedSave = (key: string, ...saving: Parameters<Save>) => Promise<boolean>;

/** For several buttons of which one at a time may save. `pending` is the key of the one that does. */
export function useKeyedSaving(): { pending: string; save: KeyedSave } {
  const { saving, save } = useSaving();
  const [key, setKey] = useState('');
  return {
    pending: saving ? key : '',
    save: (nextKey, work, message) =>
      save(() => {
        setKey(nextKey);
        return work();
      }, message),
  };
}
