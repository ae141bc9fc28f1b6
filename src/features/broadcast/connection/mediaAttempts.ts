import type { ConferenceMediaAccessRecord } from '#models/conferences/mediaAccess.ts';
import { MicrophoneCaptureError, PushUnsupportedError } from '../mediaErrors.ts';
import {
  type ConferenceMediaErrorKind,
  type ConferenceMediaState,
  idleMedia,
} from './mediaState.ts';

/** Requests access to the live media from the service. */
export type JoinMedia = () => Promise<ConferenceMediaAccessRecord>;

/** An attempt to connect, and the resulting connection. After its end, the functions do nothing. */
export interface MediaAttempt {
  signal: AbortSignal;
  change: (patch: Partial<ConferenceMediaState>) => void;
  /** Ends the attempt because the connection was lost. `last` contains the reason. */
  end: (last: Partial<ConferenceMediaState>) => void;
}

function errorKindOf(error: unknown): ConferenceMediaErrorKind {
  if (error instanceof PushUnsupportedError) return 'unsupported';
  return error instanceof MicrophoneCaptureError ? 'device' : 'connection';
}

export const failedMedia = (error: unknown): Partial<ConferenceMediaState> => ({
  status: 'error',
  error,
  errorKind: errorKindOf(error),
});

/** Manages the connection to the live media. There is only one attempt at a time, and its state is reported. */
export function mediaAttempts(report: (state: ConferenceMediaState) => void) {
  let state = idleMedia;
  let current: { control: AbortController; connecting: Promise<void> } | undefined;

  function setState(next: ConferenceMediaState): void {
    state = next;
    report(state);
  }

  /** Ends the current attempt or connection. `last` contains the reason if that was unexpected. */
  function end(last: Partial<ConferenceMediaState> = {}): void {
    current?.control.abort();
    current = undefined;
    setState({ ...idleMedia, ...last });
  }

  async function run(
    { signal }: AbortController,
    connect: (attempt: MediaAttempt) => Promise<void>,
  ): Promise<void> {
    try {
      await connect({
        signal,
        change(patch) {
          if (!signal.aborted) setState({ ...state, ...patch });
        },
        end(last) {
          if (!signal.aborted) end(last);
        },
      });
    } catch (error) {
      if (signal.aborted) return;
      end(failedMedia(error));
      throw error;
    }
  }

  return {
    /** Begins to connect. If there is already a connection or an attempt, returns the promise of that attempt. */
    begin(connect: (attempt: MediaAttempt) => Promise<void>): Promise<void> {
      if (current) return current.connecting;
      const control = new AbortController();
      setState({ ...idleMedia, status: 'connecting' });
      // Start the attempt after `current` is set, because it may end at once.
      const connecting = Promise.resolve().then(() => run(control, connect));
      current = { control, connecting };
      return connecting;
    },
    end,
    /** Changes the state of the current attempt. */
    change(patch: Partial<ConferenceMediaState>): void {
      if (current) setState({ ...state, ...patch });
    },
  };
}

/** Throws if the service has granted the wrong role: an organizer may send, and a viewer may not. */
export function expectRole(
  { can_publish }: ConferenceMediaAccessRecord,
  isPublisher: boolean,
): void {
  if (can_publish !== isPublisher)
    throw new Error('conference media permission does not match the requested role');
}
