/*
 * Checks that `stop` also forgets the cancelled render timer, because `change` starts a new one
 * only while `waiting` is undefined.
 */
import { expect, test, vi } from 'vitest';
import { broadcastFollower } from './followBroadcast.ts';

test('shows a broadcast that was stopped before its first update and then resumed', async () => {
  const show = vi.fn();
  const follower = broadcastFollower({ slug: 'looms', sessionId: 1, broadcastId: 1 }, show);
  follower.retry();
  follower.stop();
  follower.retry();
  await expect.poll(() => show.mock.calls.length).toBe(1);
  follower.stop();
});
