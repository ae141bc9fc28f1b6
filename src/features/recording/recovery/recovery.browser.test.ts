import { service } from '#base/testing/service.ts';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { momentsApi } from '#models/moments/api.ts';
import { managedRecordingApi } from '#features/continuity/api.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { keptRecordingPrefix } from '#features/continuity/device/storedRecording.ts';
import { TestDevice } from '#features/continuity/testDevice.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { applySkinCopy } from '#i18n/tables.ts';
import { t } from '#i18n/texts.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { storedFiles } from '#features/upload/copies/fileDatabase.ts';
import { recordings } from '#features/upload/copies/copyStore.ts';
import { stateOf } from '#features/upload/copies/state.ts';
import { clearDevice } from '#features/upload/copies/testDevice.ts';
import { rebuildWavFromContinuity } from './rebuildWav.ts';
import { startRecordingContinuityRecovery } from './recoveryLoop.ts';
import { finishInterruptedRecording, lookupResumableRecording } from './resumableRecording.ts';
import { refreshSnapshot } from '#features/continuity/snapshots.ts';
import { seal } from '#features/continuity/steps/seal.ts';
import { requestControl } from '#features/continuity/steps/controls.ts';
import { waitForSnapshot } from '#features/continuity/steps/waiting.ts';
import { archiveForRecovery } from '#features/continuity/afterPageLoss.ts';
import { retainedRecordings } from '#features/continuity/device/retained.ts';
import { takeControl } from '#features/continuity/device/audioPages.ts';
import { readPcmFrames } from '#features/continuity/device/pcmStore.ts';
import { beginPeriod } from '#features/upload/copies/period.ts';
import { forgetRecordingsOfMoment } from '#features/upload/sending/forgetRecording.ts';

const retained = () => retainedRecordings(1, { withEnded: true });

/** A recording of two seconds, whose page is gone. What was sent, the device keeps no longer. */
async function loseRecording({ sent, liveOnly = false }: { sent: number; liveOnly?: boolean }) {
  const device = new TestDevice();
  const { managed } = device;
  if (liveOnly) managed.note({ liveTranscriptionOnly: true });
  await device.connect();
  await device.record(10);
  await device.send(sent);
  await expect
    .poll(async () => (await refreshSnapshot(managed)).watermarks?.durableAudio?.sequence ?? 0n)
    .toBe(BigInt(sent));
  device.socket!.close();
  managed.dispose();
  return managed.id;
}

beforeEach(async () => {
  localStorage.clear();
  await clearDevice();
  storeTokens(await service.signIn());
  await service.reset();
});

test('a recording that lost its page is offered while no other page has it, and ends when the user says so', async () => {
  const id = await loseRecording({ sent: 10 });
  const [elsewhere] = retained();
  await takeControl(elsewhere!);
  expect(await lookupResumableRecording(1)).toBeUndefined();
  await expect(finishInterruptedRecording(1, id)).rejects.toThrow('another page');
  // A page that is closed lets go a little later.
  setTimeout(() => elsewhere!.dispose(), 300);

  const startedAt = Date.parse('2026-03-05T10:00:00Z');
  const found = await lookupResumableRecording(1);
  expect(found).toMatchObject({ id, title: 'Planning', startedAt, paused: false });
  // Nobody records it, whatever the service still lists.
  expect(found!.momentId).toBeDefined();
  expect(useRecorderStore.getState().interruptedMomentId).toBe(found!.momentId);
  const stop = startRecordingContinuityRecovery(1);
  await finishInterruptedRecording(1, id);
  await expect.poll(() => retained().length).toBe(0);
  stop();
  const { snapshot } = await managedRecordingApi.getRealtimeRecording(id);
  expect(snapshot!.state).toBe(RecordingState.STOPPED);
  expect(await lookupResumableRecording(1)).toBeUndefined();
});

test('a recording of which the service has heard nothing yet is offered, too', async () => {
  const id = await loseRecording({ sent: 0 });
  expect(await lookupResumableRecording(1)).toMatchObject({ id });
});

test('a paused recording is offered as its user wanted it last, though the service has not heard of that', async () => {
  const device = new TestDevice();
  const { managed } = device;
  await device.connect();
  await device.record(3);
  await device.send();
  await seal(managed, await requestControl(managed, RecordingControlAction.PAUSE));
  await waitForSnapshot(managed, ({ state }) => state === RecordingState.PAUSED);
  const { managed: left } = device.lose();
  left.dispose();
  expect(await lookupResumableRecording(1)).toMatchObject({ id: managed.id, paused: true });
  const resumed = retained().find(({ id }) => id === managed.id);
  await takeControl(resumed!);
  resumed!.note({ captureIntent: 'active' });
  await resumed!.queue.flush();
  resumed!.dispose();
  expect(await lookupResumableRecording(1)).toMatchObject({ id: managed.id, paused: false });
});

test('a recording is offered although its browser was killed, which loses what local storage got last', async () => {
  const id = await loseRecording({ sent: 10 });
  localStorage.clear();
  expect(await lookupResumableRecording(1)).toMatchObject({ id, title: 'Planning' });
  await finishInterruptedRecording(1, id);
});

test('a recording that nobody has gone on with for a day is ended without being asked', async () => {
  const id = await loseRecording({ sent: 10 });
  const key = `${keptRecordingPrefix(1)}${id}`;
  const kept = JSON.parse(localStorage.getItem(key)!) as { startedAt: number };
  const startedAt = kept.startedAt - 25 * 3_600_000;
  localStorage.setItem(key, JSON.stringify({ ...kept, startedAt }));
  const stop = startRecordingContinuityRecovery(1);
  await expect.poll(() => retained().length).toBe(0);
  stop();
  const { snapshot } = await managedRecordingApi.getRealtimeRecording(id);
  expect(snapshot!.state).toBe(RecordingState.STOPPED);
});

test('a page that a proxy shows in place of the service keeps no recording from being ended', async () => {
  const id = await loseRecording({ sent: 10 });
  await finishInterruptedRecording(1, id);
  await service.script(`GET /realtime/recordings/${id}`, { status: 403, body: {} });
  const stop = startRecordingContinuityRecovery(1);
  const countLeft = () => {
    window.dispatchEvent(new Event('online'));
    return retained().length;
  };
  await expect.poll(countLeft).toBe(0);
  stop();
});

test('who deletes an interrupted recording leaves nothing of it in the browser', async () => {
  await loseRecording({ sent: 5 });
  const [managed] = retained();
  await refreshSnapshot(managed!);
  managed!.dispose();
  beginPeriod(1);
  await forgetRecordingsOfMoment(managed!.kept.momentId!);
  expect(retained()).toEqual([]);
  expect(await readPcmFrames(managed!.id, { limit: 1 })).toEqual([]);
});

test('the last words of a lost page reach a service that only listens live', async () => {
  const id = await loseRecording({ sent: 7, liveOnly: true });
  const stop = startRecordingContinuityRecovery(1);
  await finishInterruptedRecording(1, id);
  await expect.poll(() => retained().length).toBe(0);
  stop();
  const { state, watermarks } = (await managedRecordingApi.getRealtimeRecording(id)).snapshot!;
  expect(state).toBe(RecordingState.STOPPED);
  expect(watermarks).toMatchObject({
    durableAudio: { sequence: 10n },
    fullRecordingRecoveryRequired: false,
  });
});

test('the sound of a recording outlives its deleted moment, whole and in order, and waits for the user', async () => {
  const id = await loseRecording({ sent: 0 });
  const [managed] = retained();
  await refreshSnapshot(managed!);
  archiveForRecovery(managed!);
  await momentsApi.deleteMoment(managed!.kept.momentId!);
  managed!.dispose();
  // What this device knows of the user's conferences is damaged.
  localStorage.setItem('vorlane:conference-recording-continuity:1:1:2:3', '{');

  const stop = startRecordingContinuityRecovery(1);
  await expect.poll(async () => (await storedFiles.getAll()).length).toBe(1);
  stop();
  const [saved] = await storedFiles.getAll();
  expect(saved).toMatchObject({
    filename: `${t('recordingRecovery.partialTitle', { title: 'Planning' })}.wav`,
    durationSec: 2,
    fallbackMoment: {
      occurredAt: '2026-03-05T10:00:00.000Z',
      idempotencyKey: `orphaned-pcm:${id}`,
    },
  });
  await expect
    .poll(async () => (await recordings.getAll()).map(stateOf))
    .toEqual(['ACTION_REQUIRED']);
  const sound = new Uint8Array(await saved!.blob.slice(44).arrayBuffer());
  const frames = Array.from({ length: 10 }, (_, frame) => sound[frame * 6400]);
  expect(sound).toHaveLength(64_000);
  expect(frames).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10]);
});

test('sound that is saved before the words for its title are there keeps the title of its recording', async () => {
  applySkinCopy({ en: { recordingRecovery: { partialTitle: '' } } });
  onTestFinished(() => applySkinCopy());
  await loseRecording({ sent: 0 });
  const [managed] = retained();
  expect(await rebuildWavFromContinuity(1, managed!)).toBe(true);
  managed!.dispose();
  expect(await storedFiles.getAll()).toMatchObject([
    { filename: 'Planning.wav', fallbackMoment: { title: 'Planning' } },
  ]);
});
