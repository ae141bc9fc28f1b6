import { useEffect, useEffectEvent, useState } from 'react';
import { useStore } from 'zustand';
import { pollWhileOnline } from '#base/pollWhileOnline.ts';
import { warnBeforeUnload } from '#base/warnBeforeUnload.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import {
  type Autosave,
  type AutosaveOptions,
  type AutosaveStatus,
  createAutosave,
} from './autosave.ts';
import { type WordsPlace, storedDraft } from './storedDraft.ts';
import { type KeepWords, useUnsavedTextToast } from './useUnsavedTextToast.tsx';

export interface AutosaveController extends Omit<Autosave, 'status'> {
  status: AutosaveStatus;
}

/** How often an editor retries a failed save. */
const retryIntervalMs = 60_000;

/**
 * Saves changes before the user can lose them: when the page is hidden or closed, or when the editor is unmounted.
 * Returns a function for the unmount.
 */
function guardUnsaved(
  { status, flush, unsaved, leave, deleteDraft }: Autosave,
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
  const stopRetrying = pollWhileOnline(async () => {
    if (status.getState() === 'error') await flush();
  }, retryIntervalMs);
  return () => {
    stopRetrying();
    void leave().then((words) => {
      guarding.abort();
      keepWords(words, deleteDraft);
    });
  };
}

/** Returns an autosave with its current status, and saves changes before the user can lose them. */
export function useAutosaveGuard(autosave: Autosave): AutosaveController {
  const keepWords = useEffectEvent(useUnsavedTextToast());
  useEffect(() => guardUnsaved(autosave, (...words) => keepWords(...words)), [autosave]);
  return { ...autosave, status: useStore(autosave.status) };
}

export interface Saver extends Pick<AutosaveOptions, 'save' | 'isReplaced'> {
  /** The editor to which unsaved text belongs. If `null`, this device doesn't store the text. */
  place: WordsPlace | null;
}

interface UseAutosaveOptions extends Pick<AutosaveOptions, 'readValue' | 'delayMs'> {
  /** Called once, when the editing begins. */
  createSaver: () => Saver;
}

/** Saves the text of an editor while the user types. */
export function useAutosave({
  createSaver,
  readValue,
  delayMs,
}: UseAutosaveOptions): AutosaveController {
  const latestRead = useLatest(readValue);
  const [autosave] = useState(() => {
    const { place, ...saver } = createSaver();
    return createAutosave({
      ...saver,
      readValue: () => latestRead.current(),
      onDevice: storedDraft(place),
      delayMs,
    });
  });
  return useAutosaveGuard(autosave);
}
