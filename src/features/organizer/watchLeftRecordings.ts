import { pollWhileOnline } from '#base/pollWhileOnline.ts';
import { storedKeys } from '#base/stored.ts';
import { untilIdle } from '#base/whenIdle.ts';
import { associationPrefix } from '#features/continuity/opening/associations.ts';
import { ownParts } from '#transport/session/userStorage.ts';

const intervalMs = 60_000;

/**
 * Regularly finishes interrupted recordings whose broadcasts have ended, on every page of the application. Returns a
 * function that stops this.
 */
export const watchLeftRecordings = (userId: number): (() => void) =>
  pollWhileOnline(async () => {
    await untilIdle();
    if (ownParts('unansweredStarts', userId).length > 0) {
      const { takeBackStarts } = await import('./broadcastConsole/takeBackStarts.ts');
      await takeBackStarts(userId);
    }
    if (storedKeys(associationPrefix(userId)).length === 0) return;
    const { finishLeftRecordings } = await import('./finishLeftRecordings.ts');
    await finishLeftRecordings(userId);
  }, intervalMs);
