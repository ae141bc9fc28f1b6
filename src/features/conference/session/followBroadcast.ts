import {
  type ConferenceLiveState,
  EMPTY_CONFERENCE_LIVE_STATE,
} from '#features/live/events/liveState.ts';
import { reduceConferenceLiveState } from '#features/live/events/reduceLiveState.ts';
import { streamConferenceSessionEvents } from '#features/live/events/sessionEvents.ts';

export interface SeenBroadcast {
  live: ConferenceLiveState;
  /** Set after the first connection to the live transcript. */
  reached: boolean;
  /** Set while the connection is lost. */
  lost: boolean;
  /** Set when the connection is lost and isn't retried automatically. */
  isGivenUp: boolean;
  /** Set when the broadcast can't be read until the user retries. */
  failure?: unknown;
  /** Set when the stream has reported the end of the broadcast. */
  hasEnded: boolean;
}

export const unseenBroadcast: SeenBroadcast = {
  live: EMPTY_CONFERENCE_LIVE_STATE,
  reached: false,
  lost: false,
  isGivenUp: false,
  hasEnded: false,
};

interface Broadcast {
  slug: string;
  sessionId: number;
  /** 0 for a live session whose broadcast has no id yet. */
  broadcastId: number;
}

/** Events that arrive within this time are rendered together. */
const renderDelayMs = 100;
/** After this time without an event, the connection may be dead, even if the browser hasn't reported an error. */
const silenceTimeoutMs = 20_000;

/**
 * Follows the live transcript of a broadcast. After a lost connection, the transcript continues without repeated words.
 */
export function broadcastFollower(broadcast: Broadcast, show: (seen: SeenBroadcast) => void) {
  let seen = unseenBroadcast;
  /** Sequence number of the last event. The next connection continues after this event. */
  let cursor = 0n;
  let lastEventAt = 0;
  let run: AbortController | undefined;
  let waiting: ReturnType<typeof setTimeout> | undefined;

  function showNow(): void {
    clearTimeout(waiting);
    waiting = undefined;
    show(seen);
  }
  function change(step: Partial<SeenBroadcast>): void {
    seen = { ...seen, ...step };
    // A hidden page doesn't need updates. `wake` shows the latest state when the page becomes visible.
    if (!document.hidden) waiting ??= setTimeout(showNow, renderDelayMs);
  }

  async function follow(): Promise<void> {
    run?.abort();
    run = new AbortController();
    const { signal } = run;
    // A stream that starts from the beginning replaces the earlier transcript.
    let live = cursor === 0n ? EMPTY_CONFERENCE_LIVE_STATE : seen.live;
    lastEventAt = Date.now();
    seen = { ...seen, isGivenUp: false };
    try {
      const end = await streamConferenceSessionEvents({
        ...broadcast,
        afterSequence: cursor,
        signal,
        onConnection: (lost) => signal.aborted || change({ lost, reached: true }),
        onEvent(event) {
          if (signal.aborted) return;
          live = reduceConferenceLiveState(live, event);
          cursor = event.sequence;
          lastEventAt = Date.now();
          change({ live, lost: false, failure: undefined, hasEnded: false });
        },
        async recover() {
          if (cursor === 0n) throw new Error('The broadcast cannot be read from its beginning');
          live = EMPTY_CONFERENCE_LIVE_STATE;
          cursor = 0n;
          return { sequence: cursor };
        },
      });
      if (signal.aborted) return;
      if (end === 'exhausted') {
        change({ lost: true, isGivenUp: true });
      } else {
        // If the broadcast continues after all, its events are numbered from the beginning.
        cursor = 0n;
        change({ lost: false, hasEnded: true });
      }
    } catch (failure) {
      if (signal.aborted) return;
      change({ failure });
    }
    run = undefined;
  }

  return {
    /** Connects, unless there is a connection already. */
    resume(): void {
      if (!run) void follow();
    },
    retry(): void {
      change({ lost: false, failure: undefined });
      void follow();
    },
    /**
     * Shows the latest state and replaces a dead connection. Called when the page becomes visible or the network
     * returns.
     */
    wake(): void {
      showNow();
      if (run && (seen.lost || Date.now() - lastEventAt > silenceTimeoutMs)) void follow();
    },
    stop(): void {
      run?.abort();
      run = undefined;
      clearTimeout(waiting);
      waiting = undefined;
    },
  };
}
