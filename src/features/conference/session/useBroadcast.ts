import { useEffect, useMemo, useState } from 'react';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { broadcastFollower, unseenBroadcast } from './followBroadcast.ts';
import type { SessionAddress } from './useSessionDetail.ts';

interface FollowedBroadcast extends Omit<SessionAddress, 'broadcastId'> {
  broadcastId: number;
  /** Whether the service reports the broadcast as live. */
  streaming: boolean;
  /**
   * Number of responses from the service. After each response, an ended stream starts again if the broadcast is still
   * live.
   */
  answers: number;
}

/** Returns the live transcript of a broadcast. Another broadcast starts with an empty transcript. */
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
