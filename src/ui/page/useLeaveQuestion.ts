import { useEffect, useEffectEvent } from 'react';
import { type Location, useBlocker } from 'react-router';

/**
 * Calls `mayLeave` before the user opens another page, if `wouldLose` returns true. The user stays on the page unless
 * `mayLeave` resolves to true.
 */
export function useLeaveQuestion(
  wouldLose: (there: Location, here: Location) => boolean,
  mayLeave: () => Promise<boolean>,
): void {
  const blocker = useBlocker(({ nextLocation, currentLocation }) =>
    wouldLose(nextLocation, currentLocation),
  );
  const ask = useEffectEvent(async () => {
    if (await mayLeave()) blocker.proceed?.();
    else blocker.reset?.();
  });
  useEffect(() => {
    if (blocker.state === 'blocked') void ask();
  }, [blocker.state]);
}
