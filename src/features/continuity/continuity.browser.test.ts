/*
 * Tests managed recordings in a browser with its real IndexedDB and local storage, against a test
 * service whose responses can be scripted. A `TestDevice` connects, records frames and sends them,
 * and its `lose` returns the device of the page that comes next. Tests usually record, wait with
 * `held` until the service has the audio, and then run steps such as attach, resume or seal.
 * Unless a size is given, a frame is 6400 bytes, which is 3200 samples or 200 ms, and the expected
 * positions follow from that.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { RecordingControlAction as Action } from '#schema/vorlane/recording/v1/control_pb.ts';
import {
  type RealtimeRecordingSnapshot,
  RecordingState as State,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import { isDeviceRecording } from '#transport/session/runningRecording.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { managedRecordingApi } from './api.ts';
import { liveBacklogLimitMs } from './limits.ts';
import { lastCapturedAtMs } from './lostRecording.ts';
import { ManagedRecording } from './managedRecording.ts';
import { readAllPcmFrames } from './device/pcmStore.ts';
import { changeRecord, TestDevice, newTestRecording } from './testDevice.ts';
import { recoverAudioPage } from './device/audioPages.ts';
import { attach } from './steps/attach.ts';
import { requestControl } from './steps/controls.ts';
import { resume } from './steps/resume.ts';
import { captureFrame, finishCapture } from './device/captureFrame.ts';
import { reattachManagedRecording } from './opening/reattach.ts';
import { seal } from './steps/seal.ts';
import { rollover } from './steps/rollover.ts';
import { waitForSnapshot } from './steps/waiting.ts';
import { refreshSnapshot } from './snapshots.ts';
import { skipToLive } from './steps/skipToLive.ts';
import { readRetained, storedRecordings } from './device/readRecordings.ts';
import { takeRecording } from './takeRecording.ts';

/**
 * Compares the end of the path, so both `:control` and the id of a recording work as a name.
 * Requests with a scripted failure are included.
 */
const callsOf = async (name: string) =>
  (await service.requests()).filter(({ path }) => path.endsWith(name));

/** Returns the number of the last frame in the current segment that the service has stored. */
const held = async ({ id }: ManagedRecording) => {
  // Asks the service directly, so `managed.snapshot` stays as it is. Without a watermark the
  // result is NaN, which equals no expected number, so a poll continues.
  const { snapshot } = await managedRecordingApi.getRealtimeRecording(id);
  return Number(snapshot?.watermarks?.durableAudio?.sequence);
};

beforeEach(async () => {
  storeTokens(await service.signIn());
  await service.reset();
});

test('sends the frames that a lost page had stored but not sent', async () => {
  const first = new TestDevice();
  await first.connect();
  await first.record(10);
  await first.send(6);
  // Fixes the point of the loss: the service has frames 1 to 6, and frames 7 to 10 are only on
  // this device.
  await expect.poll(() => held(first.managed)).toBe(6);

  const next = first.lose();
  const { managed } = next;
  expect(managed.id).toBe(first.managed.id);
  await attach(managed);
  await managed.sound.restorePosition();
  // Ten frames of 200 ms end at 2000 ms, whether or not they were sent.
  expect(managed.cursor).toMatchObject({ sequence: 10n, mediaEndMs: 2000n });
  await next.connect();
  await next.record(2);
  // Without a number, this sends all that is left: frames 7 to 10 of the lost page, then the two
  // new ones.
  await next.send();
  // The order matters: the stop is requested first, then the capture ends, and the seal completes
  // the stop that it is given.
  const stop = await requestControl(managed, Action.STOP);
  await finishCapture(managed, true);
  await seal(managed, stop);

  const { state, watermarks } = managed.snapshot!;
  expect(state).toBe(State.STOPPED);
  expect(watermarks).toMatchObject({
    durableAudio: { sequence: 12n, mediaEndMs: 2400n },
    fullRecordingRecoveryRequired: false,
  });
  // The service has all 12 frames now, so the device may give up its copy. Neither frames nor a
  // record may remain.
  await managed.discardIfPossible();
  expect(await readAllPcmFrames(managed.id)).toEqual([]);
  expect(storedRecordings(1)).toEqual([]);
});

test('continues after the last frame that the service has, if the record on this device is older', async () => {
  const first = new TestDevice();
  const { key } = first.managed;
  await first.connect();
  await first.record(2);
  // The record as it was after two frames. Putting it back later makes only the position old,
  // because the frames themselves are in the database.
  const earlier = localStorage.getItem(key)!;
  await first.record(8);
  await first.send();
  await expect.poll(() => held(first.managed)).toBe(10);
  localStorage.setItem(key, earlier);
  const { managed } = first.lose();
  await attach(managed);
  await managed.sound.restorePosition();
  expect(managed.cursor).toMatchObject({ sequence: 10n, mediaEndMs: 2000n });
  // The position of the sent audio must move forward too, or frames 3 to 10 would be sent again.
  expect(managed.kept.transportSequence).toBe(10n);
  managed.dispose();
});

test('sends each frame once, as soon as it is stored', async () => {
  const device = new TestDevice();
  const { managed } = device;
  await device.connect();
  for (let frame = 1; frame <= 3; frame += 1) {
    await device.record(1);
    await device.send();
  }
  await expect.poll(() => held(managed)).toBe(3);
  // Reads the frames after the last one sent. An empty page means that nothing is left to send a
  // second time.
  expect(await recoverAudioPage(managed, managed.kept.transportSequence)).toEqual([]);
  managed.dispose();
});

test('requests a pause only once, and continues the recording in a new segment', async () => {
  const device = new TestDevice();
  const { managed } = device;
  await device.connect();
  await device.record(3);
  await device.send();
  // Both requests begin before a response can arrive, so they have to share one control and one
  // call to the service.
  const [pause, same] = await Promise.all([
    requestControl(managed, Action.PAUSE),
    requestControl(managed, Action.PAUSE),
  ]);
  expect(same).toBe(pause);
  expect(await callsOf(':control')).toHaveLength(1);
  // Even after the response, a repeated request returns the accepted operation instead of creating
  // another.
  expect((await requestControl(managed, Action.PAUSE)).operationId).toBe(pause.operationId);
  await seal(managed, pause);
  expect(managed.snapshot!.state).toBe(State.PAUSED);

  const before = managed.segment;
  await resume(managed);
  expect(managed.segment.segmentId).not.toBe(before.segmentId);
  // Three frames of 200 ms came before the pause. The new segment starts at 600 ms of the
  // recording, but counts its frames from 1 again.
  expect(managed.segment.mediaStartMs).toBe(600n);
  await device.record(1);
  expect(managed.cursor).toMatchObject({ sequence: 1n, mediaEndMs: 800n });
  expect(managed.pendingControl).toBeUndefined();

  await device.send();
  await rollover(managed);
  // A rollover starts a new segment without a pause. It begins where the last frame ended, at 600
  // + 200 ms.
  expect(managed.segment.mediaStartMs).toBe(800n);

  // Not awaited yet, so that the pause meets a stop that is still under way. The pause has to give
  // way, while a second stop joins the first.
  const stopping = requestControl(managed, Action.STOP);
  await expect(requestControl(managed, Action.PAUSE)).rejects.toThrow('superseded by STOP');
  expect(await requestControl(managed, Action.STOP)).toBe(await stopping);
  managed.dispose();
});

test('sends a new pause request after a conflict, and adopts a pause that the service has begun', async () => {
  const device = new TestDevice();
  const { managed } = device;
  await device.connect();
  await service.script('POST */realtime/recordings:control', { status: 409 });
  const pause = await requestControl(managed, Action.PAUSE);
  const [refused, taken] = await callsOf(':control');
  // The refused request isn't simply repeated: the second attempt has a body of its own.
  expect(taken!.body).not.toEqual(refused!.body);
  await seal(managed, pause);
  await resume(managed);

  const { kept, snapshot, generation } = managed;
  const expectedStateRevision = snapshot!.stateRevision;
  // Reuses the fields of the finished pause, but with a new id and the current revision and
  // generation, so that the service takes it as a new control.
  const others = { ...pause, operationId: 'of the service', expectedStateRevision, generation };
  const request = { control: others, captureToken: kept.token };
  // Goes to the service without `managed`, which therefore doesn't know of this pause. The next
  // request has to find and adopt it.
  await managedRecordingApi.controlRealtimeRecording(request);
  expect((await requestControl(managed, Action.PAUSE)).operationId).toBe('of the service');
  managed.dispose();
});

test('keeps waiting while audio arrives, and reports the last state after the timeout', async () => {
  const device = new TestDevice();
  const { managed } = device;
  await device.connect();
  await device.record(1);
  const begun = Date.now();
  // The condition is never met, so only the timeout can end this wait.
  const wait = waitForSnapshot(managed, () => false, 4000, 'audio');
  // Handles a rejection that comes before the assertion below is attached. Otherwise the browser
  // would report it as unhandled.
  wait.catch(() => {});
  // Sends the frame only after the wait has asked for the state, so that the audio arrives during
  // the wait.
  await expect.poll(() => callsOf(managed.id)).not.toHaveLength(0);
  await device.send();
  await expect(wait).rejects.toMatchObject({
    name: 'RecordingControlWaitTimeout',
    stage: 'audio',
    snapshot: { watermarks: { durableAudio: { sequence: 1n } } },
  });
  // More than the 4000 ms of the timeout have passed, because the arriving frame has extended the
  // wait.
  expect(Date.now() - begun).toBeGreaterThan(4500);
  managed.dispose();
});

test('reads the state again after a failed request, until the timeout', async () => {
  const device = new TestDevice();
  const { managed } = device;
  await device.connect();
  const before = managed.snapshot;
  // Compares the objects, not their content, so a newly read snapshot counts even if nothing in it
  // has changed.
  const isNew = (snapshot: RealtimeRecordingSnapshot) => snapshot !== before;
  await service.script('GET */realtime/recordings/*', { status: 503 });
  expect(await waitForSnapshot(managed, isNew)).toMatchObject({ captureReady: true });
  // Nine failures in a row last longer than the 1500 ms, so the wait ends with the failure of the
  // request itself.
  await service.script('GET */realtime/recordings/*', { status: 503 }, 9);
  await expect(waitForSnapshot(managed, () => false, 1500)).rejects.toMatchObject({
    response: { status: 503 },
  });
  managed.dispose();
});

test('skips the unsent audio of a live-only recording, and continues with the current sound', async () => {
  const device = new TestDevice();
  const { managed } = device;
  managed.keepIfChanged({ liveTranscriptionOnly: true });
  await device.connect();
  await device.record(5);
  // Frames 3 to 5 stay unsent. They are the audio that is skipped.
  await device.send(2);
  await expect.poll(() => held(managed)).toBe(2);
  await refreshSnapshot(managed);
  // Passes 1500 ms as the position of the current sound, although the captured audio ends at 1000
  // ms. The new segment must start at the passed position.
  await skipToLive(managed, () => 1500);
  expect(managed.segment.mediaStartMs).toBe(1500n);
  expect(managed.kept.audioIncomplete).toBe(true);
  await device.record(1);
  const page = await recoverAudioPage(managed);
  // The skipped frames 3 to 5 are missing. The new frame is number 6, because `sequence` counts on
  // across segments, unlike the number in the cursor.
  expect(page.map(({ sequence }) => sequence)).toEqual([6n]);

  // While this is set, stored audio isn't handed out, not even the frame that was just returned.
  managed.liveEdgeRequired = true;
  expect(await recoverAudioPage(managed)).toEqual([]);
  expect((await callsOf(':heartbeat')).at(-1)!.body).toMatchObject({ deviceLabel: 'Web' });
  managed.dispose();
});

test('continues in the old segment if the service refuses to skip audio', async () => {
  const device = new TestDevice();
  const { managed } = device;
  managed.keepIfChanged({ liveTranscriptionOnly: true });
  await device.connect();
  await device.record(5);
  await device.send();
  await expect.poll(() => held(managed)).toBe(5);
  const { segmentId } = managed.segment;
  const release = await holdAudioStore();
  // This frame is captured, but not stored yet.
  captureFrame(managed, new Uint8Array(6400), 6n, 1000);
  await service.script('POST */realtime/recordings:control', { status: 412 });
  await expect(skipToLive(managed)).rejects.toMatchObject({ response: { status: 412 } });
  // The stored position is that of the old segment again: five frames of 3200 samples are 16,000.
  // Frame 6 doesn't count yet, because the database is still held.
  expect(managed.kept).toMatchObject({ cursor: { segmentId, sequence: 5n }, sampleCount: 16_000 });
  release();
  await device.record(1);
  // Frame 6 has kept its number during the refused skip, so this is frame 7, which ends at 7 × 200
  // = 1400 ms.
  const seventh = { segmentId, sequence: 7n, mediaEndMs: 1400n };
  expect(managed.cursor).toMatchObject(seventh);
  expect(managed.kept).toMatchObject({ segment: { segmentId }, cursor: seventh });
  managed.dispose();
});

/** Keeps the database busy, as another page could do. Returns a function that ends this, as the end of the test does. */
async function holdAudioStore(): Promise<() => void> {
  const opened = await new Promise<IDBDatabase>((resolve) => {
    const opening = indexedDB.open('vorlane-recording-continuity');
    opening.onsuccess = () => resolve(opening.result);
  });
  // While a `readwrite` transaction is open, later transactions on the same store have to wait.
  const audio = opened.transaction('audio', 'readwrite').objectStore('audio');
  let isHeld = true;
  // A transaction ends by itself when it has no more requests. Each finished count therefore
  // starts the next one, until `isHeld` is false.
  const hold = () => {
    if (isHeld) audio.count().onsuccess = hold;
  };
  hold();
  const release = () => {
    isHeld = false;
    // Closing doesn't break off the running transaction. The connection closes when the last count
    // is done.
    opened.close();
  };
  // Also runs if the test fails before its own release, so that the store isn't held during the
  // next test. A second call changes nothing.
  onTestFinished(release);
  return release;
}

test('lets another page continue a recording only when all of its frames are stored', async () => {
  const { id } = newTestRecording();
  const device = new TestDevice(await takeRecording(1, { id }));
  const { managed } = device;
  expect(managed.id).toBe(id);
  await device.record(1);
  const release = await holdAudioStore();
  // `captureFrame` returns before the frame is stored, and `durable` resolves afterwards.
  const { durable } = captureFrame(managed, new Uint8Array(6400), 2n, 200);
  managed.dispose();
  // The page has left, but frame 2 isn't stored yet. A page that took the recording now would
  // continue without that frame.
  expect(await takeRecording(1, { id })).toBeUndefined();
  release();
  await durable;
  await expect.poll(() => isDeviceRecording(id)).toBe(false);
  // This page has left the recording, so it no longer changes the stored position.
  expect(managed.kept.cursor.sequence).toBe(1n);
});

test('notes the position of a frame only when the frame is stored, and only in the current segment', async () => {
  const device = new TestDevice();
  const { managed } = device;
  await device.record(1);
  const release = await holdAudioStore();
  const { durable } = captureFrame(managed, new Uint8Array(6400), 2n, 200);
  // Lets waiting callbacks run, so that a position noted too early would show in the next checks.
  await new Promise((resolve) => setTimeout(resolve));
  // The database hasn't stored the second frame yet.
  expect(managed.cursor.sequence).toBe(2n);
  // `cursor` follows the capture, and `kept` follows the database: one stored frame is 3200
  // samples.
  expect(managed.kept).toMatchObject({ cursor: { sequence: 1n }, sampleCount: 3200 });

  // Frame 2 belongs to the segment that ends here. When it is stored later, its position must not
  // replace the start of the new segment.
  managed.sound.skipTo({ ...managed.segment, segmentId: 'next', mediaStartMs: 400n });
  release();
  await durable;
  const start = { segmentId: 'next', sequence: 0n, mediaEndMs: 400n };
  expect(managed.kept).toMatchObject({ cursor: start, sampleCount: 0 });
  managed.dispose();
});

test('counts samples, because the milliseconds of each frame are rounded down', async () => {
  const first = new TestDevice();
  first.managed.sound.enterSegment({ ...first.managed.segment, sampleRate: 48_000 });
  // Writes the changed sample rate into the record, where the next page finds it.
  first.managed.save();
  await first.record(500, 4096 * 2);
  const next = first.lose();
  await next.managed.sound.restorePosition();
  await next.record(500, 4096 * 2);
  // A frame of 8192 bytes has 4096 samples, or 85.33 ms at 48,000 Hz. The 1000 frames of both
  // pages have 4,096,000 samples, or 85,333 ms. Adding 85 ms for each frame would give only
  // 85,000.
  expect(next.managed.cursor.mediaEndMs).toBe(85_333n);
  next.managed.dispose();
});

test('waits only once for a database that does not respond, in a live-only recording', async () => {
  const device = new TestDevice();
  const { managed } = device;
  managed.keepIfChanged({ liveTranscriptionOnly: true });
  await device.connect();
  // The returned release isn't called, so the database stays blocked until the end of the test.
  await holdAudioStore();
  const begun = performance.now();
  // These 100 frames don't fit into the queue at once.
  for (let second = 0; second < 20; second += 1) await device.record(5);
  // Waiting again for each second of sound would take minutes.
  expect(performance.now() - begun).toBeLessThan(100_000);
  const page = await recoverAudioPage(managed);
  // The database is still blocked, so the newest of the 20 × 5 frames can only come from memory.
  expect(page.at(-1)!.sequence).toBe(100n);
  managed.dispose();
});

test('keeps only the newest live audio on the disk if a copy has the sound', async () => {
  const device = new TestDevice();
  const { managed } = device;
  managed.keepIfChanged({ liveTranscriptionOnly: true });
  managed.sound.frames.isFileOnDisk = () => true;
  await device.record(300);
  // The number of frames of 200 ms that fit into the allowed backlog.
  const sentAgain = liveBacklogLimitMs / 200;
  // Polls, because old frames may be deleted some time after the recording of new ones.
  await expect.poll(async () => (await readAllPcmFrames(managed.id)).length).toBeLessThan(150);
  const { managed: left } = device.lose();
  // Starts that many frames before frame 300. A full result shows that no frame of the allowed
  // backlog was deleted.
  const stored = await recoverAudioPage(left, 300n - BigInt(sentAgain));
  expect(stored).toHaveLength(sentAgain);
  left.dispose();
});

test('only a recording without another copy needs room for its live audio', async () => {
  const device = new TestDevice();
  const { managed } = device;
  managed.keepIfChanged({ liveTranscriptionOnly: true });
  // The spy is on the prototype, so it makes each `put` in this page fail until it is restored.
  const disk = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('The disk is full', 'QuotaExceededError');
  });
  onTestFinished(() => disk.mockRestore());
  // Without another copy, a frame that can't be stored would be lost, so the error has to reach
  // the recorder.
  await expect(device.record(1)).rejects.toThrow('The disk is full');
  managed.sound.frames.canRecordOnFullDisk = () => true;
  await device.record(100);
  // The recorder notices the gap after the frames that were sent last, and skips to the current sound.
  const [next] = await recoverAudioPage(managed, 10n);
  const { mediaEndMs } = next!.recordingInput!.cursor!;
  expect(Number(managed.cursor.mediaEndMs - mediaEndMs)).toBeGreaterThan(liveBacklogLimitMs);
  managed.dispose();
});

test('stores the moment of a recording at once, so that the next page knows it', async () => {
  const device = new TestDevice();
  await device.connect();
  await refreshSnapshot(device.managed);
  const { managed } = device.lose();
  // No frame was recorded and nothing was saved by the test, so the refresh itself must have
  // stored the id.
  expect(managed.kept.momentId).toBeTypeOf('number');
  managed.dispose();
});

/** Starts a live-only recording whose page is lost after the service has stored three frames. */
async function loseLiveOnly(beforeLoss?: (device: TestDevice) => Promise<void>) {
  const device = new TestDevice();
  device.managed.keepIfChanged({ liveTranscriptionOnly: true });
  await device.connect();
  await device.record(3);
  await device.send();
  await expect.poll(() => held(device.managed)).toBe(3);
  await refreshSnapshot(device.managed);
  // Runs when the service has the three frames and the page knows it, so that a test can add its
  // own trouble before the loss.
  await beforeLoss?.(device);
  const next = device.lose();
  // Registered here, so the tests needn't dispose of this page themselves.
  onTestFinished(() => next.managed.dispose());
  return next;
}

test('continues behind the audio that the service has, if the page was lost while it skipped audio', async () => {
  // The skip fails without a clear answer, and two more frames follow before the page is lost.
  const next = await loseLiveOnly(async (device) => {
    await service.script('POST */realtime/recordings:control', { status: 503 });
    await expect(skipToLive(device.managed)).rejects.toThrow();
    await device.record(2);
  });
  await attach(next.managed);
  await next.connect();
  await reattachManagedRecording(next.managed);
  // The service has three frames, which end at 600 ms. A segment that starts earlier would overlap
  // them.
  expect(Number(next.managed.segment.mediaStartMs)).toBeGreaterThanOrEqual(600);
});

test('counts the time only once in which a phone has recorded without its page', async () => {
  const lost = await loseLiveOnly();
  const tenMinutesMs = 600_000;
  // Moves the start ten minutes into the past and notes ten minutes of sound, as if a phone had
  // recorded since then. The extra half millisecond matters because positions are `bigint`, and
  // `BigInt` throws on a fraction.
  changeRecord(lost.managed.id, ({ startedAt, elapsedClockTime }) => ({
    startedAt: Number(startedAt) - tenMinutesMs,
    elapsedClockTime: Number(elapsedClockTime) - tenMinutesMs,
    recordedMs: tenMinutesMs + 0.5,
  }));
  const next = lost.lose();
  const { managed } = next;
  await attach(managed);
  await next.connect();
  await reattachManagedRecording(managed);
  await next.record(1);
  // The current sound is at ten minutes plus the one new frame of 200 ms.
  await skipToLive(managed, () => tenMinutesMs + 200);
  // If the ten minutes counted twice, this time would be about ten minutes in the future. Two
  // seconds are left as tolerance.
  expect(lastCapturedAtMs(managed.kept)).toBeLessThan(Date.now() + 2000);
  managed.dispose();
});

test('repeats an attach request without a response unchanged, even from the next page', async () => {
  const device = new TestDevice();
  await device.connect();
  await service.script('POST */realtime/recordings:attach', { status: 503 });
  await expect(attach(device.managed)).rejects.toThrow();
  const { managed } = device.lose();
  await attach(managed);
  const [first, second] = await callsOf(':attach');
  // The new page knows the first attempt only from what the device has stored, so the whole
  // request must have been kept there.
  expect(second!.body).toEqual(first!.body);
  expect(managed.generation).toBe(2n);
  managed.dispose();
});

test('lets only one page take a recording, and reports the id of a damaged record', async () => {
  const { id } = newTestRecording();
  // JSON that breaks off in the middle. Its id can still be read from the key.
  localStorage.setItem('vorlane:recording:1:torn', '{"id":');
  // 12 begins with 1, so a search for keys without the closing colon would also report this
  // record.
  localStorage.setItem('vorlane:recording:12:other', '{}');
  expect(readRetained(1).damagedIds).toEqual(['torn']);
  const one = (await takeRecording(1, { id }))!;
  // The recording exists, but `one` holds it, so there is nothing to take until `one` is disposed
  // of.
  expect(await takeRecording(1, { id })).toBeUndefined();
  one.dispose();
  const other = (await takeRecording(1, { id }))!;
  expect(other.id).toBe(id);
  // The old object must refuse frames from now on, because `other` continues the same recording
  // and would use the same numbers.
  expect(() => captureFrame(one, new Uint8Array(2), 1n, 0)).toThrow('Recording was left');
  await other.discard();
  // This time the result is undefined because the recording has been discarded, not because
  // another page holds it.
  expect(await takeRecording(1, { id })).toBeUndefined();
  await expect.poll(() => isDeviceRecording(id)).toBe(false);
});
