import { useEffect, useEffectEvent, useState } from 'react';
import { isMiniProgram } from '#hosts/miniProgram.ts';
import type { SharedLiveView } from '#models/shares/shareLiveProjection.ts';
import {
  followLiveShare,
  type LiveShareConnection,
  type LiveShareFollower,
} from './followLiveShare.ts';

/**
 * Returns a number that changes whenever the client should connect again: after the network or the page has come back.
 * Returns 0 while the page is hidden, if hidden pages are suspended.
 */
function useAwake(sleepsWhenHidden: boolean): number {
  const [wakes, setWakes] = useState(1);
  const [hidden, setHidden] = useState(() => document.hidden);
  useEffect(() => {
    const page = new AbortController();
    const { signal } = page;
    const wake = () => {
      if (document.hidden && sleepsWhenHidden) return;
      setHidden(false);
      setWakes((count) => count + 1);
    };
    window.addEventListener('online', wake, { signal });
    if (sleepsWhenHidden) {
      document.addEventListener('visibilitychange', () => setHidden(document.hidden), { signal });
      window.addEventListener('pageshow', wake, { signal });
    }
    return () => page.abort();
  }, [sleepsWhenHidden]);
  return sleepsWhenHidden && hidden ? 0 : wakes;
}

/** Follows a shared recording, beginning with the state that came with the link. */
export function useLiveShareFollow(
  followed: Pick<LiveShareFollower, 'token' | 'share' | 'onCompleted' | 'onEnded'>,
) {
  const [view, setView] = useState<SharedLiveView | undefined>(followed.share.live);
  const [connection, setConnection] = useState<LiveShareConnection>('connecting');
  // The mini program suspends hidden pages, which breaks their connection. So the page disconnects when it is hidden.
  const awake = useAwake(isMiniProgram());
  const isOver = view?.state === 'failed' || view?.state === 'cancelled';

  const follow = useEffectEvent((signal: AbortSignal) => {
    const share = { ...followed.share, live: view };
    const told = { onView: setView, onConnection: setConnection };
    void followLiveShare({ ...followed, ...told, share }, signal);
  });
  useEffect(() => {
    if (!awake || isOver) return undefined;
    const run = new AbortController();
    follow(run.signal);
    return () => run.abort();
  }, [awake, isOver]);

  return { view, connection };
}
