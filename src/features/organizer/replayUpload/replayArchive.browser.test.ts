import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { randomUuid } from '#base/random.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import {
  conferenceApi,
  organizerApi,
  ownBroadcastApi,
  programmeApi,
} from '#records/conferences/api.ts';
import { recoverConferenceReplayUploads } from './recoverReplays.ts';
import { ConferenceReplayArchive } from './replayArchive.ts';
import { allReplayManifests, putReplayManifest } from './stagedReplays.ts';

beforeEach(async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
});

const slug = 'harbour-day';

/** A broadcast that has just begun, with its picture. */
async function openBroadcast() {
  const { items } = await organizerApi.listMyConferences();
  const { conference_id: conferenceId } = items.find((conference) => conference.slug === slug)!;
  const form = { title: 'Buoys', starts_at: '2030-01-01T09:00:00Z' };
  const made = await programmeApi.createConferenceSession(conferenceId, form, randomUuid());
  const sessionId = made.session_id;
  await programmeApi.publishConferenceSession(conferenceId, sessionId, true, made.etag);
  const { broadcast_id: broadcastId } = await ownBroadcastApi.prepareConferenceBroadcast(
    conferenceId,
    sessionId,
    randomUuid(),
  );
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('2d')!;
  const painting = setInterval(() => context.fillRect(0, 0, 9, 9), 40);
  const ownerUserId = useAuthStore.getState().user!.id;
  const owner = { ownerUserId, conferenceId, sessionId, broadcastId };
  const archive = ConferenceReplayArchive.start(owner, canvas.captureStream());
  return {
    archive,
    recover: () => recoverConferenceReplayUploads(ownerUserId),
    async end() {
      clearInterval(painting);
      await ownBroadcastApi.completeConferenceBroadcast(conferenceId, sessionId, broadcastId);
    },
    async replay() {
      const detail = await conferenceApi.getConferenceSession(slug, sessionId);
      return detail.broadcast?.replay?.video;
    },
  };
}

test('the video of a broadcast becomes its replay, without the pauses', async () => {
  await service.script('POST *replay-uploads:initiate', { delayMs: 2000 });
  const { archive, end, replay } = await openBroadcast();
  // What is shown while the service is asked belongs to it.
  await archive.opened;
  expect(archive.durationMs).toBeGreaterThan(2000);
  archive.pause();
  const length = archive.durationMs;
  await new Promise((resolve) => setTimeout(resolve, 300));
  await Promise.all([archive.stop(), archive.stop()]);
  expect(archive.durationMs).toBe(length);
  await end();
  await expect.poll(replay).toMatchObject({ status: 'ready', duration_ms: length });
  expect(await allReplayManifests()).toEqual([]);
});

test('a video that could not be sent is finished by the next visit, but not while it is recorded', async () => {
  const { archive, recover, end, replay } = await openBroadcast();
  await expect.poll(() => archive.durationMs).toBeGreaterThan(2500);
  await recover();
  expect(await allReplayManifests()).toHaveLength(1);
  await service.script('POST *parts/1:initiate', { status: 503 }, 9);
  await expect(archive.stop()).rejects.toThrow('503');
  await end();
  expect(await replay()).toMatchObject({ status: 'processing' });
  await service.reset();
  // The next one began a minute later in the sound: until then, lines belong to this one.
  const [left] = await allReplayManifests();
  await putReplayManifest({ ...left!, soundStartMs: 0 });
  const next = { replayUploadId: 'next', startedAtMs: Date.now(), soundStartMs: 59_999.9 };
  await putReplayManifest({ ...left!, ...next });
  await recover();
  await expect.poll(replay).toMatchObject({ status: 'ready', duration_ms: 60_000 });
  expect(await allReplayManifests()).toEqual([]);
});
