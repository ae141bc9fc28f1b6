/*
 * Searches this device for a recording after urgent work is done, and holds the result in state
 * together with the moment and user it was found for. The effect owns the blob URL: a change of
 * moment or user, or unmounting, ends the search and frees it.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { abortableDelay } from '#base/abortable.ts';
import { afterUserBlocking } from '#base/userBlocking.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { pollDelay } from '../processing/pollDelay.ts';
import { findLocalCopy, type PlaybackSource, releaseLocalCopy } from './localCopy.ts';

const searchDelayMs = 2000;

interface FoundCopy {
  momentId: number;
  userId?: number;
  source: PlaybackSource;
}

/**
 * Returns the copy of a moment's recording on this device. While neither the device nor the service has the recording,
 * the search is repeated.
 */
export function useLocalCopy(
  momentId: number,
  hasRemote: boolean,
): { copy?: PlaybackSource; dropCopy: () => void } {
  const userId = useAuthStore(({ authed, user }) => (authed ? user?.id : undefined));
  const [found, setFound] = useState<FoundCopy>();
  // An effect event reads the latest `hasRemote`, so a recording that arrives on the service ends
  // the loop without restarting the effect.
  const isAwaited = useEffectEvent(() => userId !== undefined && !hasRemote);

  useEffect(() => {
    const search = new AbortController();
    let source: PlaybackSource | undefined;
    async function look() {
      const begunAt = performance.now();
      do {
        source = await findLocalCopy(momentId, userId);
        // The cleanup may have run during the search, before `source` was set, so a late result
        // must be released here.
        if (search.signal.aborted) releaseLocalCopy(source);
        else if (source) setFound({ momentId, userId, source });
        if (source || !isAwaited()) return;
        await abortableDelay(pollDelay(begunAt, searchDelayMs), search.signal);
      } while (isAwaited());
    }
    const cancel = afterUserBlocking(() => look().catch(() => {}));
    return () => {
      cancel();
      search.abort();
      releaseLocalCopy(source);
    };
  }, [momentId, userId]);

  // After a switch, `found` still holds the previous moment's copy, whose URL is being revoked, so
  // it must not be returned.
  const isOfMoment = found?.momentId === momentId && found.userId === userId;
  return { copy: isOfMoment ? found.source : undefined, dropCopy: () => setFound(undefined) };
}
