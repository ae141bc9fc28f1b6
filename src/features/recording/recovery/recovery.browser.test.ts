/*
 * Tests what happens to a recording whose page was lost: the user is offered to continue it, it is
 * ended in the service, or its sound is saved from this device. Most tests lose a recording with
 * `loseRecording`, adjust its stored record with `changeRecord` to reach a special state, and then
 * run the recovery loop until the stored data has changed as expected. Whoever takes a recording
 * holds a lock on it until it is disposed, so each test has to release what it took and stop the
 * loop that it started. User 1 owns all recordings here.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { heldLocks } from '#base/locks.ts';
import { recordingLock } from '#transport/session/runningRecording.ts';
import { momentsApi } from '#models/moments/api.ts';
import { managedRecordingApi } from '#features/continuity/api.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { changeRecord, TestDevice } from '#features/continuity/testDevice.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { t } from '#i18n/texts.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { storedFiles } from '#features/upload/copies/fileDatabase.ts';
import type { Copy } from '#features/upload/copies/copy.ts';
import { recordings } from '#features/upload/copies/copyStore.ts';
import { uploadStatusOf } from '#features/upload/copies/status.ts';
import { clearDevice } from '#features/upload/copies/testDevice.ts';
import { recoverOrphanedContinuityMedia } from './orphanedMedia.ts';
import { startRecordingContinuityRecovery } from './recoveryLoop.ts';
import { finishInterruptedRecording, lookupResumableRecording } from './resumableRecording.ts';
import { refreshSnapshot } from '#features/continuity/snapshots.ts';
import { seal } from '#features/continuity/steps/seal.ts';
import { requestControl } from '#features/continuity/steps/controls.ts';
import { waitForSnapshot } from '#features/continuity/steps/waiting.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { readRecording, storedRecordings } from '#features/continuity/device/readRecordings.ts';
import { takeRecording, withRecording } from '#features/continuity/takeRecording.ts';
import { readPcmFrames } from '#features/continuity/device/pcmStore.ts';
import { beginPeriod } from '#features/upload/copies/period.ts';
import { deleteRecordingsOfMoment } from '#features/upload/sending/deleteRecording.ts';

const retained = () => storedRecordings(1);

/** Takes a recording, works on it, and releases it. */
const change = <Result>(id: string, work: (managed: ManagedRecording) => Promise<Result>) =>
  withRecording(1, { id }, work);

/** Makes a recording of two seconds whose page was lost. The device keeps only the frames that were not sent. */
async function loseRecording({ sent, liveOnly = false }: { sent: number; liveOnly?: boolean }) {
  // Ten frames are recorded and the first `sent` of them go to the service. With `sent: 7`, frames
  // 8 to 10 exist only on this device.
  const device = new TestDevice();
  const { managed } = device;
  if (liveOnly) managed.keepIfChanged({ liveTranscriptionOnly: true });
  await device.connect();
  await device.record(10);
  await device.send(sent);
  // The service confirms frames some time after they were sent. Losing the page earlier would
  // leave it open which frames the device still has to keep.
  await expect
    .poll(async () => (await refreshSnapshot(managed)).watermarks?.durableAudio?.sequence ?? 0n)
    .toBe(BigInt(sent));
  device.socket!.close();
  // Releases the recording, so that the lookup or the recovery loop can take it.
  managed.dispose();
  return managed.id;
}

beforeEach(async () => {
  localStorage.clear();
  await clearDevice();
  storeTokens(await service.signIn());
  await service.reset();
});

afterEach(async () => {
  // With a lock that was not released, "Record" would say that another window is recording.
  const locks = async () => (await heldLocks()).filter((name) => name.startsWith(recordingLock));
  await expect.poll(locks).toEqual([]);
});

test('offers a lost recording if no other page has it, and ends it when the user says so', async () => {
  const id = await loseRecording({ sent: 10 });
  const elsewhere = await takeRecording(1, { id });
  // The other holder doesn't let go during this call, so there is nothing to offer.
  expect(await lookupResumableRecording(1)).toBeUndefined();
  await expect(finishInterruptedRecording(1, id)).rejects.toThrow('another page');
  // A closed page releases its recording a little later.
  setTimeout(() => elsewhere!.dispose(), 300);

  const startedAt = Date.parse('2026-03-05T10:00:00Z');
  // This is called once, without polling, while the other page still holds the recording for up to
  // 300 ms. The lookup itself has to bridge that time.
  const found = await lookupResumableRecording(1);
  expect(found).toMatchObject({ id, title: 'Planning', startedAt, paused: false });
  // The service may still list this recording as running, although its page is gone.
  expect(found!.momentId).toBeDefined();
  expect(useRecorderStore.getState().interruptedMomentId).toBe(found!.momentId);
  const stop = startRecordingContinuityRecovery(1);
  await finishInterruptedRecording(1, id);
  await expect.poll(() => retained().length).toBe(0);
  stop();
  // Empty local storage alone would not prove that the recording was ended, so the service is
  // asked too.
  const { snapshot } = await managedRecordingApi.getRealtimeRecording(id);
  expect(snapshot!.state).toBe(RecordingState.STOPPED);
  expect(await lookupResumableRecording(1)).toBeUndefined();
});

test('offers a recording even if the service has received none of its sound', async () => {
  const id = await loseRecording({ sent: 0 });
  expect(await lookupResumableRecording(1)).toMatchObject({ id });
});

test('offers a paused recording in the state that the user wanted last, even if the service does not know it', async () => {
  const device = new TestDevice();
  const { managed } = device;
  await device.connect();
  await device.record(3);
  await device.send();
  // The pause is completed in the service before the page is lost, so that both sides agree on the
  // state at first.
  await seal(managed, await requestControl(managed, RecordingControlAction.PAUSE));
  await waitForSnapshot(managed, ({ state }) => state === RecordingState.PAUSED);
  const { managed: left } = device.lose();
  left.dispose();
  expect(await lookupResumableRecording(1)).toMatchObject({ id: managed.id, paused: true });
  // Now the device says that the user wanted to go on, while the service still has the recording
  // as paused. The device's record must win.
  changeRecord(managed.id, { captureIntent: 'active' });
  expect(await lookupResumableRecording(1)).toMatchObject({ id: managed.id, paused: false });
});

test('offers a recording even if a killed browser has lost the last writes to local storage', async () => {
  const id = await loseRecording({ sent: 10 });
  localStorage.clear();
  expect(await lookupResumableRecording(1)).toMatchObject({ id, title: 'Planning' });
  await finishInterruptedRecording(1, id);
});

/**
 * 25 hours, so that the age is clearly beyond a day and not just at its limit.
 */
const aDayAgo = () => Date.now() - 25 * 3_600_000;

// The table holds functions instead of ids, because a recording can only be made after
// `beforeEach` has cleared the device and signed in.
test.each<[string, () => Promise<string>]>([
  [
    'that nobody has continued for a day',
    async () => {
      const id = await loseRecording({ sent: 10 });
      changeRecord(id, { startedAt: aDayAgo() });
      return id;
    },
  ],
  [
    'of the mini program, whose page never returns',
    () => {
      // The variable exists only while the recording is made. The recovery runs without it and has
      // to learn from the stored data where the recording came from.
      window.__wxjs_environment = 'miniprogram';
      return loseRecording({ sent: 10 }).finally(() => delete window.__wxjs_environment);
    },
  ],
])('ends a recording %s, without asking the user', async (_, lose) => {
  const id = await lose();
  const stop = startRecordingContinuityRecovery(1);
  await expect.poll(() => retained().length).toBe(0);
  stop();
  const { snapshot } = await managedRecordingApi.getRealtimeRecording(id);
  expect(snapshot!.state).toBe(RecordingState.STOPPED);
});

// With a hand-off, `finishLostRecording` seals the recording without audio only if it hasn't
// ended. Here it has, so that step is skipped and the data can be deleted.
test.each([
  ['began just now', {}],
  ['began a day ago', { startedAt: aDayAgo() }],
  ['could not send its last sound', { stopRecoveryHandOff: { at: Date.now(), reason: 'stalled' } }],
])('deletes the data of a recording that %s and that the service has ended', async (_, about) => {
  const id = await loseRecording({ sent: 10 });
  await change(id, async (managed) =>
    seal(managed, await requestControl(managed, RecordingControlAction.STOP)),
  );
  // The device forgets that a stop was requested, so only the service's answer shows that the
  // recording has ended.
  changeRecord(id, { stopRequested: false, ...about });
  const stop = startRecordingContinuityRecovery(1);
  await expect.poll(() => retained().length).toBe(0);
  stop();
});

test('an error page from a proxy does not keep a recording from being ended', async () => {
  const id = await loseRecording({ sent: 10 });
  await finishInterruptedRecording(1, id);
  // If `finishLostRecording` treated this 403 as a refusal by the service, it would set
  // `recoveryBlocked` on the recording.
  await service.script(`GET /realtime/recordings/${id}`, { status: 403, body: {} });
  const stop = startRecordingContinuityRecovery(1);
  // Each poll also reports that the connection is back, so that the test doesn't depend on how
  // long the loop waits before it tries again.
  const countLeft = () => {
    window.dispatchEvent(new Event('online'));
    return retained().length;
  };
  await expect.poll(countLeft).toBe(0);
  stop();
});

test('deletes all browser data of an interrupted recording when the user deletes its moment', async () => {
  const id = await loseRecording({ sent: 5 });
  // The moment's id is read from the stored record below, so the record is first brought up to
  // date with the service.
  await change(id, refreshSnapshot);
  beginPeriod(1);
  await deleteRecordingsOfMoment(readRecording(1, id)!.momentId!);
  expect(retained()).toEqual([]);
  // The frames are stored apart from the record, so an empty list of recordings doesn't show that
  // the sound is gone.
  expect(await readPcmFrames(id, { limit: 1 })).toEqual([]);
});

test('sends the last words of a lost page to a service that only takes live sound', async () => {
  const id = await loseRecording({ sent: 7, liveOnly: true });
  const stop = startRecordingContinuityRecovery(1);
  await finishInterruptedRecording(1, id);
  await expect.poll(() => retained().length).toBe(0);
  stop();
  // Seven frames had arrived before the page was lost. A sequence of 10 shows that the remaining
  // three were sent as live sound, and no upload of the whole recording is needed to fill a gap.
  const { state, watermarks } = (await managedRecordingApi.getRealtimeRecording(id)).snapshot!;
  expect(state).toBe(RecordingState.STOPPED);
  expect(watermarks).toMatchObject({
    durableAudio: { sequence: 10n },
    fullRecordingRecoveryRequired: false,
  });
});

test('saves the sound of a recording whose moment was deleted, complete and in order, and asks the user', async () => {
  // The service has none of the frames, so all ten are still on this device and the rebuilt file
  // can be complete.
  const id = await loseRecording({ sent: 0 });
  await change(id, refreshSnapshot);
  await momentsApi.deleteMoment(readRecording(1, id)!.momentId!);
  changeRecord(id, { recoveryOnly: true, startedAt: aDayAgo() });
  // The stored data about the user's conferences is damaged, so this recording may belong to one.
  const ofConference = await loseRecording({ sent: 10 });
  changeRecord(ofConference, { startedAt: aDayAgo() });
  localStorage.setItem('vorlane:conference-recording-continuity:1:1:2:3', '{');

  const stop = startRecordingContinuityRecovery(1);
  // Exactly one file is expected, because only the recording with the deleted moment needs its
  // sound saved.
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
  // `rebuildWavFromContinuity` stores the file with a key from `keyOfLiveAudio`, and the copy then
  // waits for the user's answer.
  await expect
    .poll(async () => (await recordings.getAll()).map(uploadStatusOf))
    .toEqual(['question']);
  // The samples follow the 44 bytes of the WAV header. Ten frames of 6,400 bytes make 64,000
  // bytes, which at 32,000 bytes per second are the two seconds expected above.
  const sound = new Uint8Array(await saved!.blob.slice(44).arrayBuffer());
  // Takes the first byte of each frame. The frames carry their own number, so a missing or
  // misplaced frame would show in the list.
  const frames = Array.from({ length: 10 }, (_, frame) => sound[frame * 6400]);
  expect(sound).toHaveLength(64_000);
  expect(frames).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10]);
  // This recording is old enough to be ended without asking, but it must be left alone while it is
  // unclear whether a conference needs it.
  expect(readRecording(1, ofConference)).toMatchObject({ stopRequested: false });
});

// The last two columns are the result of the recovery and the number of rebuilt files. A complete
// copy needs no file. A copy with gaps is assigned to a new moment, and the live sound is saved as
// well. An incomplete copy can't be assigned, so the live sound is saved, but the result is false
// because `saveCopy` returned `unsaved`.
test.each<[string, Partial<Copy>, isDone: boolean, files: number]>([
  ['is complete', { localBackupDurable: true }, true, 0],
  ['lacks some of it', { localBackupDurable: true, coversArchivedPcm: false }, true, 1],
  ['is not stored completely', { capturedSizeBytes: 9 }, false, 1],
])(
  'saves the live sound of a recording whose moment was deleted if needed, when the copy %s',
  async (_, about, isDone, files) => {
    const id = await loseRecording({ sent: 0 });
    await change(id, refreshSnapshot);
    changeRecord(id, { recoveryOnly: true });
    const { momentId } = readRecording(1, id)!;
    await momentsApi.deleteMoment(momentId!);
    const copy = { localId: 'copy', ownerId: 1, recordingId: id, target: { momentId } };
    await recordings.add({ ...(copy as Copy), attachmentTargetConfirmed: true, ...about });
    // Calls the recovery directly instead of through the loop, because its return value is tested.
    const recovery = change(id, (managed) =>
      recoverOrphanedContinuityMedia(1, managed, () => false),
    );
    expect(await recovery).toBe(isDone);
    expect(await storedFiles.getAll()).toHaveLength(files);
  },
);

test.each<[string, boolean, Partial<Copy>]>([
  ['keeps its moment', false, { target: { momentId: 7 } }],
  [
    'becomes a new moment if its own was deleted',
    true,
    { target: { fallback: expect.objectContaining({ title: 'Planning' }) } } as never,
  ],
])(
  'the copy of a recording that the service no longer knows %s',
  async (_, isDeleted, expected) => {
    const id = await loseRecording({ sent: 10 });
    // If this is set, `findDeletedMoment` returns it without asking the service, and
    // `retargetPieces` builds the new moment from the title and time stored at the start.
    const orphanedMomentId = isDeleted ? 7 : undefined;
    changeRecord(id, { recoveryOnly: true, backendMissing: true, momentId: 7, orphanedMomentId });
    const copy = { localId: 'copy', ownerId: 1, recordingId: id, target: { momentId: 7 } };
    await recordings.add({ ...(copy as Copy), localBackupDurable: true });
    const stop = startRecordingContinuityRecovery(1);
    // In both cases the copy must remember the recording that it came from, whether or not its
    // moment changes.
    await expect
      .poll(() => recordings.get('copy'))
      .toMatchObject({ orphanedRecordingId: id, ...expected });
    stop();
  },
);
