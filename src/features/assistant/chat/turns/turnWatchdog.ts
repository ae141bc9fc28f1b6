import { onSessionReset } from '#transport/session/generation.ts';
import { sessionChanged } from '#transport/http/httpFailure.ts';
import { turnInterrupted } from './turnFailures.ts';

/** In milliseconds. */
export const firstEventWithin = 180_000;
const nextEventWithin = 300_000;

/** Runs a turn that ends when nothing happens for too long, when the caller aborts it, and with its user's session. */
export async function withWatchdog<Result>(
  signal: AbortSignal | undefined,
  turn: (signal: AbortSignal, onActivity: () => void) => Promise<Result>,
): Promise<Result> {
  const control = new AbortController();
  const giveUp = () => control.abort(turnInterrupted());
  const stop = () => control.abort(signal?.reason);
  let timer = setTimeout(giveUp, firstEventWithin);
  if (signal?.aborted) stop();
  signal?.addEventListener('abort', stop);
  const leaveSession = onSessionReset(() => control.abort(sessionChanged()));
  try {
    return await turn(control.signal, () => {
      clearTimeout(timer);
      timer = setTimeout(giveUp, nextEventWithin);
    });
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', stop);
    leaveSession();
  }
}
