/*
 * Runs stops against a test service in the browser, either on the page that recorded or on the one
 * that finds the recording after `lose`. Each test records with a `TestDevice`, requests STOP,
 * calls `recoverStop`, and then checks the snapshot of the service or the hand-off that the device
 * has kept. The frames that were stored but not sent decide which way a stop takes.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { RecordingControlAction as Action } from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingState as State } from '#schema/vorlane/recording/v1/state_pb.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { withContinuityDatabase } from '../device/continuityDatabase.ts';
import { TestDevice } from '../testDevice.ts';
import { requestControl } from '../steps/controls.ts';
import { finishCapture } from '../device/captureFrame.ts';
import { connectForStop } from './stopConnection.ts';
import { recoverStop } from './stopRecovery.ts';
import { statusOf } from '../lostRecording.ts';

beforeEach(async () => {
  storeTokens(await service.signIn());
  await service.reset();
});

test('sends the missing audio of a stopped recording in several passes', async () => {
  const lost = new TestDevice();
  await lost.connect();
  await lost.record(300);
  await requestControl(lost.managed, Action.STOP);
  await finishCapture(lost.managed, true);
  const { managed } = lost.lose();

  // `record` only stores the frames, so the service has none of the 300 before this pass.
  await recoverStop(managed);
  const held = () => managed.snapshot!.watermarks!.durableAudio!.sequence;
  // The first pass ends after its four pages, with 256 frames stored. `sendMissingAudio` then
  // returns false, so the recording isn't sealed and stays in STOPPING.
  expect([held(), managed.snapshot!.state]).toEqual([256n, State.STOPPING]);
  // The remaining 44 frames fit into this pass. It goes on to an empty page, and therefore seals
  // the recording.
  await recoverStop(managed);
  expect([held(), managed.snapshot!.state]).toEqual([300n, State.STOPPED]);
  expect(managed.snapshot!.watermarks!.fullRecordingRecoveryRequired).toBe(false);
  expect(managed.recoverySocket).toBeUndefined();
});

test('reports missing audio if a live-only recording lost its page during the stop', async () => {
  const lost = new TestDevice();
  lost.managed.keepIfChanged({ liveTranscriptionOnly: true });
  await lost.connect();
  await lost.record(5);
  // Three of the five frames stay unsent when the page is lost.
  await lost.send(2);
  await requestControl(lost.managed, Action.STOP);
  const { managed } = lost.lose();
  expect(managed.kept.audioIncomplete).toBe(true);
  // Since the audio is marked as incomplete, this doesn't seal at once. It opens a connection and
  // seals over that, without sending the three frames.
  await recoverStop(managed);
  const { state, stopReceipt } = managed.snapshot!;
  expect(state).toBe(State.STOPPED);
  expect(stopReceipt!.fullRecordingRecoveryRequired).toBe(true);
});

test('reports the end of the file if it is longer than the live audio', async () => {
  const device = new TestDevice();
  const { managed } = device;
  const socket = await device.connect();
  await device.record(2);
  await device.send();
  // Two frames of 200 ms make 400 ms of live audio, far less than the length noted here.
  managed.keep({ audioIncomplete: true, recordedMs: 60_000.5 });
  await requestControl(managed, Action.STOP);
  await recoverStop(managed, socket);
  // The boundary keeps the sequence of the last live frame, but takes its end from the noted
  // length, in whole milliseconds: 60_000.5 becomes 60_000n.
  expect(managed.snapshot!.captureBoundary).toMatchObject({ sequence: 2n, mediaEndMs: 60_000n });
});

test('ends a recording although the disk is full', async () => {
  const device = new TestDevice();
  const { managed } = device;
  managed.keepIfChanged({ liveTranscriptionOnly: true });
  const socket = await device.connect();
  await device.record(2);
  await device.send();
  // The first two frames are already stored and sent. From here on, every `put` into IndexedDB
  // throws.
  const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('The device is full', 'QuotaExceededError');
  });
  // Restores `put` even if an expectation fails, so that later tests can store frames again.
  onTestFinished(() => put.mockRestore());
  // The error comes from the flush in `record`, which ignores the failure of the single frame.
  await expect(device.record(1)).rejects.toThrow('full');
  await expect(finishCapture(managed, false)).rejects.toThrow('full');
  await requestControl(managed, Action.STOP);
  await recoverStop(managed, socket);
  expect(managed.snapshot!.state).toBe(State.STOPPED);
  expect(managed.snapshot!.stopReceipt!.fullRecordingRecoveryRequired).toBe(true);
});

test('leaves the missing audio to the upload if the stored audio has a gap', async () => {
  const lost = new TestDevice();
  await lost.connect();
  await lost.record(3);
  const { id, segment } = lost.managed;
  await requestControl(lost.managed, Action.STOP);
  await finishCapture(lost.managed, true);
  const { managed } = lost.lose();
  // Deletes the first of the three stored frames, so the stored audio no longer starts where the
  // service needs it.
  await withContinuityDatabase((database) =>
    database.delete('audio', `${id}:${segment.segmentId}:1`),
  );
  expect(statusOf(managed.kept)).toBe('stopping');
  await recoverStop(managed);
  // A gap doesn't reject the call, but is kept as a hand-off. While that is set, further calls of
  // `recoverStop` return early.
  expect(managed.kept.stopRecoveryHandOff?.reason).toBe('tail_unavailable');
  expect(statusOf(managed.kept)).toBe('leftToService');
});

test('replaces a connection that makes no progress during a stop, but only a few times', async () => {
  const device = new TestDevice();
  const { managed } = device;
  const socket = await device.connect();
  await device.record(3);
  await requestControl(managed, Action.STOP);
  await finishCapture(managed, true);
  // The first call has no earlier progress to compare with, so it notes the current time and keeps
  // the socket, although three frames are missing.
  expect(await connectForStop(managed, socket)).toBe(socket);
  const stopRecoveryDurable = managed.snapshot!.watermarks!.durableAudio;
  // Sets up a stop that has already attached three times while the durable audio stayed the same.
  managed.keep({ stopRecoveryDurable, stopRecoveryAttaches: 3 });
  // Keep the real function, because a mock that called `Date.now` would call itself without end.
  const { now } = Date;
  // The limit in `connectForStop` is 30_000 ms, and only a shorter wait keeps the socket. This
  // shift is just enough to exceed it.
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + 30_000);
  await recoverStop(managed, socket);
  clock.mockRestore();
  // The socket is closed before the hand-off is considered, so both results can be seen after one
  // call.
  expect(socket.readyState).toBeGreaterThan(WebSocket.OPEN);
  expect(managed.kept.stopRecoveryHandOff?.reason).toBe('stalled');

  // With the hand-off cleared and one attach fewer, the stop may connect again. The new connection
  // gets generation 2n and delivers all three frames.
  managed.keep({ stopRecoveryHandOff: undefined, stopRecoveryAttaches: 2 });
  await recoverStop(managed);
  const { generation, state, watermarks } = managed.snapshot!;
  expect([generation, state]).toEqual([2n, State.STOPPED]);
  expect(watermarks!.durableAudio!.sequence).toBe(3n);
});
