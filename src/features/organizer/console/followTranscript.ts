import { createStore } from 'zustand';
import {
  type ConferenceLiveState,
  EMPTY_CONFERENCE_LIVE_STATE,
} from '#features/live/events/liveState.ts';
import { reduceConferenceLiveState } from '#features/live/events/reduceLiveState.ts';
import { streamConferenceSessionEvents } from '#features/live/events/sessionEvents.ts';
import { t } from '#texts/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';

export type ConsoleTranscriptConnection = 'idle' | 'connecting' | 'connected' | 'error';

export interface RemoteTranscript {
  /** What is said in the broadcast. Present once somebody wants to read it. */
  remoteLiveState?: ConferenceLiveState;
  transcriptConnection: ConsoleTranscriptConnection;
  /** Why nothing more comes. */
  transcriptError?: string;
}

interface RemoteBroadcast {
  slug: string;
  sessionId: number;
  broadcastId: number;
}

/** A long transcript arrives word by word, and is drawn once for all that comes within so many milliseconds. */
const patience = 100;

const unread: RemoteTranscript = {
  remoteLiveState: undefined,
  transcriptConnection: 'idle',
  transcriptError: undefined,
};

/** Lets an organizer read what another device records. */
export function transcriptFollower() {
  const store = createStore<RemoteTranscript>(() => unread);
  let following: AbortController | undefined;

  return {
    store,

    async connect(broadcast: RemoteBroadcast): Promise<void> {
      if (store.getState().transcriptConnection === 'connecting') return;
      following?.abort();
      following = new AbortController();
      const { signal } = following;
      /** Nothing of an earlier broadcast gets into what is read now. */
      const show = (change: Partial<RemoteTranscript>) => signal.aborted || store.setState(change);
      let live = EMPTY_CONFERENCE_LIVE_STATE;
      let waiting: ReturnType<typeof setTimeout> | undefined;
      const showWords = () => {
        waiting = undefined;
        show({ remoteLiveState: live, transcriptConnection: 'connected' });
      };
      show({ ...unread, remoteLiveState: live, transcriptConnection: 'connecting' });
      try {
        const end = await streamConferenceSessionEvents({
          ...broadcast,
          signal,
          onEvent(event) {
            live = reduceConferenceLiveState(live, event);
            waiting ??= setTimeout(showWords, patience);
          },
        });
        const isLost = end === 'exhausted';
        show({
          remoteLiveState: live,
          transcriptConnection: 'idle',
          transcriptError: isLost ? t('conference.transcriptConnectionLost') : undefined,
        });
      } catch (failure) {
        show({
          remoteLiveState: live,
          transcriptConnection: 'error',
          transcriptError: errorMessage(failure),
        });
      }
      clearTimeout(waiting);
    },

    disconnect(): void {
      following?.abort();
      following = undefined;
      store.setState(unread);
    },
  };
}
