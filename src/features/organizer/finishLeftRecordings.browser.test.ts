import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';
import { associateRecording } from '#features/continuity/opening/associations.ts';
import { TestDevice } from '#features/continuity/testDevice.ts';
import {
  readConferenceRecordingPointer,
  saveConferenceRecordingPointer,
} from '#features/recorderState/conference/recoveryPointer.ts';
import { testTarget } from '#models/conferences/testTarget.ts';
import { storeTokens } from '#transport/session/tokens.ts';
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
  associateRecording(1, { ...testTarget, broadcast_id }, managed.id);
  return managed.id;
}

test('finishes an interrupted recording after a colleague has ended or deleted its broadcast', async () => {
  localStorage.clear();
  storeTokens(await service.signIn());
  await leaveBroadcast(2);
  await leaveBroadcast(3);
  const open = await leaveBroadcast(4);
  const startedAt = '2026-03-05T09:00:00Z';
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
  saveConferenceRecordingPointer(1, { ...testTarget, broadcast_id: 3 });
  await finishLeftRecordings(1);
  expect(readConferenceRecordingPointer()).toBeUndefined();
  expect(storedRecordings(1).map(({ id }) => id)).toEqual([open]);
});
