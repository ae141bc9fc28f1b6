/*
 * Runs controls against a scripted test service that loses, refuses or delays its answers, and
 * checks what the client concludes from that. Most tests connect a device first and script the
 * fault afterwards, so that the connection itself succeeds. The last one needs no device, because
 * it only reads the capabilities.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { create } from '#schema/runtime.ts';
import {
  RecordingControlAction as Action,
  RecordingControlSchema,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingState as State } from '#schema/vorlane/recording/v1/state_pb.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { managedRecordingApi } from '../api.ts';
import { TestDevice } from '../testDevice.ts';
import { recordingAnswerWaitMs } from '../limits.ts';
import { requestControl } from './controls.ts';
import { sendRecordingControl } from './sendRecordingControl.ts';

const control = 'POST */realtime/recordings:control';
const calls = async (path: string) =>
  (await service.requests()).filter((request) => request.path.includes(path)).length;

beforeEach(async () => {
  storeTokens(await service.signIn());
  await service.reset();
});

test('reads from the state of the recording that a control was accepted, if the response is lost', async () => {
  const { managed } = await recordingDevice();
  // The service still carries out the control and only its answer is lost, so the client can learn
  // of the acceptance only by reading the recording.
  await service.script(control, { drop: 'answer' }, 9);
  const pause = await requestControl(managed, Action.PAUSE);
  expect(managed.snapshot!.state).toBe(State.PAUSING);
  expect(managed.pendingControl!.operationId).toBe(pause.operationId);
  managed.dispose();
});

test('fails after one request if the service has not accepted the control', async () => {
  const { managed } = await recordingDevice();
  await service.script(control, { status: 503 });
  await expect(requestControl(managed, Action.PAUSE)).rejects.toMatchObject({
    response: { status: 503 },
  });
  // The client looks for an acceptance after the 503, but doesn't post the control a second time
  // by itself.
  expect(await calls('/recordings:control')).toBe(1);
  // The next attempt sends the same control again.
  const { operationId } = managed.pendingControl!;
  expect((await requestControl(managed, Action.PAUSE)).operationId).toBe(operationId);
  managed.dispose();
});

test('gives up if the service does not respond at all', async () => {
  const { managed } = await recordingDevice();
  // The pattern covers the reads as well as the control, so neither the request nor the polling
  // can settle before the timeout.
  await service.script('* */realtime/recordings*', { delayMs: 60_000 }, 99);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const recording = { recordingId: managed.id };
  const pause = create(RecordingControlSchema, { recording, action: Action.PAUSE });
  const sending = sendRecordingControl({ control: pause, captureToken: managed.kept.token });
  // The promise rejects while the fake time advances, before the expectation below awaits it.
  // Without this handler, that would be reported as an unhandled rejection.
  sending.catch(() => {});
  await vi.advanceTimersByTimeAsync(recordingAnswerWaitMs);
  // No request has failed by then, so the error is the timeout itself, with the stage that belongs
  // to PAUSE.
  await expect(sending).rejects.toMatchObject({
    name: 'RecordingControlWaitTimeout',
    stage: 'pause',
  });
  managed.dispose();
});

test.each([{ status: 501 }, { status: 404, body: { message: 'No such page' } }])(
  'reports no capabilities for a service without managed recordings: %j',
  async (answer) => {
    await service.script('GET */realtime/recordings:capabilities', answer);
    const capabilities = await managedRecordingApi.getRealtimeRecordingCapabilities(true);
    expect(capabilities).toMatchObject({
      protocolVersion: 0,
      liveTranscriptionOnlySupported: false,
    });
  },
);

/**
 * The recording outlasts the reset that follows the connection, so the tests can go on to pause
 * it. Each test disposes it at its end.
 */
async function recordingDevice() {
  const device = new TestDevice();
  await device.connect();
  await service.reset();
  return device;
}
