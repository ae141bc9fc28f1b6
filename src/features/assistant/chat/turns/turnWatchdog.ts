import { abortable } from '#base/abortable.ts';
import { sessionChanged } from '#transport/http/httpFailure.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { turnInterrupted } from './turnFailures.ts';

export const firstEventWithinMs = 180_000;
const nextEventWithinMs = 300_000;

/**
 * Runs a turn. Aborts it after a long time without events, when the caller aborts, and when the session of the user
 * ends.
 */
export function withWatchdog<Result>(
  signal: AbortSignal | undefined,
  turn: (signal: AbortSignal, onActivity: () => void) => Promise<Result>,
): Promise<Result> {
  let onActivity: () => void;
  const watch = (stop: (reason: Error) => void) => {
    const giveUp = () => stop(turnInterrupted());
    let timer = setTimeout(giveUp, firstEventWithinMs);
    onActivity = () => {
      clearTimeout(timer);
      timer = setTimeout(giveUp, nextEventWithinMs);
    };
    const leaveSession = onSessionReset(() => stop(sessionChanged()));
    return () => {
      clearTimeout(timer);
      leaveSession();
    };
  };
  return abortable(signal, watch, (inner) => turn(inner, () => onActivity()));
}
