import { useEffect, useEffectEvent, useState } from 'react';
import { warnBeforeUnload } from '#base/warnBeforeUnload.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useStore } from 'zustand';
import {
  type Autosave,
  type AutosaveOptions,
  type AutosaveStatus,
  createAutosave,
  type SaveValue,
} from './autosave.ts';
import { type KeepWords, useUnsavedTextToast } from './useUnsavedTextToast.tsx';
import { type WordsPlace, storedDraft } from './storedDraft.ts';

export interface AutosaveController extends Omit<Autosave, 'status'> {
  status: AutosaveStatus;
}

/** Saves what is unsaved before the user can lose it: when the page is hidden or closed, or this part of it goes away. */
function guardUnsaved(
  { flush, unsaved, leave, forgetWords }: Autosave,
  keepWords: KeepWords,
): () => void {
  const guarding = new AbortController();
  const { signal } = guarding;
  const save = () => void flush();
  const saveHidden = () => {
    if (document.hidden) save();
  };
  document.addEventListener('visibilitychange', saveHidden, { signal });
  window.addEventListener('pagehide', save, { signal });
  warnBeforeUnload(signal, () => {
    if (!unsaved()) return false;
    save();
    return true;
  });
  return () => {
    void leave().then((words) => {
      guarding.abort();
      keepWords(words, forgetWords);
    });
  };
}

/** Shows how an autosave is doing, and keeps it from losing anything. */
export function useAutosaveGuard(autosave: Autosave): AutosaveController {
  const keepWords = useEffectEvent(useUnsavedTextToast());
  useEffect(() => guardUnsaved(autosave, (...words) => keepWords(...words)), [autosave]);
  return { ...autosave, status: useStore(autosave.status) };
}

interface UseAutosaveOptions extends Omit<AutosaveOptions, 'save' | 'readWords' | 'onDevice'> {
  /** Called once, when the editing begins. */
  createSave: () => SaveValue;
  place?: WordsPlace;
}

/** Saves what an editor holds while its user writes. */
export function useAutosave({
  createSave,
  readValue,
  place,
  delay,
}: UseAutosaveOptions): AutosaveController {
  const latest = useLatest(readValue);
  // oxlint-disable-next-line react/refs -- read when something is saved
  const [autosave] = useState(() =>
    createAutosave({
      save: createSave(),
      readValue: () => latest.current(),
      onDevice: storedDraft(place),
      delay,
    }),
  );
  return useAutosaveGuard(autosave);
}
