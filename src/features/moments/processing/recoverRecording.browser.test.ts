/*
 * Exercises the moment store against a test service while the recording of a moment is still kept
 * on this device. The setup signs in, creates the moment and keeps a file for it, and leaves the
 * two ids in variables that the tests share. One test lets an upload fail and then repeats it, and
 * the other deletes the moment.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';
import { momentsApi } from '#models/moments/api.ts';
import { recordings } from '#features/upload/copies/copyStore.ts';
import { keepFile } from '#features/upload/copies/keepFile.ts';
import { beginPeriod } from '#features/upload/copies/period.ts';
import { useMomentStore } from '../momentStore.ts';

const store = () => useMomentStore.getState();
let momentId: number;
let localId: string;
/** Other tests store recordings on this device, too, so look only for this one. */
const kept = () => recordings.get(localId);

/** Creates a moment whose recording is still on this device. */
beforeEach(async () => {
  await service.reset();
  resetSession();
  storeTokens(await service.signIn('new@example.com'));
  // The user id comes from the access token, so the tokens must be stored first. The period and
  // the kept file both use this id.
  const ownerId = accessTokenUserId()!;
  beginPeriod(ownerId);
  ({ id: momentId } = await store().createMoment({ title: 'Talk', type: 'conversation' }));
  const file = new File(['every second counts'], 'talk.webm', { type: 'audio/webm' });
  const recording = { ownerId, momentId, file, durationSec: 2 };
  ({ localId } = await keepFile(recording));
});

test('uploads the recording that is still on this device, and leaves the processing to the service', async () => {
  // At this point, the recorder is already following the moment.
  const followed = store().watchRecordedMoment(momentId, '');
  // The 400 makes the first attempt reject. The recording must survive that, because the second
  // attempt uploads the same copy.
  await service.script(`POST /moments/${momentId}/sources`, { status: 400 });
  await expect(store().processMoment(momentId)).rejects.toThrow();
  expect(await kept()).toBeDefined();

  await store().processMoment(momentId);
  expect(store().moments[0]!.status).toBe('done');
  expect((await momentsApi.getMoment(momentId)).sources).toHaveLength(1);
  expect(await kept()).toBeUndefined();
  // Let the earlier watcher finish too before checking that no summary job is left in the store.
  await followed;
  expect(store().summaryJobs).toEqual({});
  const asked = (await service.requests()).map(({ path }) => path);
  // The upload alone leads to the summary here, so a request for a processing job would be
  // superfluous.
  expect(asked).not.toContain(`/moments/${momentId}/processing-jobs`);
});

test('deletes the recording on this device together with its moment', async () => {
  await store().deleteMoment(momentId);
  // Polls, because the copy may disappear only after deleteMoment has resolved.
  await expect.poll(kept).toBeUndefined();
});
