import {
  type ConferenceLiveState,
  EMPTY_CONFERENCE_LIVE_STATE,
} from '#features/live/events/liveState.ts';
import { reduceConferenceLiveState } from '#features/live/events/reduceLiveState.ts';
import { streamConferenceSessionEvents } from '#features/live/events/sessionEvents.ts';

/**
 * The connection to a live transcript. `retrying`: a lost connection is opened again automatically. `disconnected`: it
 * no longer is. `ended` and `failed` last until the next event, because the stream may end or fail again at once.
 */
type TranscriptConnection =
  | 'connecting'
  | 'open'
  | 'retrying'
  | 'disconnected'
  | 'ended'
  | 'failed';

export interface SeenBroadcast {
  live: ConferenceLiveState;
  connection: TranscriptConnection;
  /** Why the broadcast can't be read. Set if `connection` is `failed`. */
  failure?: unknown;
}

export const unseenBroadcast: SeenBroadcast = {
  live: EMPTY_CONFERENCE_LIVE_STATE,
  connection: 'connecting',
};

export const isConnectionLost = ({ connection }: SeenBroadcast): boolean =>
  ['retrying', 'disconnected', 'failed'].includes(connection);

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

  async function startRun(): Promise<void> {
    run?.abort();
    run = new AbortController();
    const { signal } = run;
    // A stream that starts from the beginning replaces the earlier transcript.
    let live = cursor === 0n ? EMPTY_CONFERENCE_LIVE_STATE : seen.live;
    lastEventAt = Date.now();
    try {
      const end = await streamConferenceSessionEvents({
        ...broadcast,
        afterSequence: cursor,
        signal,
        onConnection(isLost) {
          if (signal.aborted || ['ended', 'failed'].includes(seen.connection)) return;
          change({ connection: isLost ? 'retrying' : 'open' });
        },
        onEvent(event) {
          if (signal.aborted) return;
          live = reduceConferenceLiveState(live, event);
          cursor = event.sequence;
          lastEventAt = Date.now();
          change({ live, connection: 'open', failure: undefined });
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
        change({ connection: 'disconnected', failure: undefined });
      } else {
        // If the broadcast continues after all, its events are numbered from the beginning.
        cursor = 0n;
        change({ connection: 'ended', failure: undefined });
      }
    } catch (failure) {
      if (signal.aborted) return;
      change({ connection: 'failed', failure });
    }
    run = undefined;
  }

  return {
    /** Connects, unless there is a connection already. */
    resume(): void {
      if (!run) void startRun();
    },
    retry(): void {
      change({ connection: 'connecting', failure: undefined });
      void startRun();
    },
    /**
     * Shows the latest state and replaces a dead connection. Called when the page becomes visible or the network
     * returns.
     */
    wake(): void {
      showNow();
      const isSilent = Date.now() - lastEventAt > silenceTimeoutMs;
      if (run && (isConnectionLost(seen) || isSilent)) void startRun();
    },
    stop(): void {
      run?.abort();
      run = undefined;
      clearTimeout(waiting);
      waiting = undefined;
    },
  };
}
