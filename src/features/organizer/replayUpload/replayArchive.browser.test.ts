/*
 * Drives recording, upload and recovery in a real browser: a canvas stream feeds the recorder,
 * pieces go through IndexedDB, and a scripted service answers or refuses requests. Each test opens
 * a broadcast, disturbs one step, then ends the broadcast and polls until its replay is ready.
 * Tests of recovery depend on the lock: a video is left alone until its archive has stopped or
 * failed, which releases the lock but keeps the records.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test, vi } from 'vitest';
import { randomUuid } from '#base/random.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { conferenceApi, organizerBroadcastApi } from '#models/conferences/api.ts';
import { publishTestSession } from '../testSession.ts';
import { recoverConferenceReplayUploads } from './recoverReplays.ts';
import { ConferenceReplayArchive } from './replayArchive.ts';
import {
  allReplayManifests,
  deleteReplayUploadRecords,
  keptReplayChunks,
  putReplayChunk,
  putReplayManifest,
} from './stagedReplays.ts';

// The signed-in user becomes the owner of each recording, and recovery skips videos whose owner
// has another id.
beforeEach(async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
});

/** Opens a broadcast and starts to record its video. */
async function openBroadcast() {
  const {
    conference,
    conference_id: conferenceId,
    session_id: sessionId,
  } = await publishTestSession();
  const { broadcast_id: broadcastId } = await organizerBroadcastApi.prepareConferenceBroadcast(
    conferenceId,
    sessionId,
    randomUuid(),
  );
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('2d')!;
  // A captured canvas delivers a new picture only when something is drawn, so without this timer
  // the video would stay almost empty.
  const painting = setInterval(() => context.fillRect(0, 0, 9, 9), 40);
  const ownerUserId = useAuthStore.getState().user!.id;
  const owner = { ownerUserId, conferenceId, sessionId, broadcastId };
  const program = canvas.captureStream();
  const onFailure = vi.fn();
  const archive = ConferenceReplayArchive.start(owner, program, onFailure);
  return {
    archive,
    program,
    onFailure,
    recover: () => recoverConferenceReplayUploads(ownerUserId),
    async end() {
      clearInterval(painting);
      await organizerBroadcastApi.completeConferenceBroadcast(conferenceId, sessionId, broadcastId);
    },
    async replay() {
      const detail = await conferenceApi.getConferenceSession(conference.slug, sessionId);
      return detail.broadcast?.replay?.video;
    },
  };
}

test('turns the video of a broadcast into its replay, without pauses and without the time in which the device slept', async () => {
  // The first request fails and the second takes a second to answer. Recording must go on through
  // both, hence the expected length of at least 2000 ms.
  await service.script('POST *replay-uploads:initiate', { status: 500 });
  await service.script('POST *replay-uploads:initiate', { delayMs: 1000 });
  const { archive, end, replay } = await openBroadcast();
  // The video also contains the time before the service has answered.
  await archive.opened;
  expect(archive.durationMs).toBeGreaterThanOrEqual(2000);
  // Bound before the spy replaces it, otherwise the mock would call itself.
  const now = Date.now.bind(Date);
  // The clock jumps 14 hours ahead, as after sleep. Had the jump been counted, the length would
  // exceed 50,000,000 ms instead of staying below 60,000.
  vi.spyOn(Date, 'now').mockImplementation(() => now() + 14 * 60 * 60_000);
  archive.pause();
  const length = archive.durationMs;
  expect(length).toBeLessThan(60_000);
  await new Promise((resolve) => setTimeout(resolve, 300));
  // The second call gets the promise of the first, so the upload is completed only once.
  await Promise.all([archive.stop(), archive.stop()]);
  expect(archive.durationMs).toBe(length);
  await end();
  await expect.poll(replay).toMatchObject({ status: 'ready', duration_ms: length });
  expect(await allReplayManifests()).toEqual([]);
});

test('reports a failure of the recorder at once, and uses the video up to that point as the replay', async () => {
  const { archive, program, onFailure, end, replay } = await openBroadcast();
  await archive.opened;
  await expect.poll(() => archive.durationMs).toBeGreaterThan(1000);
  expect(onFailure).not.toHaveBeenCalled();
  // A recorder fails and stops by itself when the tracks of its stream change, so adding a foreign
  // track provokes a genuine error.
  const [other] = document.createElement('canvas').captureStream().getTracks();
  program.addTrack(other!);
  await expect.poll(() => onFailure.mock.calls).toHaveLength(1);
  await archive.stop();
  await end();
  await expect.poll(replay).toMatchObject({ status: 'ready' });
});

test('stops the video when the disk is full, and uses the video up to that point as the replay', async () => {
  const { archive, onFailure, end, replay } = await openBroadcast();
  await archive.opened;
  const stored = async () => {
    const [manifest] = await allReplayManifests();
    return (await keptReplayChunks(manifest!.replayUploadId)).length;
  };
  await expect.poll(stored).toBeGreaterThan(1);
  // Only the next write fails. The chunks stored earlier remain, and stop() can still save the
  // manifest and upload them.
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementationOnce(() => {
    throw new DOMException('No space left', 'QuotaExceededError');
  });
  await expect.poll(() => onFailure.mock.calls).toHaveLength(1);
  await archive.stop();
  await end();
  await expect.poll(replay).toMatchObject({ status: 'ready' });
});

test('finishes a failed upload on the next visit, but not while the video is still being recorded', async () => {
  const { archive, recover, end, replay } = await openBroadcast();
  await expect.poll(() => archive.durationMs).toBeGreaterThan(2500);
  // The archive still holds the lock, so recovery has to pass over this video.
  await recover();
  expect(await allReplayManifests()).toHaveLength(1);
  await service.script('POST *parts/1:initiate', { status: 503 }, 9);
  // The upload fails before completion, so the records stay on the device, while the lock is
  // released for the next recovery.
  await expect(archive.stop()).rejects.toThrow('503');
  await end();
  expect(await replay()).toMatchObject({ status: 'processing' });
  await service.reset();
  // The next video began one minute later, so this video has to last a minute.
  const [left] = await allReplayManifests();
  // Recovery takes the distance between both sound starts: 59,999.9 - 0 rounds to 60,000 ms, which
  // is more than the few seconds recorded.
  const next = { replayUploadId: 'next', startedAtMs: Date.now(), soundStartMs: 59_999.9 };
  await putReplayManifest({ ...left!, ...next });
  // Not awaited, so that the record can change while recovery is running.
  const recovering = recover();
  // During the recovery, the window that made the recording updates its record.
  await putReplayManifest({ ...left!, soundStartMs: 0 });
  await recovering;
  await expect.poll(replay).toMatchObject({ status: 'ready', duration_ms: 60_000 });
  // Recovery keeps this record, because the service has no such upload and the video is far
  // younger than 30 days.
  await deleteReplayUploadRecords('next');
  expect(await allReplayManifests()).toEqual([]);
});

test('uploads a video on the next visit if its page was lost before the service had assigned an id', async () => {
  await service.script('POST *replay-uploads:initiate', { status: 503 }, 99);
  const { archive, recover, end, replay } = await openBroadcast();
  // Gives undefined until both the manifest and its first chunk are stored.
  const filmed = async () => {
    const [manifest] = await allReplayManifests();
    const [chunk] = manifest ? await keptReplayChunks(manifest.replayUploadId) : [];
    return chunk && { manifest: manifest!, chunk };
  };
  await expect.poll(filmed).toBeDefined();
  // Leaves a copy of the video, as another page would.
  const { manifest, chunk } = (await filmed())!;
  // Nobody holds a lock for this id, so recovery may take the copy, whereas the original stays
  // locked by its archive.
  await putReplayManifest({ ...manifest, replayUploadId: 'left' });
  await putReplayChunk('left', 1, chunk.blob);
  await service.reset();
  await recover();
  await archive.stop();
  await end();
  // The recovered copy and the archive's own video belong to the same broadcast, and both end up
  // in the replay.
  await expect.poll(replay).toMatchObject({ status: 'ready', part_count: 2 });
  expect(await allReplayManifests()).toEqual([]);
});

test('uploads a video on the next visit if the disk was too full to store it under its new id', async () => {
  await service.script('POST *replay-uploads:initiate', { delayMs: 3000 });
  // Breaks the move to the new id. The upload exists by then, so the archive gives up recording
  // but doesn't delete what it has stored.
  vi.spyOn(IDBObjectStore.prototype, 'delete').mockImplementationOnce(() => {
    throw new DOMException('No space left', 'QuotaExceededError');
  });
  const { archive, recover, end, replay } = await openBroadcast();
  await expect(archive.opened).rejects.toThrow('No space left');
  await recover();
  await end();
  await expect.poll(replay).toMatchObject({ status: 'ready' });
});

test('keeps a video whose sender has lost access for 30 days, and uploads it if they get access again', async () => {
  const { archive, recover, end, replay } = await openBroadcast();
  await archive.opened;
  await service.script('POST *parts/1:initiate', { status: 404 });
  // Record at least one picture.
  await new Promise((resolve) => setTimeout(resolve, 300));
  await expect(archive.stop()).rejects.toThrow('404');
  await end();
  const [left] = await allReplayManifests();
  const day = 24 * 60 * 60_000;
  // At 31 days, this copy is just past the limit of 30 days, while the original has only just
  // started.
  await putReplayManifest({ ...left!, replayUploadId: 'old', startedAtMs: Date.now() - 31 * day });
  // One refusal for each of the two videos. The first recovery uses up both, so the second one
  // reaches the upload again.
  await service.script('GET /organizer/conference-replay-uploads/*', { status: 404 }, 2);
  await recover();
  // Only the old copy is deleted. The refusal alone doesn't cost the recent video its records.
  expect(await allReplayManifests()).toMatchObject([{ replayUploadId: left!.replayUploadId }]);

  await recover();
  await expect.poll(replay).toMatchObject({ status: 'ready' });
  expect(await allReplayManifests()).toEqual([]);
});
