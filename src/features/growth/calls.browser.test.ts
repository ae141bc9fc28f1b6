/*
 * Checks that reading the state after a check-in doesn't return the result of a request that was
 * sent before it.
 */
import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';
import { storeTokens } from '#transport/session/tokens.ts';
import { growthApi } from './api.ts';

test('loads the new state after a check-in, even if an earlier request for the state is still running', async () => {
  storeTokens(await service.signIn());
  await service.hold('GET /growth/home');
  const earlier = growthApi.getGrowthHome();
  // The check-in must not start until the held request has reached the service, or the order under
  // test isn't certain.
  await expect.poll(async () => (await service.requests()).at(-1)?.path).toBe('/growth/home');
  await growthApi.checkIn();
  await expect(growthApi.getGrowthHome()).resolves.toMatchObject({ checked_in_today: true });
  // Released only after the assertion, which proves that the new read didn't wait for the old one.
  await service.release();
  await earlier;
});
