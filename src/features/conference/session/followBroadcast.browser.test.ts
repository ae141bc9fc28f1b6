import { expect, test, vi } from 'vitest';
import { broadcastFollower } from './followBroadcast.ts';

test('a broadcast that stops just before it is drawn is drawn again when it goes on', async () => {
  const show = vi.fn();
  const follower = broadcastFollower({ slug: 'looms', sessionId: 1, broadcastId: 1 }, show);
  follower.retry();
  follower.stop();
  follower.retry();
  await expect.poll(() => show.mock.calls.length).toBe(1);
  follower.stop();
});
