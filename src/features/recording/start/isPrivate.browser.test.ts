import { service } from '#base/testing/service.ts';
import { expect, test, vi } from 'vitest';
import { momentsApi } from '#models/moments/api.ts';
import { shareApi } from '#models/shares/api.ts';
import { resetSession } from '#transport/session/generation.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';
import { isPrivate } from './isPrivate.ts';

// Wait without a timeout, because a busy test machine may answer late.
vi.mock('#base/withSoftTimeout.ts', () => ({ withSoftTimeout: (work: unknown) => work }));

const change = (what: 'link' | 'unlink', id: number, token: string) =>
  service.post(`/projects/sample-tool-library/moments:${what}`, { momentIds: [id] }, token);

const isLostPrivate = (momentId: number) =>
  isPrivate(accessTokenUserId()!, { start: undefined, momentId });

test.each<[string, boolean, (momentId: number, accessToken: string) => Promise<unknown>]>([
  ['that nobody else reads', true, async () => {}],
  [
    'with a share link',
    false,
    (id) => shareApi.createShare(id, { content_mode: 'follow_recording' }),
  ],
  [
    'that another device has added to a project',
    false,
    async (id, token) => {
      const { id: otherId } = await momentsApi.createMoment({ title: 'Other' });
      await change('link', otherId, token);
      expect(await isLostPrivate(id)).toBe(true);
      await change('unlink', otherId, token);
      await change('link', id, token);
    },
  ],
  [
    'whose projects the service cannot list',
    false,
    () => service.script('GET /projects', { status: 503 }, 9),
  ],
])('a recording %s is private: %s', async (_, expected, meanwhile) => {
  await service.reset();
  resetSession();
  const tokens = await service.signIn();
  storeTokens(tokens);
  const { id: momentId } = await momentsApi.createMoment({ title: 'Lost' });
  await meanwhile(momentId, tokens.access_token);
  expect(await isLostPrivate(momentId)).toBe(expected);
});
