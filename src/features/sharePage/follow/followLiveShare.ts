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
  /** The recording is summed up: this is what the link shows from now on. */
  onCompleted: (share: SharedMomentView) => void;
  /** Nobody may see anything of it any more. */
  onEnded: () => void;
}

const quickAttempts = 3;

const delayAfter = (_failure: unknown, attempt: number): number | undefined =>
  attempt < maxStreamRetries ? streamRetryDelay(attempt) : undefined;

/** Tells how a shared recording goes on, until there is nothing more to tell or the signal stops it. */
export async function followLiveShare(
  { token, share, onConnection, onView, onCompleted, onEnded }: LiveShareFollower,
  signal: AbortSignal,
): Promise<void> {
  let view = share.live;
  /** Since something was heard. */
  let attempts = 0;

  async function recover() {
    try {
      const latest = await shareApi.getShare(token);
      if (signal.aborted) return undefined;
      if (latest.live?.state === 'completed') {
        onCompleted(latest);
        return 'completed';
      }
      // Where a network lets no stream through, the reader still sees how it goes on.
      if (latest.live) onView((view = latest.live));
      return undefined;
    } catch (failure) {
      if (!isLinkGone(failure)) throw failure;
      if (!signal.aborted) onEnded();
      return 'ended';
    }
  }

  try {
    const end = await followShareLiveEvents({
      token,
      signal,
      recover,
      // It goes on trying, but the reader knows by then that this takes longer.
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
    if (end === 'completed') await retry(recover, delayAfter, signal);
  } catch {
    if (!signal.aborted) onConnection('interrupted');
  }
}
