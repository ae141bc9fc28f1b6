import { retry } from '#base/retry.ts';
import type { ActiveRecordingSession } from '#features/recorderState/activeRecordings/records.ts';
import { isHttpError, isNotFoundError, isRetryableError } from '#transport/failures/errors.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { nothingObserved, type ObservedRecording } from './observedRecording.ts';

const tryAgainAfterMs = 5000;

/** Aborts the current observation. Only one recording is followed at a time. */
let following = new AbortController();
onSessionReset(() => following.abort());

/** The recording of another device that the user follows here. */
export const useRemoteRecordingObserverStore = createSessionStore(nothingObserved, (set, get) => {
  function reset(): void {
    following.abort();
    set(nothingObserved());
  }

  return {
    reset,

    /** Follows a recording to its end. With `force`, starts again if the recording is already being followed. */
    async observe(session: ActiveRecordingSession, force = false): Promise<void> {
      const runId = session.summary_run.run_id;
      const isObserved = get().runId === runId;
      if (isObserved && !force) return;
      if (!isObserved) {
        reset();
        set({ session, runId, recording: session.recording });
      }
      following.abort();
      following = new AbortController();
      const { signal } = following;
      const change = (changes: Partial<ObservedRecording>) => signal.aborted || set(changes);
      change({ failed: false });
      try {
        const { followSession } = await import('./followSession.ts');
        await retry(
          () => followSession(session, { set: change, get, signal }),
          (failure) => {
            if (!isHttpError(failure) || !isRetryableError(failure)) return undefined;
            change({ failed: true });
            return tryAgainAfterMs;
          },
          signal,
        );
      } catch (failure) {
        const deleted = isNotFoundError(failure);
        change({ deleted, failed: !deleted });
      }
    },
  };
});
