import { useEffect, useEffectEvent, useState } from 'react';
import { isMiniProgram } from '#hosts/miniProgram.ts';
import { hasFailed } from '#models/shares/hasFailed.ts';
import type { SharedLiveView } from '#models/shares/shareLiveProjection.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import {
  followLiveShare,
  type LiveShareConnection,
  type LiveShareFollower,
} from './followLiveShare.ts';

/** Returns a number that changes when the client should reconnect, or 0 while the client should stay disconnected. */
function useReconnectKey(sleepsWhenHidden: boolean): number {
  const [reconnects, setReconnects] = useState(1);
  const [hidden, setHidden] = useState(() => document.hidden);
  // After a sleep of the device, a lost connection may look open for minutes.
  useRevalidation(async () => setReconnects((count) => count + 1));
  useEffect(() => {
    if (!sleepsWhenHidden) return undefined;
    const page = new AbortController();
    const { signal } = page;
    document.addEventListener('visibilitychange', () => setHidden(document.hidden), { signal });
    const reconnect = () => {
      setHidden(document.hidden);
      setReconnects((count) => count + 1);
    };
    window.addEventListener('pageshow', reconnect, { signal });
    return () => page.abort();
  }, [sleepsWhenHidden]);
  return sleepsWhenHidden && hidden ? 0 : reconnects;
}

/** Follows a shared recording, beginning with the state that came with the link. */
export function useLiveShareFollow(
  followed: Pick<LiveShareFollower, 'token' | 'share' | 'onCompleted' | 'onEnded'>,
) {
  const [view, setView] = useState<SharedLiveView | undefined>(followed.share.live);
  const [connection, setConnection] = useState<LiveShareConnection>('connecting');
  // The mini program suspends hidden pages, which breaks their connection. So the page disconnects when it is hidden.
  const reconnectKey = useReconnectKey(isMiniProgram());
  const isOver = hasFailed(view);

  const followShare = useEffectEvent((signal: AbortSignal) => {
    const share = { ...followed.share, live: view };
    const handlers = { onView: setView, onConnection: setConnection };
    void followLiveShare({ ...followed, ...handlers, share }, signal);
  });
  useEffect(() => {
    if (!reconnectKey || isOver) return undefined;
    const run = new AbortController();
    followShare(run.signal);
    return () => run.abort();
  }, [reconnectKey, isOver]);

  return { view, connection };
}
