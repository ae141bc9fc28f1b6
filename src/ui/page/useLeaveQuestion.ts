import { useEffect, useEffectEvent } from 'react';
import { type Location, useBlocker } from 'react-router';

/** Asks whoever is about to go elsewhere in the application, where something would be lost by that. */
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
