import { useEffect, useEffectEvent, useState } from 'react';
import { isMiniProgram } from '#hosts/miniProgram.ts';
import type { SharedLiveView } from '#models/shares/shareLiveProjection.ts';
import {
  followLiveShare,
  type LiveShareConnection,
  type LiveShareFollower,
} from './followLiveShare.ts';

/**
 * A new number each time that the page is back online or shown again, and 0 while it is hidden. Where the host lets
 * hidden pages run, only the network counts.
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

/** Follows a recording that others make, from what the link showed at first. */
export function useLiveShareFollow(
  followed: Pick<LiveShareFollower, 'token' | 'share' | 'onCompleted' | 'onEnded'>,
) {
  const [view, setView] = useState<SharedLiveView | undefined>(followed.share.live);
  const [connection, setConnection] = useState<LiveShareConnection>('connecting');
  // The mini program puts a hidden page to sleep in the middle of a connection.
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
