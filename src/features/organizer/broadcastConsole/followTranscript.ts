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

const unread: RemoteTranscript = {
  remoteLiveState: undefined,
  transcriptConnection: 'idle',
  transcriptError: undefined,
};

function connectionOf(seen: SeenBroadcast): ConsoleTranscriptConnection {
  if (seen.failure) return 'error';
  if (seen.hasEnded || seen.isGivenUp) return 'idle';
  return seen.reached && !seen.lost ? 'connected' : 'connecting';
}

function errorOf({ failure, isGivenUp }: SeenBroadcast): string | undefined {
  if (failure) return errorMessage(failure);
  return isGivenUp ? t('conference.transcriptConnectionLost') : undefined;
}

/** Creates the connection through which an organizer reads the live transcript of another device's recording. */
export function transcriptFollower() {
  const store = createStore<RemoteTranscript>(() => unread);
  let following: AbortController | undefined;

  const show = (seen: SeenBroadcast) =>
    store.setState({
      remoteLiveState: seen.live,
      transcriptConnection: connectionOf(seen),
      transcriptError: errorOf(seen),
    });

  function disconnect(): void {
    following?.abort();
    following = undefined;
    store.setState(unread);
  }

  return {
    store,
    connect(broadcast: Parameters<typeof broadcastFollower>[0]): void {
      if (store.getState().transcriptConnection === 'connecting') return;
      disconnect();
      show(unseenBroadcast);
      following = new AbortController();
      const { signal } = following;
      const follower = broadcastFollower(broadcast, show);
      signal.addEventListener('abort', follower.stop);
      onFocusOrReconnect(follower.wake, signal);
      follower.resume();
    },
    disconnect,
  };
}
