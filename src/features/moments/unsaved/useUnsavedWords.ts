import { useEffect, useEffectEvent } from 'react';
import { useKeptWords } from '#ui/saving/useKeptWords.tsx';
import { sessionGuard } from '#transport/session/generation.ts';
import { findUnsavedWords } from './findUnsavedWords.ts';

/** Gives a user back what they wrote on a page that ended before it was saved. */
export function useUnsavedWords(userId?: number): void {
  const keepWords = useEffectEvent(useKeptWords());
  useEffect(() => {
    if (userId === undefined) return;
    const isSameSession = sessionGuard();
    void findUnsavedWords(userId).then((found) => {
      if (!isSameSession()) return;
      for (const { words, remove } of found) keepWords(words, remove);
    });
  }, [userId]);
}
