/*
 * Checks against the test service which lost recordings count as private. Each case signs in anew,
 * creates one moment, lets its own callback change the service or the stored project, and then
 * asks isPrivate. The answer draws on open share links, on the projects that contain the moment,
 * and on the project that the recording was made for, which is stored under a key derived from the
 * moment id.
 */
import { service } from '#base/testing/service.ts';
import { expect, test, vi } from 'vitest';
import type { KeptRecording } from '#features/continuity/device/keptRecording.ts';
import { recordingProjects } from '#features/projects/recordingProjects.ts';
import { addTestMember } from '#features/projects/testMember.ts';
import { momentsApi } from '#models/moments/api.ts';
import { shareApi } from '#models/shares/api.ts';
import { resetSession } from '#transport/session/generation.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';
import { isPrivate } from './isPrivate.ts';

// Wait without a timeout, because a busy test machine may answer late.
vi.mock('#base/withSoftTimeout.ts', () => ({ withSoftTimeout: (work: unknown) => work }));

const project = { id: 'sample-tool-library', name: 'Tool library' };

const change = (what: 'link' | 'unlink', id: number, token: string) =>
  service.post(`/projects/${project.id}/moments:${what}`, { momentIds: [id] }, token);

const keyOf = (momentId: number) => `key-${momentId}`;

/** Stores for which project the recording was made. The project may not contain the moment yet. */
const recordForProject = async (momentId: number) =>
  recordingProjects(accessTokenUserId()!).remember(keyOf(momentId), project);

const isLostPrivate = (momentId: number) => {
  // isPrivate reads nothing of start but this key, so the cast is enough. Moment 7 is looked up
  // under "key-7", where recordForProject has stored its project.
  const start = { managedMomentIdempotencyKey: keyOf(momentId) } as KeptRecording['start'];
  return isPrivate(accessTokenUserId()!, { start, momentId });
};

test.each<[string, boolean, (momentId: number, accessToken: string) => Promise<unknown>]>([
  ['that nobody else reads', true, async () => {}],
  [
    'with a share link',
    false,
    (id) => shareApi.createShare(id, { content_mode: 'follow_recording' }),
  ],
  ['for a project without other members', true, recordForProject],
  ['in a project without other members', true, (id, token) => change('link', id, token)],
  [
    'for a project that somebody has joined since',
    false,
    async (id) => {
      await recordForProject(id);
      // Being made for the project does not count as being read. Only the member who is added next
      // turns the answer to false.
      expect(await isLostPrivate(id)).toBe(true);
      await addTestMember(project.id);
    },
  ],
  [
    'that another device has added to a project with other members',
    false,
    async (id, token) => {
      const { id: otherId } = await momentsApi.createMoment({ title: 'Other' });
      await change('link', otherId, token);
      // This check loads the projects while the moment is in none of them. The final check can
      // notice the link only if isPrivate loads them again.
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
  // The tokens must be stored before the callback runs, because recordForProject and isLostPrivate
  // take the user id from them.
  storeTokens(tokens);
  const { id: momentId } = await momentsApi.createMoment({ title: 'Lost' });
  await meanwhile(momentId, tokens.access_token);
  expect(await isLostPrivate(momentId)).toBe(expected);
});
