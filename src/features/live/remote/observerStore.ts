import type { ActiveRecordingSession } from '#features/recorderState/activeRecordings/records.ts';
import { retry } from '#base/retry.ts';
import { isHttpError, isNotFoundError, isRetryableError } from '#transport/failures/errors.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { type KnownEvents, nothingObserved } from './observedRecording.ts';

const tryAgainAfterMs = 5000;

/** Aborts the current observation. Only one recording is followed at a time. */
let follow = new AbortController();
onSessionReset(() => follow.abort());

/** The recording of another device that the user follows here. */
export const useRemoteRecordingObserverStore = createSessionStore(nothingObserved, (set, get) => {
  let known: KnownEvents = { sequence: 0n };

  function reset(): void {
    follow.abort();
    known = { sequence: 0n };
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
      follow.abort();
      follow = new AbortController();
      const { signal } = follow;
      set({ failed: false, finishing: known.end !== undefined });
      try {
        const { followSession } = await import('./followSession.ts');
        await retry(
          () => followSession(session, known, { set, get, signal }),
          (failure) => {
            if (!isHttpError(failure) || !isRetryableError(failure)) return undefined;
            set({ failed: true });
            return tryAgainAfterMs;
          },
          signal,
        );
      } catch (failure) {
        if (signal.aborted) return;
        const deleted = isNotFoundError(failure);
        set({ deleted, failed: !deleted });
      }
    },
  };
});
