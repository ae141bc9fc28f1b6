import { service } from '#base/testing/service.ts';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { RecordingControlAction as Action } from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingState as State } from '#schema/vorlane/recording/v1/state_pb.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { managedRecordingApi } from './api.ts';
import { ManagedRecordingContinuity } from './managedRecording.ts';
import { readAllPcmFrames } from './device/pcmStore.ts';
import { TestDevice } from './testDevice.ts';
import { recoverAudioPage, restoreAudioCursor, takeControl } from './device/audioPages.ts';
import { attach } from './steps/attach.ts';
import { requestControl, resume } from './steps/controls.ts';
import { captureFrame, finishCapture } from './device/captureFrame.ts';
import { seal } from './steps/seal.ts';
import { rollover } from './steps/rollover.ts';
import { waitForSnapshot } from './steps/waiting.ts';
import { refreshSnapshot } from './snapshots.ts';
import { skipToLive } from './steps/skipToLive.ts';
import { retainedRecordings, readRetained } from './device/retained.ts';

const callsOf = async (name: string) =>
  (await service.requests()).filter(({ path }) => path.endsWith(name));

/** Up to which frame of the current segment the service holds the audio. */
const held = async ({ id }: ManagedRecordingContinuity) => {
  const { snapshot } = await managedRecordingApi.getRealtimeRecording(id);
  return Number(snapshot?.watermarks?.durableAudio?.sequence);
};

beforeEach(async () => {
  storeTokens(await service.signIn());
  await service.reset();
});

test('what a lost page had not sent reaches the service from the next one, frame by frame', async () => {
  const first = new TestDevice();
  expect(await takeControl(first.recording)).toBe(true);
  await first.connect();
  await first.record(10);
  await first.send(6);
  await expect.poll(() => held(first.recording)).toBe(6);

  const next = first.lose();
  const { recording } = next;
  expect(recording.id).toBe(first.recording.id);
  expect(await takeControl(recording)).toBe(true);
  await attach(recording);
  await restoreAudioCursor(recording);
  expect(recording.cursor).toMatchObject({ sequence: 10n, mediaEndMs: 2000n });
  await next.connect();
  await next.record(2);
  await next.send();
  const stop = await requestControl(recording, Action.STOP);
  await finishCapture(recording, true);
  await seal(recording, stop);

  const { state, watermarks } = recording.snapshot!;
  expect(state).toBe(State.STOPPED);
  expect(watermarks).toMatchObject({
    durableAudio: { sequence: 12n, mediaEndMs: 2400n },
    fullRecordingRecoveryRequired: false,
  });
  await recording.forget();
  expect(await readAllPcmFrames(recording.id)).toEqual([]);
  expect(retainedRecordings(1, { withEnded: true })).toEqual([]);
});

test('a page that knows less of the recording than the service goes on behind what that holds', async () => {
  const first = new TestDevice();
  const { key } = first.recording;
  await first.connect();
  await first.record(2);
  const earlier = localStorage.getItem(key)!;
  await first.record(8);
  await first.send();
  await expect.poll(() => held(first.recording)).toBe(10);
  localStorage.setItem(key, earlier);
  const { recording } = first.lose();
  await attach(recording);
  await restoreAudioCursor(recording);
  expect(recording.cursor).toMatchObject({ sequence: 10n, mediaEndMs: 2000n });
  expect(recording.kept.transportSequence).toBe(10n);
  recording.dispose();
});

test('a frame goes out as soon as it is stored, and once', async () => {
  const device = new TestDevice();
  const { recording } = device;
  await device.connect();
  for (let frame = 1; frame <= 3; frame += 1) {
    await device.record(1);
    await device.send();
  }
  await expect.poll(() => held(recording)).toBe(3);
  expect(await recoverAudioPage(recording, recording.kept.transportSequence)).toEqual([]);
  recording.dispose();
});

test('a pause is asked for once, and the recording goes on in a new segment', async () => {
  const device = new TestDevice();
  const { recording } = device;
  await device.connect();
  await device.record(3);
  await device.send();
  const [pause, same] = await Promise.all([
    requestControl(recording, Action.PAUSE),
    requestControl(recording, Action.PAUSE),
  ]);
  expect(same).toBe(pause);
  expect(await callsOf(':control')).toHaveLength(1);
  expect((await requestControl(recording, Action.PAUSE)).operationId).toBe(pause.operationId);
  await seal(recording, pause);
  expect(recording.snapshot!.state).toBe(State.PAUSED);

  const before = recording.segment;
  await resume(recording);
  expect(recording.segment.segmentId).not.toBe(before.segmentId);
  expect(recording.segment.mediaStartMs).toBe(600n);
  await device.record(1);
  expect(recording.cursor).toMatchObject({ sequence: 1n, mediaEndMs: 800n });
  expect(recording.pendingControl).toBeUndefined();

  await device.send();
  await rollover(recording);
  expect(recording.segment.mediaStartMs).toBe(800n);

  const stopping = requestControl(recording, Action.STOP);
  await expect(requestControl(recording, Action.PAUSE)).rejects.toThrow('superseded by STOP');
  expect(await requestControl(recording, Action.STOP)).toBe(await stopping);
  recording.dispose();
});

test('a pause that the service began is taken over, and one that met a change is asked for anew', async () => {
  const device = new TestDevice();
  const { recording } = device;
  await device.connect();
  await service.script('POST */realtime/recordings:control', { status: 409 });
  const pause = await requestControl(recording, Action.PAUSE);
  const [refused, taken] = await callsOf(':control');
  expect(taken!.body).not.toEqual(refused!.body);
  await seal(recording, pause);
  await resume(recording);

  const { kept, snapshot, generation } = recording;
  const expectedStateRevision = snapshot!.stateRevision;
  const others = { ...pause, operationId: 'of the service', expectedStateRevision, generation };
  const request = { control: others, captureToken: kept.token };
  await managedRecordingApi.controlRealtimeRecording(request);
  expect((await requestControl(recording, Action.PAUSE)).operationId).toBe('of the service');
  recording.dispose();
});

test('a wait lasts as long as audio arrives, and then says what it saw', async () => {
  const device = new TestDevice();
  const { recording } = device;
  await device.connect();
  await device.record(1);
  const begun = Date.now();
  const wait = waitForSnapshot(recording, () => false, 4000, 'audio');
  wait.catch(() => {});
  await expect.poll(() => callsOf(recording.id)).not.toHaveLength(0);
  await device.send();
  await expect(wait).rejects.toMatchObject({
    name: 'RecordingControlWaitTimeout',
    stage: 'audio',
    snapshot: { watermarks: { durableAudio: { sequence: 1n } } },
  });
  expect(Date.now() - begun).toBeGreaterThan(4500);
  recording.dispose();
});

test('a state that cannot be read once ends no wait for it', async () => {
  const device = new TestDevice();
  const { recording } = device;
  await device.connect();
  await service.script('GET */realtime/recordings/*', { status: 503 });
  expect(await waitForSnapshot(recording, () => true)).toMatchObject({ captureReady: true });
  await service.script('GET */realtime/recordings/*', { status: 503 }, 9);
  await expect(waitForSnapshot(recording, () => true, 1500)).rejects.toMatchObject({
    response: { status: 503 },
  });
  recording.dispose();
});

test('a live-only recording leaves out what it could not send, and goes on with what is said now', async () => {
  const device = new TestDevice();
  const { recording } = device;
  recording.note({ liveTranscriptionOnly: true });
  await device.connect();
  await device.record(5);
  await device.send(2);
  await expect.poll(() => held(recording)).toBe(2);
  await refreshSnapshot(recording);
  await skipToLive(recording, () => 1500);
  expect(recording.segment.mediaStartMs).toBe(1500n);
  expect(recording.kept.audioIncomplete).toBe(true);
  await device.record(1);
  const page = await recoverAudioPage(recording);
  expect(page.map(({ sequence }) => sequence)).toEqual([6n]);

  recording.liveEdgeRequired = true;
  expect(await recoverAudioPage(recording)).toEqual([]);
  expect((await callsOf(':heartbeat')).at(-1)!.body).toMatchObject({ deviceLabel: 'Web' });
  recording.dispose();
});

/** Another page keeps the store busy until the test ends. */
async function holdAudioStore(): Promise<void> {
  const opened = await new Promise<IDBDatabase>((resolve) => {
    const opening = indexedDB.open('vorlane-recording-continuity');
    opening.onsuccess = () => resolve(opening.result);
  });
  const audio = opened.transaction('audio', 'readwrite').objectStore('audio');
  let isHeld = true;
  const hold = () => {
    if (isHeld) audio.count().onsuccess = hold;
  };
  hold();
  onTestFinished(() => {
    isHeld = false;
    opened.close();
  });
}

test('a live-only recording waits for a store that does not answer only once', async () => {
  const device = new TestDevice();
  const { recording } = device;
  recording.note({ liveTranscriptionOnly: true });
  await device.connect();
  await holdAudioStore();
  // In more time than the queue has room for.
  for (let second = 0; second < 20; second += 1) await device.record(5);
  const page = await recoverAudioPage(recording);
  expect(page.at(-1)!.sequence).toBe(100n);
  recording.dispose();
});

test('the next page knows into which moment a recording goes that nothing has happened to since', async () => {
  const device = new TestDevice();
  await device.connect();
  await refreshSnapshot(device.recording);
  const { recording } = device.lose();
  expect(recording.kept.momentId).toBeTypeOf('number');
  recording.dispose();
});

test('an attach without an answer is sent again as it was, also by the next page', async () => {
  const device = new TestDevice();
  await device.connect();
  await service.script('POST */realtime/recordings:attach', { status: 503 });
  await expect(attach(device.recording)).rejects.toThrow();
  const { recording } = device.lose();
  await attach(recording);
  const [first, second] = await callsOf(':attach');
  expect(second!.body).toEqual(first!.body);
  expect(recording.generation).toBe(2n);
  recording.dispose();
});

test('only one page controls a recording, and a damaged record is named', async () => {
  const one = new ManagedRecordingContinuity(1, 16_000);
  localStorage.setItem('vorlane:recording:1:torn', '{"id":');
  localStorage.setItem('vorlane:recording:12:other', '{}');
  const { recordings, damagedIds } = readRetained(1);
  const other = recordings.find(({ id }) => id === one.id)!;
  expect(damagedIds).toEqual(['torn']);
  expect(await takeControl(one)).toBe(true);
  expect(await takeControl(other)).toBe(false);
  one.dispose();
  expect(await takeControl(other)).toBe(true);
  expect(() => captureFrame(one, new Uint8Array(2), 1n, 0)).toThrow('Recording was left');
  await other.discard();
});
