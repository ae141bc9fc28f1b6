import { useEffect, useRef } from 'react';
import { backoffDelay } from '#base/backoffDelay.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { type Subject, useLoaded } from '#ui/status/useLoaded.ts';
import type { ResumableRecording } from './resumableRecording.ts';

/** A recording that the user can continue or finish. */
export interface RecordingOffer extends Pick<
  ResumableRecording,
  'title' | 'startedAt' | 'leftAt' | 'phoneHeardAt' | 'paused'
> {
  /** Whether nobody else can read the recording. */
  isPrivate: boolean;
}

const firstWaitMs = 5000;
const longestWaitMs = 300_000;

/**
 * Looks for a recording that the user can continue or finish. Looks again after a failure, and whenever the user returns
 * to the page. If the subject is undefined, there is nothing to look for.
 */
export function useRecordingOffer<Offer extends RecordingOffer>(
  subject: Subject,
  find: (signal: AbortSignal) => Promise<Offer | undefined>,
) {
  const failures = useRef(0);
  const found = useLoaded(subject, async (signal) => {
    const offer = await find(signal);
    failures.current = 0;
    return offer;
  });
  const { error, reload } = found;
  useEffect(() => {
    // Don't retry while the page is hidden. The page asks again when it becomes visible.
    if (!error || document.hidden) return undefined;
    const wait = backoffDelay(failures.current, firstWaitMs, longestWaitMs);
    failures.current += 1;
    const timer = setTimeout(reload, wait);
    return () => clearTimeout(timer);
  }, [error, reload]);
  useEffect(() => {
    if (subject === undefined) return undefined;
    const listening = new AbortController();
    onFocusOrReconnect(() => {
      if (!document.hidden) void reload();
    }, listening.signal);
    return () => listening.abort();
  }, [subject, reload]);
  return found;
}
