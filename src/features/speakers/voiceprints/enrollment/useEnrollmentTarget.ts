/*
 * Keeps the chosen voiceprint id both in React state, which drives the loading, and in
 * session-bound storage, from which a new mount restores it.
 */
import { useEffect, useState } from 'react';
import { storedText } from '#base/stored.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { voiceprintApi } from '../api.ts';
import { sessionKey } from './sessionKey.ts';

/**
 * Stores the existing voiceprint to which the user wants to add the samples. The choice survives a reload of the page.
 */
export function useEnrollmentTarget(kind: string, isOpen: boolean) {
  const stored = storedText(sessionKey('target', kind));
  // Storage is read only on the first render, so a later change of `isOpen` has no effect on the
  // choice.
  const [chosenId, setChosenId] = useState(() => (isOpen ? stored.read() : undefined));

  // Removes the choice on unmount or when `kind` changes. A page reload doesn't run this cleanup,
  // so the choice survives it.
  useEffect(() => {
    const { remove } = storedText(sessionKey('target', kind));
    return remove;
  }, [kind]);

  function forget(): void {
    stored.remove();
    setChosenId(undefined);
  }

  const loaded = useLoaded(chosenId, async (): Promise<Voiceprint | undefined> => {
    try {
      const voiceprint = await voiceprintApi.getVoiceprint(chosenId!);
      if (voiceprint.status !== 'deleted') return voiceprint;
    } catch (failure) {
      // Other failures, such as a lost connection, keep the choice.
      if (!isNotFoundError(failure)) throw failure;
    }
    // Reached when the voiceprint is marked as deleted or isn't found.
    forget();
    return undefined;
  });

  return {
    ...loaded,
    isChosen: chosenId !== undefined,
    choose(featureId: string): void {
      stored.write(featureId);
      setChosenId(featureId);
    },
    forget,
  };
}
