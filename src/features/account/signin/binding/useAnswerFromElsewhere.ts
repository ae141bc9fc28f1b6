import { useRef, useState } from 'react';
import { sessionGuard } from '#transport/session/generation.ts';

/**
 * Waits for the response of another application, such as WeChat. The response may never come, so the user can start a
 * new request at any time.
 */
export function useAnswerFromElsewhere() {
  const newest = useRef<Promise<unknown>>(undefined);
  const [waits, setWaits] = useState(false);
  /** Waits for the response. Returns false if a newer request has replaced this one, or if the session has changed. */
  async function waitFor(answer: Promise<unknown>): Promise<boolean> {
    const isSameSession = sessionGuard();
    newest.current = answer;
    setWaits(true);
    await Promise.allSettled([answer]);
    if (newest.current !== answer) return false;
    setWaits(false);
    return isSameSession();
  }
  return { waits, waitFor };
}
