import type { ConferenceMediaAccessRecord } from '#models/conferences/mediaAccess.ts';
import { MicrophoneCaptureError, PushUnsupportedError } from '../mediaErrors.ts';
import {
  type ConferenceMediaErrorKind,
  type ConferenceMediaState,
  idleMedia,
} from './mediaState.ts';

/** Asks the service for a way to the media. */
export type JoinMedia = () => Promise<ConferenceMediaAccessRecord>;

/** One attempt to connect, and the connection that it has become. Once it is over, it changes nothing any more. */
export interface MediaAttempt {
  signal: AbortSignal;
  change: (patch: Partial<ConferenceMediaState>) => void;
  /** The connection has ended by itself. */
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

/** Lets one attempt to connect follow the other, and tells how the current one does. */
export function mediaAttempts(report: (state: ConferenceMediaState) => void) {
  let state = idleMedia;
  let current: { control: AbortController; connecting: Promise<void> } | undefined;

  const become = (next: ConferenceMediaState) => report((state = next));

  function end(last: Partial<ConferenceMediaState> = {}): void {
    current?.control.abort();
    current = undefined;
    become({ ...idleMedia, ...last });
  }

  async function run(
    { signal }: AbortController,
    connect: (attempt: MediaAttempt) => Promise<void>,
  ): Promise<void> {
    const whileCurrent =
      <Change>(step: (change: Change) => void) =>
      (change: Change) => {
        if (!signal.aborted) step(change);
      };
    const attempt: MediaAttempt = {
      signal,
      change: whileCurrent((patch) => become({ ...state, ...patch })),
      end: whileCurrent(end),
    };
    try {
      await connect(attempt);
    } catch (error) {
      if (signal.aborted) return;
      end(failedMedia(error));
      throw error;
    }
  }

  return {
    /** Whoever asks while a connection is being made, or stands, shares it. */
    begin(connect: (attempt: MediaAttempt) => Promise<void>): Promise<void> {
      if (current) return current.connecting;
      const control = new AbortController();
      become({ ...idleMedia, status: 'connecting' });
      // The attempt may end before its first wait is over.
      const connecting = Promise.resolve().then(() => run(control, connect));
      current = { control, connecting };
      return connecting;
    },
    end,
  };
}

/** Refuses a way that was made for the others: for whoever sends, or for whoever watches. */
export function expectRole(
  { can_publish }: ConferenceMediaAccessRecord,
  isPublisher: boolean,
): void {
  if (can_publish !== isPublisher)
    throw new Error('conference media permission does not match the requested role');
}
