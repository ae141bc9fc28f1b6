import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test, vi } from 'vitest';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { emptyLiveContent } from '#models/live/emptyLiveContent.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { TestDevice } from '#features/continuity/testDevice.ts';
import type { FinishOptions } from './finishedSession.ts';
import { createRealtimeFinishHandle } from './finishHandle.ts';
import { requestControl } from '#features/continuity/steps/controls.ts';
import { finishCapture } from '#features/continuity/device/captureFrame.ts';
import { storedRecordings } from '#features/continuity/device/readRecordings.ts';

const options: FinishOptions = {
  ownerId: 1,
  isOfConference: false,
  sessionId: '',
  audioOffsetMs: 0,
  traceId: '',
  isStarted: true,
  stopSequence: 1n,
  afterSequence: 0n,
  isTerminal: false,
  runId: '',
  isAudioIncomplete: false,
  content: {
    ...emptyLiveContent,
    segments: ['Good morning ', ' ', 'everybody'].map((text) => ({
      id: text,
      text,
      translations: [],
    })),
  },
};

beforeEach(async () => storeTokens(await service.signIn()));

test.each([true, false])(
  'follows a stopped recording until the service has stored it. Is its connection still open: %s',
  async (isConnected) => {
    const device = new TestDevice();
    const { managed } = device;
    await device.connect();
    await device.record(5);
    await device.send(isConnected ? 5 : 2);
    if (!isConnected) device.socket!.close();
    await requestControl(managed, RecordingControlAction.STOP);
    await finishCapture(managed, true);

    const [onMomentCreated, onEnded] = [vi.fn(), vi.fn()];
    const handle = createRealtimeFinishHandle(
      isConnected ? device.socket : undefined,
      { ...options, sessionId: managed.id, managed },
      { onMomentCreated, onRunFailed: vi.fn(), onEnded },
    );
    await handle.wait();
    expect(handle.momentId()).toBeGreaterThan(0);
    expect(onMomentCreated).toHaveBeenCalledExactlyOnceWith(handle.momentId());
    expect(onEnded).toHaveBeenCalledOnce();
    expect(handle.finalized()).toBe(isConnected);
    expect(storedRecordings(1)).toEqual([]);
  },
);

test('does not wait if there is neither a connection nor a moment', async () => {
  const callbacks = { onMomentCreated: vi.fn(), onRunFailed: vi.fn(), onEnded: vi.fn() };
  const handle = createRealtimeFinishHandle(undefined, options, callbacks);
  await handle.wait();
  expect([handle.momentId(), handle.finalized()]).toEqual([undefined, false]);
  expect(handle.transcriptPreview()).toBe('Good morning everybody');
});
