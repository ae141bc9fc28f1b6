/*
 * Tests the way from a recording made without a network to a saved moment. It records while
 * requests to both upload routes are dropped, keeps a copy on the device, and lets `sendWholeFile`
 * try in vain. Once the network is back, the sound must arrive without another call from the test.
 */
import { service } from '#base/testing/service.ts';
import { expect, test, vi } from 'vitest';
import { abortableDelay } from '#base/abortable.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { RealtimeFinishHandle } from '#features/realtime/transcription.ts';
import { storedCopies } from '#features/upload/copies/copyDatabase.ts';
import { SegmentedRecordingUploadPendingError } from '#features/upload/pieces/failures.ts';
import { startRecording } from '#features/upload/pieces/testRecording.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';
import { beginLocalCommit } from '#features/recorder/localCommits.ts';
import { type PreparedTake, Take } from '../take/take.ts';
import { sendWholeFile } from './directRoad.ts';
import { keepCopyOf, type RecordingFinish } from './recordingFinish.ts';

test('a recording that nobody could send for minutes is sent as soon as there is a network', async () => {
  await service.reset();
  storeTokens(await service.signIn('new@example.com'));
  const ownerId = accessTokenUserId()!;
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  await service.script('* /recording-uploads*', { drop: 'request' }, 99);
  await service.script('* /moment-assets*', { drop: 'request' }, 99);

  const identity = { title: 'Far away', occurredAt: '2026-03-05T10:00:00Z', idempotencyKey: 'far' };
  const recording = await startRecording({ ownerId, target: { fallback: identity } });
  await abortableDelay(500);
  const segmented = recording.capture.stop();
  await recording.stop();
  await segmented.captureComplete();
  // Neither this target nor the handle below names a moment, so the moment has to come from
  // `identity`, whose title the test searches for later.
  await segmented.setTarget({ realtimeFinalized: false });
  const take = Object.assign(new Take({ ownerId, source: 'microphone', mimeType: 'audio/webm' }), {
    identity,
    copies: { memory: { release() {} } },
  }) as unknown as PreparedTake;
  const finish: RecordingFinish = {
    take,
    handle: { momentId: () => undefined, finalized: () => false } as RealtimeFinishHandle,
    signal: new AbortController().signal,
    durationSec: 1,
    commit: beginLocalCommit(),
    pieces: segmented,
  };
  await keepCopyOf(finish, await segmented.localRecording());
  // A rejection is ignored here, because the test judges only what is saved and kept in the end.
  await sendWholeFile(finish, new SegmentedRecordingUploadPendingError()).catch(() => {});

  await service.reset();
  online.mockRestore();
  // Restoring the spy changes what `navigator.onLine` returns but fires no event, so the event is
  // sent by hand.
  window.dispatchEvent(new Event('online'));
  const saved = async () =>
    (await momentsApi.listMoments()).moments.filter(({ title }) => title === identity.title);
  // A length of exactly one also rules out a second moment, as the sound exists both in pieces and
  // as a whole file.
  await expect.poll(saved).toHaveLength(1);
  const kept = async () =>
    ((await storedCopies.getAll()) as { fallbackMoment?: { title: string } }[]).filter(
      ({ fallbackMoment }) => fallbackMoment?.title === identity.title,
    );
  await expect.poll(kept).toEqual([]);
});
