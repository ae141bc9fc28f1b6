/*
 * Leaves recordings behind as a closed page would, then checks which of them the clean-up ends.
 * `leaveBroadcast` records with a test device, cuts its connection and links the recording to a
 * broadcast. One test goes through all left recordings with scripted broadcast lists, the other
 * finishes a single recording directly.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { managedRecordingApi } from '#features/continuity/api.ts';
import { associateRecording } from '#features/continuity/opening/associations.ts';
import { changeRecord, TestDevice } from '#features/continuity/testDevice.ts';
import {
  readConferenceRecordingPointer,
  saveConferenceRecordingPointer,
} from '#features/recorderState/conference/recoveryPointer.ts';
import { testTarget } from '#models/conferences/testTarget.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { finishLeftRecording } from './finishLeftRecording.ts';
import { finishLeftRecordings } from './finishLeftRecordings.ts';
import { storedRecordings } from '#features/continuity/device/readRecordings.ts';

/** Records a broadcast on a page that is then lost. Returns the id of the recording. */
async function leaveBroadcast(broadcast_id: number): Promise<string> {
  const device = new TestDevice();
  const { managed } = device;
  await device.connect();
  await device.record(3);
  await device.send();
  device.socket!.close();
  managed.dispose();
  // The clean-up finds a recording only through this link to its broadcast.
  associateRecording(1, { ...testTarget, broadcast_id }, managed.id);
  return managed.id;
}

beforeEach(async () => {
  // The tests compare complete lists of recordings, so leftovers of an earlier test would break
  // them.
  localStorage.clear();
  storeTokens(await service.signIn());
});

test('finishes an interrupted recording after a colleague has ended or deleted its broadcast', async () => {
  await leaveBroadcast(2);
  await leaveBroadcast(3);
  const open = await leaveBroadcast(4);
  const startedAt = '2026-03-05T09:00:00Z';
  // Broadcast 4 is live and 3 has an end. Broadcast 2 is missing from the list, which stands for
  // its deletion.
  const broadcasts = [
    { broadcastId: '4', sessionId: '2', sequence: 3, startedAt, live: true },
    { broadcastId: '3', sessionId: '2', sequence: 2, startedAt, endedAt: startedAt },
  ];
  const list = (times: number) =>
    service.script('GET *sessions/2/broadcasts', { body: { broadcasts: { broadcasts } } }, times);
  await list(2);
  // A single refusal must not end a recording.
  await service.script('GET *sessions/2/broadcasts', { status: 404 });
  await list(2);
  await service.script('POST *:attach-moment', { status: 404 });
  const session = { sessionId: '2', conferenceId: '1', title: 'Knots', startsAt: startedAt };
  await service.script('POST *:attach-moment', { body: session });
  // Points to the ended broadcast 3, so the last step of `finishLeftRecordings` has a pointer to
  // remove.
  saveConferenceRecordingPointer(1, { ...testTarget, broadcast_id: 3 });
  await finishLeftRecordings(1);
  expect(readConferenceRecordingPointer()).toBeUndefined();
  expect(storedRecordings(1).map(({ id }) => id)).toEqual([open]);
});

test('ends a recording whose last sound could not be sent', async () => {
  const id = await leaveBroadcast(5);
  const stopRecoveryHandOff = { at: Date.now(), reason: 'stalled' };
  changeRecord(id, { stopRequested: true, stopRecoveryHandOff });
  // Called directly, so nothing asks first whether the broadcast is over.
  await finishLeftRecording(1, { ...testTarget, broadcast_id: 5 });
  expect(storedRecordings(1)).toEqual([]);
  // `finishLeftRecording` swallows errors, and an empty list on the device doesn't prove that the
  // service has ended the recording too.
  const { snapshot } = await managedRecordingApi.getRealtimeRecording(id);
  expect(snapshot!.state).toBe(RecordingState.STOPPED);
});
