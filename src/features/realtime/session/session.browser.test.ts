import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { momentsApi } from '#features/moments/api.ts';
import { beginRecording } from '#features/recording/core/current.ts';
import { useRecorderStore } from '#features/recording/recorderStore.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { startRealtimeCapture } from '../audio/capture.ts';
import { drainRealtimeAudio } from '../audio/drain.ts';
import { channel } from '../channel/channel.ts';
import { connectRealtime } from '../channel/connect.ts';
import { beginRealtimeDrain } from '../channel/reset.ts';
import { beginRealtimeFinish } from './beginFinish.ts';
import { openRealtimeSession } from './openSession.ts';

beforeEach(async () => storeTokens(await service.signIn()));

test('what the microphone hears is written down while it is said, and the service goes on with it after the stop', async () => {
  const identity = {
    title: 'Planning',
    occurredAt: new Date().toISOString(),
    timeZone: 'Europe/Berlin',
    idempotencyKey: 'planning',
  };
  const stages: string[] = [];
  const session = await openRealtimeSession({
    stream: await navigator.mediaDevices.getUserMedia({ audio: true }),
    isCurrent: beginRecording(),
    identity,
    ownerId: 1,
    onStage: (stage) => void stages.push(stage),
  });
  expect(session).toEqual({ isRestored: false, identity });
  expect(stages.at(-1)).toBe('recording_protocol');
  await connectRealtime();
  await expect.poll(() => channel.continuity?.captureReady).toBe(true);
  startRealtimeCapture();
  useRecorderStore.setState({ recording: true });
  await expect
    .poll(() => useRecorderStore.getState().segments.length, { timeout: 15_000 })
    .toBeGreaterThan(0);
  expect(useRecorderStore.getState()).toMatchObject({
    transcribeStatus: 'live',
    activeMomentId: expect.any(Number),
    activeSummaryRunId: expect.any(String),
  });

  useRecorderStore.setState({ recording: false });
  beginRealtimeDrain();
  await channel.continuity!.request(RecordingControlAction.STOP);
  await drainRealtimeAudio();
  const handle = beginRealtimeFinish();
  expect(channel.continuity).toBeUndefined();
  await handle.wait();
  expect(handle.finalized()).toBe(true);
  expect(handle.transcriptPreview()).not.toBe('');
  const { moment } = await momentsApi.getMoment(handle.momentId()!);
  expect(moment.title).toBe('Planning');
});
