import {
  type ConferenceLiveState,
  EMPTY_CONFERENCE_LIVE_STATE,
} from '#features/live/events/liveState.ts';
import { reduceConferenceLiveState } from '#features/live/events/reduceLiveState.ts';
import { streamConferenceSessionEvents } from '#features/live/events/sessionEvents.ts';

export interface SeenBroadcast {
  live: ConferenceLiveState;
  /** There has been a connection: if something was said, it will be here in a moment. */
  reached: boolean;
  /** Nothing arrives at the moment. */
  lost: boolean;
  /** It is lost, and nobody tries again by themselves. */
  isGivenUp: boolean;
  /** Why it will not arrive by itself. */
  failure?: unknown;
  /** It said that it is over. */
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
  /** 0 for a running session whose broadcast has no id yet. */
  broadcastId: number;
}

/** The page is drawn once for all that arrives within so many milliseconds. */
const patience = 100;
/** A connection that was silent for so long may be dead, though nobody has told. */
const longSilence = 20_000;

/** Follows what is said in a broadcast. Each word comes once, however often the connection is lost. */
export function broadcastFollower(broadcast: Broadcast, show: (seen: SeenBroadcast) => void) {
  let seen = unseenBroadcast;
  /** The last event that was heard; the next connection goes on after it. */
  let cursor = 0n;
  let heardAt = 0;
  let run: AbortController | undefined;
  let waiting: ReturnType<typeof setTimeout> | undefined;

  function showNow(): void {
    clearTimeout(waiting);
    waiting = undefined;
    show(seen);
  }
  function change(step: Partial<SeenBroadcast>): void {
    seen = { ...seen, ...step };
    // Nobody sees a hidden page; it is brought up to date when it is shown.
    if (!document.hidden) waiting ??= setTimeout(showNow, patience);
  }

  async function follow(): Promise<void> {
    run?.abort();
    run = new AbortController();
    const { signal } = run;
    // What is told from the beginning takes the place of what was told before.
    let live = cursor === 0n ? EMPTY_CONFERENCE_LIVE_STATE : seen.live;
    heardAt = Date.now();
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
          heardAt = Date.now();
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
        // Should it go on after all, it is another recording, with a count of its own.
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
    /** Goes on where it was, unless it does already. */
    resume(): void {
      if (!run) void follow();
    },
    retry(): void {
      change({ lost: false, failure: undefined });
      void follow();
    },
    /** Somebody sees the page again, or there is a network again. */
    wake(): void {
      showNow();
      if (run && (seen.lost || Date.now() - heardAt > longSilence)) void follow();
    },
    stop(): void {
      run?.abort();
      run = undefined;
      clearTimeout(waiting);
      waiting = undefined;
    },
  };
}
