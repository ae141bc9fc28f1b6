import { withCrossTabLock } from '#base/withCrossTabLock.ts';
import { noteGuest } from './guest.ts';
import { lastingToken } from './lastingToken.ts';
import { windowToken } from './windowToken.ts';

/** Where several people are signed in, a new window belongs to whoever was at the device last: it may be a link of theirs. */
export function followUse(): void {
  const noteUser = () => {
    noteGuest();
    const userId = windowToken.owner();
    if (userId !== undefined && lastingToken.isEarlier(userId))
      void withCrossTabLock('refresh', async () => lastingToken.bringForward(userId));
  };
  for (const event of ['pointerdown', 'keydown'])
    window.addEventListener(event, noteUser, { capture: true });
}
