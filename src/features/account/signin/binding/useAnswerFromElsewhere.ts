import { useRef, useState } from 'react';
import { sessionGuard } from '#transport/session/generation.ts';

/** For questions that another application asks its user, and whose answers may never come. */
export function useAnswerFromElsewhere() {
  const newest = useRef<Promise<unknown>>(undefined);
  const [waits, setWaits] = useState(false);
  /** Tells, once the answer is there, whether it still counts: the next question takes the place of the last. */
  async function isWanted(answer: Promise<unknown>): Promise<boolean> {
    const isSameSession = sessionGuard();
    newest.current = answer;
    setWaits(true);
    await Promise.allSettled([answer]);
    if (newest.current !== answer) return false;
    setWaits(false);
    return isSameSession();
  }
  return { waits, isWanted };
}
