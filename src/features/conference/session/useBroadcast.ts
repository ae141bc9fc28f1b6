import { useEffect, useMemo, useState } from 'react';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { broadcastFollower, unseenBroadcast } from './followBroadcast.ts';
import type { SessionAddress } from './useSessionDetail.ts';

interface FollowedBroadcast extends Omit<SessionAddress, 'broadcastId'> {
  broadcastId: number;
  /** The service says that it runs. */
  streaming: boolean;
  /** Each answer of the service that still says so lets a stream that ended begin again. */
  answers: number;
}

/** What is said in the broadcast of a session while it runs. Another broadcast begins anew. */
export function useBroadcast({
  slug,
  sessionId,
  broadcastId,
  streaming,
  answers,
}: FollowedBroadcast) {
  const [{ of, seen }, setSeen] = useState({ of: broadcastId, seen: unseenBroadcast });
  const follower = useMemo(
    () =>
      broadcastFollower({ slug, sessionId, broadcastId }, (next) =>
        setSeen({ of: broadcastId, seen: next }),
      ),
    [slug, sessionId, broadcastId],
  );
  useEffect(() => {
    if (streaming) follower.resume();
  }, [follower, streaming, answers]);
  useEffect(() => {
    if (!streaming) return undefined;
    const page = new AbortController();
    onFocusOrReconnect(follower.wake, page.signal);
    return () => {
      page.abort();
      follower.stop();
    };
  }, [follower, streaming]);
  return { ...(of === broadcastId ? seen : unseenBroadcast), retry: follower.retry };
}
