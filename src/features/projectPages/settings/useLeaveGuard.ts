/*
 * Holds back a navigation to another path or query while something is unsaved, then continues or
 * cancels it depending on what `mayLeave` resolves to.
 */
import { useEffect, useEffectEvent } from 'react';
import { useBlocker } from 'react-router';
import { useUnloadWarning } from '#ui/page/useUnloadWarning.ts';

/** Asks whoever is about to go elsewhere with something unsaved. */
export function useLeaveGuard(
  isUnsaved: boolean,
  isStillWanted: () => boolean,
  mayLeave: () => Promise<boolean>,
): void {
  useUnloadWarning(isUnsaved);
  const blocker = useBlocker(
    ({ currentLocation: here, nextLocation: there }) =>
      isUnsaved &&
      isStillWanted() &&
      (here.pathname !== there.pathname || here.search !== there.search),
  );
  // Being an effect event, this sees the latest `blocker` and `mayLeave`, so the effect can depend
  // on the state alone and doesn't ask again on every render.
  const ask = useEffectEvent(async () => {
    if (await mayLeave()) blocker.proceed?.();
    else blocker.reset?.();
  });
  useEffect(() => {
    if (blocker.state === 'blocked') void ask();
  }, [blocker.state]);
}
