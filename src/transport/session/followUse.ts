import { withCrossTabLock } from '#base/withCrossTabLock.ts';
import { lastingToken, windowToken } from './storedTokens.ts';

/** Of two people who stay signed in, a new window belongs to whoever was at the device last: it may be a link of theirs. */
export function followUse(): void {
  const bringForward = () => {
    const userId = windowToken.owner();
    if (userId !== undefined && lastingToken.isEarlier(userId))
      void withCrossTabLock('refresh', async () => lastingToken.bringForward(userId));
  };
  for (const event of ['pointerdown', 'keydown'])
    window.addEventListener(event, bringForward, { capture: true });
}
