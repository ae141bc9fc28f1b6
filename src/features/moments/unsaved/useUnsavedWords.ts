import { useEffect, useEffectEvent } from 'react';
import { useKeptWords } from '#ui/saving/useKeptWords.tsx';
import { onSessionReset, sessionGuard } from '#transport/session/generation.ts';
import { findUnsavedWords } from './findUnsavedWords.ts';

/** What is offered already, whichever page has found it. */
const offered = new Set<string>();
onSessionReset(() => offered.clear());

/** Gives a user back what they wrote on a page that ended before it was saved. */
export function useUnsavedWords(userId?: number): void {
  const keepWords = useEffectEvent(useKeptWords());
  useEffect(() => {
    if (userId === undefined) return;
    const isSameSession = sessionGuard();
    void findUnsavedWords(userId).then((found) => {
      if (!isSameSession()) return;
      for (const { place, words, remove } of found) {
        const name = JSON.stringify([place, words]);
        if (!offered.has(name)) keepWords(words, remove);
        offered.add(name);
      }
    });
  }, [userId]);
}
