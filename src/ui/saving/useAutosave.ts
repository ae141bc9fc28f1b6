import { useEffect, useEffectEvent, useState } from 'react';
import { pollWhileOnline } from '#base/pollWhileOnline.ts';
import { warnBeforeUnload } from '#base/warnBeforeUnload.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useStore } from 'zustand';
import {
  type Autosave,
  type AutosaveOptions,
  type AutosaveStatus,
  createAutosave,
} from './autosave.ts';
import { type KeepWords, useUnsavedTextToast } from './useUnsavedTextToast.tsx';
import { type WordsPlace, storedDraft } from './storedDraft.ts';

export interface AutosaveController extends Omit<Autosave, 'status'> {
  status: AutosaveStatus;
}

/** How often an editor tries again what has failed, or looks for what others have written. */
const tendingInterval = 60_000;

/** Saves what is unsaved before the user can lose it: when the page is hidden or closed, or this part of it goes away. */
function guardUnsaved(
  { status, flush, pullChanges, unsaved, leave, forgetWords }: Autosave,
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
  const stopTending = pollWhileOnline(async () => {
    if (status.getState() === 'error') await flush();
    else if (!document.hidden) await pullChanges();
  }, tendingInterval);
  return () => {
    stopTending();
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

export interface Saver extends Pick<AutosaveOptions, 'save' | 'readChanges' | 'onConflict'> {
  /** Where the words belong until they are saved. */
  place?: WordsPlace;
}

interface UseAutosaveOptions extends Pick<AutosaveOptions, 'readValue' | 'showValue' | 'delay'> {
  /** Called once, when the editing begins. */
  createSaver: () => Saver;
}

/** Saves what an editor holds while its user writes. */
export function useAutosave({
  createSaver,
  readValue,
  showValue,
  delay,
}: UseAutosaveOptions): AutosaveController {
  const latest = useLatest({ readValue, showValue });
  // oxlint-disable-next-line react/refs -- read when something is saved
  const [autosave] = useState(() => {
    const { place, ...saver } = createSaver();
    return createAutosave({
      ...saver,
      readValue: () => latest.current.readValue(),
      showValue: showValue && ((value) => latest.current.showValue!(value)),
      onDevice: storedDraft(place),
      delay,
    });
  });
  return useAutosaveGuard(autosave);
}
