import { pollWhileOnline } from '#base/pollWhileOnline.ts';
import { storedKeys } from '#base/stored.ts';
import { untilIdle } from '#base/whenIdle.ts';
import { associationPrefix } from '#features/continuity/opening/associations.ts';

const intervalMs = 10_000;

/**
 * Regularly finishes interrupted recordings whose broadcasts have ended, on every page of the application. Returns a
 * function that stops this.
 */
export const watchLeftRecordings = (userId: number): (() => void) =>
  pollWhileOnline(async () => {
    await untilIdle();
    if (storedKeys(associationPrefix(userId)).length === 0) return;
    const { finishLeftRecordings } = await import('./finishLeftRecordings.ts');
    await finishLeftRecordings(userId);
  }, intervalMs);
