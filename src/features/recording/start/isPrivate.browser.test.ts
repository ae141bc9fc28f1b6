import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';
import { momentsApi } from '#models/moments/api.ts';
import { shareApi } from '#models/shares/api.ts';
import { resetSession } from '#transport/session/generation.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';
import { isPrivate } from './isPrivate.ts';

test.each<[string, boolean, (momentId: number, accessToken: string) => Promise<unknown>]>([
  ['that nobody else reads', true, async () => {}],
  ['with a link', false, (id) => shareApi.createShare(id, { content_mode: 'follow_recording' })],
  [
    'that was put into a project on another device',
    false,
    (id, token) =>
      service.post('/projects/sample-tool-library/moments:link', { momentIds: [id] }, token),
  ],
  [
    'of which the service cannot tell',
    false,
    () => service.script('GET /projects', { status: 503 }, 9),
  ],
])('a recording %s is private: %s', async (_, expected, change) => {
  await service.reset();
  resetSession();
  const tokens = await service.signIn();
  storeTokens(tokens);
  const { id: momentId } = await momentsApi.createMoment({ title: 'Lost' });
  await change(momentId, tokens.access_token);
  expect(await isPrivate(accessTokenUserId()!, { start: undefined, momentId })).toBe(expected);
});
