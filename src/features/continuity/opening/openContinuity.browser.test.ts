/*
 * Opens recordings in a real browser against a test service, with real storage and real page
 * locks. Tests first leave a recording behind, then change its stored record, its lock or the
 * service's answers, and check whether opening continues it, begins another or refuses. A
 * recording lives in `localStorage` and is guarded by a lock named after its id, so an opened one
 * must be disposed of before a later step can take it. Signing in and clearing `localStorage` come
 * before each test, but backups outlive that clearing, so tests about restoring look at their own
 * ids.
 */
import { heldLocks, holdLock } from '#base/locks.ts';
import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { t } from '#i18n/texts.ts';
import { create } from '#schema/runtime.ts';
import { RealtimeTranscribeClientMessageSchema } from '#schema/vorlane/recording/v1/socket_pb.ts';
import { recordingLock } from '#transport/session/runningRecording.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { rememberStart } from '../startOptions.ts';
import { changeRecord, TestDevice, newTestRecording } from '../testDevice.ts';
import { associatedRecordingId } from './associations.ts';
import { declineLostRecordings } from './lostRecently.ts';
import type { OpenedRecording } from './beginRecording.ts';
import { openConferenceRecordingContinuity } from './openConference.ts';
import { openPersonalRecordingContinuity, type PersonalContinuityOptions } from './openPersonal.ts';
import { reattachManagedRecording } from './reattach.ts';
import { restoreRecordings } from './restoreRecordings.ts';
import { attach } from '../steps/attach.ts';
import { noteRecorded } from '../noteRecorded.ts';
import { readRecording } from '../device/readRecordings.ts';

const associationKey = 'vorlane:conference-recording-continuity:';

/** Records for a moment, and then loses the page. Returns the id of the recording. */
async function loseRecording(): Promise<string> {
  // Nothing here asks for a stop, so the stored record still looks interrupted. Disposing gives up
  // the lock, without which a later `open` would report `owned_elsewhere`.
  const device = new TestDevice();
  await device.connect();
  await device.record(3);
  await device.send();
  device.socket!.close();
  device.managed.dispose();
  return device.managed.id;
}

/**
 * The defaults let an earlier recording be continued: it is private, and 16,000 Hz is the rate of
 * the recordings from `loseRecording`. The options are spread last, so a test overrides just the
 * check it is about.
 */
const open = (options?: Partial<PersonalContinuityOptions>, sampleRate = 16_000) =>
  openPersonalRecordingContinuity(1, sampleRate, {
    hasLocalMedia: async () => false,
    hasAvailableMoment: async () => true,
    isPrivate: async () => true,
    ...options,
  });

/** Returns which recording was opened, and releases it for the next step. */
async function idOf(opening: Promise<OpenedRecording | undefined>) {
  const opened = await opening;
  // Without this, the lock would stay held and the next opening in the same test would be refused.
  // An opening that gave undefined is passed on as undefined.
  opened?.managed.dispose();
  return opened && { id: opened.managed.id, isRestored: opened.isRestored };
}

beforeEach(async () => {
  localStorage.clear();
  storeTokens(await service.signIn());
});

afterEach(async () => {
  // With a lock that was not released, "Record" would say that another window is recording.
  const locks = async () => (await heldLocks()).filter((name) => name.startsWith(recordingLock));
  // Polls, because the browser may release a lock slightly after `dispose` has returned.
  await expect.poll(locks).toEqual([]);
});

test('continues a lost recording', async () => {
  const id = await loseRecording();
  // This damaged association belongs to another user, whose id begins with the same digit.
  localStorage.setItem(`${associationKey}12:1:2:3`, '{');
  const { managed, isRestored } = await open();
  expect([managed.id, isRestored]).toEqual([id, true]);
  // The first opening still holds the recording, so `takeRecording` gives nothing. The error
  // appears only after the retries of `openPersonalRecordingContinuity`, whose delays add up to at
  // most 1.5 seconds.
  await expect(open()).rejects.toMatchObject({ code: 'owned_elsewhere' });

  const device = new TestDevice(managed);
  await attach(managed);
  await device.connect();
  const stages: string[] = [];
  const onStage = (stage: string) => void stages.push(stage);
  expect(await reattachManagedRecording(managed, { onStage })).toBe('active');
  // The page was lost while recording, so the service doesn't report a pause yet. For a recording
  // that is already paused, `pausing` and `sealing` would be missing.
  expect(stages).toEqual(['attaching', 'pausing', 'sealing', 'resuming']);
  expect(managed.captureReady).toBe(true);
  managed.dispose();
});

test('continues a recording although the page that had it is still closing', async () => {
  const id = await loseRecording();
  const closing = () => new Promise((resolve) => setTimeout(resolve, 300));
  // Not awaited, because this promise settles only when the lock is released. The lock is held for
  // 300 ms, which the retry delays of 100, 200, 400 and 800 ms outlast.
  void navigator.locks.request(recordingLock + id, closing);
  expect(await idOf(open())).toEqual({ id, isRestored: true });
});

test.each<[string, (id: string) => void]>([
  ['is paused in another window', (id) => changeRecord(id, { captureIntent: 'paused' })],
  [
    'may run in another window, because its record is damaged',
    (id) => localStorage.setItem(`vorlane:recording:1:${id}`, '{'),
  ],
])('begins no new recording while an earlier one %s', async (_, change) => {
  const id = await loseRecording();
  change(id);
  // Held until `release`, so the retries run out. The paused recording is refused by
  // `takeRecording`, the damaged one by the lock that `lockEarlierRecordings` takes on its bare
  // id.
  const release = await holdLock(recordingLock + id);
  await expect(open()).rejects.toMatchObject({ code: 'owned_elsewhere' });
  release();
  expect(await idOf(open())).toMatchObject({ isRestored: false });
});

test('continues after the last stored frame, even if the page was lost before the service had responded', async () => {
  const id = await loseRecording();
  // Puts the record back to what it holds before the first response: no snapshot, and a cursor
  // that names just the segment. The stored frames stay, and the position must come from them.
  changeRecord(id, ({ segment }) => {
    const { segmentId } = segment as { segmentId: string };
    return { generation: '0', snapshot: undefined, cursor: { segmentId }, sampleCount: 0 };
  });
  const { managed } = await open();
  expect(managed.id).toBe(id);
  // `loseRecording` recorded three frames, which together last 600 ms, so each stands for 200 ms.
  expect(managed.cursor).toMatchObject({ sequence: 3n, mediaEndMs: 600n });
  managed.dispose();
});

const minute = 60_000;

test.each<[string, (id: string) => unknown]>([
  ['was paused', (id) => changeRecord(id, { captureIntent: 'paused' })],
  [
    'was lost long ago',
    (id) => {
      const longAgo = Date.now() - 11 * minute;
      changeRecord(id, { startedAt: longAgo - minute, recordedAt: longAgo });
    },
  ],
  [
    'was declined',
    (id) => {
      // `wasLostRecently` still continues a recording whose last sound is exactly as old as the
      // refusal. Moving the start back a minute puts the sound clearly before it.
      changeRecord(id, { startedAt: Date.now() - minute });
      declineLostRecordings(1);
    },
  ],
  [
    'was followed by another recording',
    (id) => {
      changeRecord(id, { startedAt: Date.now() - minute });
      // With `startNew`, `lockEarlierRecordings` takes no unfinished recording, so the earlier one
      // stays available for the choice below.
      return idOf(open({ startNew: true }));
    },
  ],
])(
  'begins a new recording if the last one %s, and lets the user still choose that one',
  async (_, lose) => {
    const id = await loseRecording();
    await lose(id);
    expect(await idOf(open())).toMatchObject({ isRestored: false });
    // A chosen id replaces the test for recent loss, so age, pause and refusal no longer matter.
    expect(await idOf(open({ continuedId: id }))).toEqual({ id, isRestored: true });
  },
);

test('begins a new recording if no earlier one can be continued', async () => {
  const first = await loseRecording();
  expect(await idOf(open({}, 48_000))).toMatchObject({ isRestored: false });
  // The sample rate is part of the automatic choice, where a mismatch merely leads to a new
  // recording. For a chosen id it is checked at the end and becomes an error.
  await expect(open({ continuedId: first }, 48_000)).rejects.toMatchObject({
    code: 'audio_format_changed',
  });
  const newest = await loseRecording();
  expect(await idOf(open())).toEqual({ id: newest, isRestored: true });
  // With this damaged association, any recording may belong to a conference.
  localStorage.setItem(`${associationKey}1:1:2:3`, '{');
  // `unfinishedOf` offers nothing if the associations can't be read, so that a conference's
  // recording is not continued as a personal one.
  expect(await idOf(open())).toMatchObject({ isRestored: false });
});

test('begins a new recording if other people can read the last one, and lets the user still choose that one', async () => {
  const id = await loseRecording();
  const isPrivate = async () => false;
  expect(await idOf(open({ isPrivate }))).toMatchObject({ isRestored: false });
  // `isPrivate` isn't asked when the user has named the recording.
  expect(await idOf(open({ isPrivate, continuedId: id }))).toEqual({ id, isRestored: true });
});

test('begins a new recording if the last start never reached the service', async () => {
  const unanswered = newTestRecording();
  rememberStart(unanswered, create(RealtimeTranscribeClientMessageSchema, { title: 'Planning' }));
  unanswered.dispose();
  const { managed, isRestored } = await open();
  expect([managed.kept.start, isRestored]).toEqual([undefined, false]);
  managed.dispose();
});

test('stops a recording that can not be reached, but none that another window may be stopping', async () => {
  await service.reset();
  const stopped = await loseRecording();
  changeRecord(stopped, { resumeFailures: 2, stopRequested: true });
  const unreachable = await loseRecording();
  changeRecord(unreachable, { resumeFailures: 1 });
  await service.script(`GET */realtime/recordings/${unreachable}`, { status: 503 });
  expect(await idOf(open())).toMatchObject({ isRestored: false });
  const controls = (await service.requests()).filter(({ path }) => path.endsWith(':control'));
  // `toMatchObject` also compares the length of an array, so a second stop, for the recording that
  // already has `stopRequested`, would fail here.
  expect(controls.map(({ body }) => body)).toMatchObject([
    { control: { recording: { recordingId: unreachable } } },
  ]);
});

test('restores the end of a recording from its backup after the browser was killed', async () => {
  const device = new TestDevice();
  const { managed } = device;
  await device.connect();
  device.socket!.close();
  managed.dispose();
  const before = localStorage.getItem(managed.key)!;
  // Look only at this recording, because those of other tests have backups, too.
  const isStopping = () => readRecording(1, managed.id)!.stopRequested;
  // Makes sure that the older record doesn't have the flag itself, so that it can later come only
  // from the backup.
  expect(isStopping()).toBe(false);
  await expect
    .poll(async () => {
      // On a slow device the first backup may fail, so write it again.
      managed.keep({ stopRequested: true });
      localStorage.setItem(managed.key, before);
      await restoreRecordings(1);
      return isStopping();
    })
    .toBe(true);
  expect(await idOf(open())).not.toMatchObject({ id: managed.id });
});

test('restores the length of a recording without live sound after the browser was killed', async () => {
  const { managed } = new TestDevice();
  // Only `Date` is faked. The polling below needs real timers.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3000 });
  onTestFinished(() => void vi.useRealTimers());
  noteRecorded(managed, 60_000);
  localStorage.removeItem(managed.key);
  const restored = async () => {
    await restoreRecordings(1);
    return readRecording(1, managed.id)?.recordedMs;
  };
  await expect.poll(restored).toBe(60_000);
  managed.dispose();
});

test('does not restore a recording that is just being deleted', async () => {
  for (let round = 0; round < 10; round += 1) {
    const managed = newTestRecording();
    managed.keep({ stopRequested: true });
    await restoreRecordings(1);
    // These two start before `discard`, and the third one after it. None may write the record back
    // from a backup it has already read. Ten rounds give the calls several chances to interleave
    // differently.
    const looks = [restoreRecordings(1), restoreRecordings(1)];
    await Promise.all([managed.discard(), ...looks, restoreRecordings(1)]);
    expect(localStorage.getItem(managed.key)).toBeNull();
  }
});

test('shows that the device is full if there is no room for a recording', async () => {
  const fill = (length: number) => localStorage.setItem(`filler ${length}`, 'x'.repeat(length));
  // Halves the length from 4,194,304 down to 1 under separate keys, so that the remaining gaps are
  // filled with ever smaller texts.
  for (let length = 2 ** 22; length >= 1; length /= 2) {
    try {
      fill(length);
    } catch {
      // A shorter text may still fit.
    }
  }
  await expect(open()).rejects.toThrow(t('errors.createLocalFile'));
});

test('links an ended recording to its conference session, so that the session receives its moment', async () => {
  const id = await loseRecording();
  const snapshot = { recording: { recordingId: id }, state: 'RECORDING_STATE_STOPPED' };
  changeRecord(id, { snapshot });
  const target = { conference_id: 1, session_id: 2, broadcast_id: 3 } as never;
  const recovery = { ownerId: 1, target, sessionId: 'a', recordingId: id };
  const opening = openConferenceRecordingContinuity({
    ownerId: 1,
    sampleRate: 16_000,
    target,
    recovery,
  });
  await expect(opening).rejects.toMatchObject({ code: 'recording_finished' });
  // The link exists despite the error, because `goOn` associates the recording before it checks
  // whether that has ended.
  expect(associatedRecordingId(1, target)).toBe(id);
});

test('continues a conference session only with its own recording', async () => {
  const target = { conference_id: 1, session_id: 2, broadcast_id: 3, venue_id: 4 };
  const openSession = (recovery?: object, venue_id = 4) =>
    openConferenceRecordingContinuity({
      ownerId: 1,
      sampleRate: 16_000,
      target: { ...target, venue_id } as never,
      recovery: recovery && ({ ownerId: 1, target, sessionId: 'a', ...recovery } as never),
    });
  // The earlier page stored neither a recording id nor a protocol version, no recording has the id
  // `a`, and nothing is associated yet. So the session was recorded without a managed recording.
  expect(await openSession({})).toBeUndefined();
  const first = await idOf(openSession());
  // `isRestored` is false again although the id is the same, because this recording never reached
  // the service.
  expect(await idOf(openSession({ recordingId: first!.id }))).toEqual(first);
  const other = openSession({ recordingId: await loseRecording() });
  await expect(other).rejects.toMatchObject({ code: 'identity_mismatch' });
  expect(await idOf(open())).not.toMatchObject({ id: first!.id });
  // After its recording was finished and deleted, the session can be recorded again.
  localStorage.removeItem(`vorlane:recording:1:${first!.id}`);
  // The association still names the deleted recording, but `recordingIdOf` ignores it since no
  // record is stored.
  const last = await idOf(openSession());
  expect(last).toMatchObject({ isRestored: false });
  // The browser was killed, and the session has moved to another venue.
  localStorage.clear();
  await restoreRecordings(1);
  // The recovery data has venue 4 and no recording id. The opening thus succeeds only if the
  // association was restored too, and if `isSameTarget` disregards the venue.
  expect(await idOf(openSession({}, 5))).toMatchObject({ id: last!.id });
});
