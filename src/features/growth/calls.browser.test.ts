import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';
import { storeTokens } from '#transport/session/tokens.ts';
import { growthApi } from './api.ts';

test('whoever asks after a check-in hears of it, though an earlier answer is still on its way', async () => {
  storeTokens(await service.signIn());
  await service.hold('GET /growth/home');
  const earlier = growthApi.getGrowthHome();
  await expect.poll(async () => (await service.requests()).at(-1)?.path).toBe('/growth/home');
  await growthApi.checkIn();
  await expect(growthApi.getGrowthHome()).resolves.toMatchObject({ checked_in_today: true });
  await service.release();
  await earlier;
});
