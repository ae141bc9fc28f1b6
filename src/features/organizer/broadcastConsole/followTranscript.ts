/*
 * Keeps a store with the live transcript of a broadcast and fills it from a follower, whose states
 * are translated into the few that the organizer sees. `connect` replaces an earlier connection.
 * The follower and its wake-up listener share one abort signal per connection, and `disconnect`
 * aborts it before it clears the store.
 */
import { createStore } from 'zustand';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import {
  broadcastFollower,
  type SeenBroadcast,
  unseenBroadcast,
} from '#features/conference/session/followBroadcast.ts';
import type { ConferenceLiveState } from '#features/live/events/liveState.ts';
import { t } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';

export type ConsoleTranscriptConnection = 'idle' | 'connecting' | 'connected' | 'error';

export interface RemoteTranscript {
  /** The live transcript of the broadcast. Undefined until the organizer opens it. */
  remoteLiveState?: ConferenceLiveState;
  transcriptConnection: ConsoleTranscriptConnection;
  /** The message that explains why the transcript has stopped. */
  transcriptError?: string;
}

/**
 * Lists the undefined fields explicitly, because `setState` merges and would otherwise keep the
 * old transcript and error.
 */
const unread: RemoteTranscript = {
  remoteLiveState: undefined,
  transcriptConnection: 'idle',
  transcriptError: undefined,
};

/** The connection that the organizer sees. */
const shownConnections: Record<SeenBroadcast['connection'], ConsoleTranscriptConnection> = {
  connecting: 'connecting',
  retrying: 'connecting',
  open: 'connected',
  disconnected: 'idle',
  ended: 'idle',
  failed: 'error',
};

/**
 * A lost connection is shown as `idle` but still gets a message, whereas `ended` gives none.
 */
function errorOf({ connection, failure }: SeenBroadcast): string | undefined {
  if (connection === 'failed') return errorMessage(failure);
  return connection === 'disconnected' ? t('conference.transcriptConnectionLost') : undefined;
}

/** Creates the connection through which an organizer reads the live transcript of another device's recording. */
export function transcriptFollower() {
  const store = createStore<RemoteTranscript>(() => unread);
  let request: AbortController | undefined;

  const show = (seen: SeenBroadcast) =>
    store.setState({
      remoteLiveState: seen.live,
      transcriptConnection: shownConnections[seen.connection],
      transcriptError: errorOf(seen),
    });

  function disconnect(): void {
    request?.abort();
    request = undefined;
    store.setState(unread);
  }

  return {
    store,
    connect(broadcast: Parameters<typeof broadcastFollower>[0]): void {
      // `retrying` is shown as `connecting` too, so a call during a retry does nothing. After a
      // failure, a call starts afresh.
      if (store.getState().transcriptConnection === 'connecting') return;
      // Stops the earlier follower first, since both would write to the same store.
      disconnect();
      show(unseenBroadcast);
      request = new AbortController();
      const { signal } = request;
      const follower = broadcastFollower(broadcast, show);
      signal.addEventListener('abort', follower.stop);
      onFocusOrReconnect(follower.wake, signal);
      follower.resume();
    },
    disconnect,
  };
}
