import { retry } from '#base/retry.ts';
import { shareApi } from '#models/shares/api.ts';
import { isLinkGone } from '#models/shares/isLinkGone.ts';
import { applyLiveEvent, type SharedLiveView } from '#models/shares/shareLiveProjection.ts';
import type { SharedMomentView } from '#models/shares/shareMappers.ts';
import { maxStreamRetries, streamRetryDelay } from '#transport/streams/streamRetry.ts';
import { followShareLiveEvents } from './shareLiveStream.ts';

export type LiveShareConnection = 'connecting' | 'connected' | 'interrupted';

export interface LiveShareFollower {
  token: string;
  share: SharedMomentView;
  onConnection: (connection: LiveShareConnection) => void;
  onView: (view: SharedLiveView | undefined) => void;
  /** Called when the finished summary is ready, with the new content of the link. */
  onCompleted: (share: SharedMomentView) => void;
  /** Called when the link no longer works. */
  onEnded: () => void;
}

const quickAttempts = 3;

const delayAfter = (_failure: unknown, attempt: number): number | undefined =>
  attempt < maxStreamRetries ? streamRetryDelay(attempt) : undefined;

/** Follows a shared recording until its summary is finished, its link ends or the signal aborts. */
export async function followLiveShare(
  { token, share, onConnection, onView, onCompleted, onEnded }: LiveShareFollower,
  signal: AbortSignal,
): Promise<void> {
  let view = share.live;
  /** Connection attempts since the last event. */
  let attempts = 0;

  /** Loads the link again, and reports its content. Returns whether there is nothing left to follow. */
  async function refresh(): Promise<boolean> {
    try {
      const latest = await shareApi.getShare(token);
      if (signal.aborted) return false;
      if (latest.live?.state === 'completed') {
        onCompleted(latest);
        return true;
      }
      // Some networks block websockets. With the state in this response, the guest can still follow the recording.
      if (latest.live) onView((view = latest.live));
      return false;
    } catch (failure) {
      if (!isLinkGone(failure)) throw failure;
      if (!signal.aborted) onEnded();
      return true;
    }
  }

  try {
    const end = await followShareLiveEvents({
      token,
      signal,
      onDisconnect: refresh,
      // After a few failed attempts, the guest reads that the connection is interrupted. The client continues to retry.
      onConnecting() {
        attempts += 1;
        onConnection(attempts > quickAttempts ? 'interrupted' : 'connecting');
      },
      onEvent(event) {
        view = applyLiveEvent(view, event, share.moment.id);
        onView(view);
        attempts = 0;
        onConnection('connected');
        if (event.event.case === 'accessEnded') onEnded();
      },
    });
    if (end === 'refused') onConnection('interrupted');
    if (end === 'finalReady') await retry(refresh, delayAfter, signal);
  } catch {
    if (!signal.aborted) onConnection('interrupted');
  }
}
