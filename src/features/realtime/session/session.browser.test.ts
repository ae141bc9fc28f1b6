/*
 * Runs recording sessions in a browser, from opening a session to the finished transcript, and
 * checks the channel, the recorder store and the finish handle. The channel and the store are
 * module state that the tests share, so the tests must run one after another. Resetting the
 * channel without a stop plays the part of a lost page, and opening again must then find the same
 * recording.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { momentsApi } from '#models/moments/api.ts';
import { setCurrentTake } from '#features/recorderState/currentTake.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { startRealtimeCapture } from '../audio/realtimeCapture.ts';
import { closeRealtimeAudio } from '../audio/drain.ts';
import { channel } from '../channel/channel.ts';
import { connectRealtime } from '../channel/connect.ts';
import { endRealtimeTranscription } from '../channel/transcriptionLoss.ts';
import { beginRealtimeDrain, resetRealtimeSession } from '../channel/reset.ts';
import { conferenceCheckpointKey, readCheckpoint } from '../checkpoints/checkpointDatabase.ts';
import { loadConferenceRealtimeCheckpoint } from '../checkpoints/loadCheckpoint.ts';
import { saveChannelCheckpoint } from '../checkpoints/saveChannelCheckpoint.ts';
import { reattachManagedRecording } from '#features/continuity/opening/reattach.ts';
import { beginRealtimeFinish } from './beginFinish.ts';
import { type RealtimeSessionPlan, openRealtimeSession } from './openSession.ts';
import { requestControl } from '#features/continuity/steps/controls.ts';

const identity = {
  title: 'Planning',
  occurredAt: new Date().toISOString(),
  timeZone: 'Europe/Berlin',
  idempotencyKey: 'planning',
};

/**
 * Opens a session as user 1 with no take left over from an earlier test. `more` is spread last, so
 * a test can replace these defaults, for example to add a conference and its checkpoint.
 */
async function open(title: string, more: Partial<RealtimeSessionPlan> = {}) {
  setCurrentTake();
  return openRealtimeSession({
    stream: await navigator.mediaDevices.getUserMedia({ audio: true }),
    assertGoesOn() {},
    identity: { ...identity, title },
    ownerId: 1,
    hasLocalMedia: async () => false,
    isPrivate: async () => true,
    ...more,
  });
}

/** Captures sound until the first words are recognized. */
async function listen(): Promise<void> {
  startRealtimeCapture();
  writeRecorder({ phase: 'recording' });
  await expect.poll(() => useRecorderStore.getState().partialSegment?.text).toBeTruthy();
}

/**
 * The STOP goes out while the channel still holds the managed recording, because
 * beginRealtimeFinish takes it off the channel at once. From then on, the moment and the
 * transcript are read from the returned handle.
 */
async function stop() {
  writeRecorder({ phase: 'idle' });
  beginRealtimeDrain();
  await requestControl(channel.managed!, RecordingControlAction.STOP);
  await closeRealtimeAudio();
  const handle = beginRealtimeFinish({ onEnded() {} });
  expect(channel.managed).toBeUndefined();
  await handle.wait();
  return handle;
}

beforeEach(async () => {
  localStorage.clear();
  storeTokens(await service.signIn());
});

test('transcribes the microphone live, and keeps this transcript as the final one after the stop', async () => {
  expect(await open('Planning')).toEqual({ isRestored: false, identity });
  await connectRealtime();
  // A new recording captures its first sound after the service has reported that it is ready, as
  // in untilServiceReady.
  await expect.poll(() => channel.managed?.captureReady).toBe(true);
  await listen();
  expect(useRecorderStore.getState()).toMatchObject({
    transcribeStatus: 'live',
    activeMomentId: expect.any(Number),
    activeSummaryRunId: expect.any(String),
  });
  const handle = await stop();
  expect(handle.finalized()).toBe(true);
  expect(handle.transcriptPreview()).not.toBe('');
  const { moment } = await momentsApi.getMoment(handle.momentId()!);
  expect(moment.title).toBe('Planning');
});

test('continues a recording in the same moment after its page was lost', async () => {
  await open('Planning');
  await connectRealtime();
  await expect.poll(() => channel.managed?.captureReady).toBe(true);
  await listen();
  const { activeMomentId } = useRecorderStore.getState();
  resetRealtimeSession();

  // The identity comes from the START message kept with the recording, not from the new plan, so
  // the title stays 'Planning' although 'Another one' is passed.
  expect(await open('Another one')).toEqual({ isRestored: true, identity });
  await connectRealtime();
  const managed = channel.managed!;
  // A continued recording waits for the started connection instead of captureReady, and is
  // reattached before sound is captured again.
  await expect.poll(() => channel.connection.isStarted).toBe(true);
  expect(await reattachManagedRecording(managed)).toBe('active');
  await listen();
  const handle = await stop();
  expect(handle.momentId()).toBe(activeMomentId);
  // The service has received all audio from both pages.
  expect(handle.finalized()).toBe(true);
});

test('continues a conference with the lines that its audience has already read', async () => {
  const conferenceTarget = {
    conference_id: 1,
    conference_slug: 'summit',
    conference_name: 'Summit',
    session_id: 2,
    session_title: 'Opening',
  };
  await open('Opening', { conferenceTarget });
  await connectRealtime();
  await expect.poll(() => channel.managed?.captureReady).toBe(true);
  await listen();
  const { id } = channel.managed!;
  const lines = [{ id: 'line', text: 'Welcome', translations: [] }];
  // Puts a known line in place of the recognized words, so that the checkpoint and the later
  // assertions have a fixed text to compare.
  writeRecorder({ segments: lines });
  saveChannelCheckpoint(true);
  resetRealtimeSession();
  // Saving isn't awaited, so the stored checkpoint is polled before it is loaded.
  const stored = () => readCheckpoint(conferenceCheckpointKey(1, conferenceTarget));
  await expect.poll(stored).toMatchObject({ segments: lines });

  const checkpoint = await loadConferenceRealtimeCheckpoint(1, conferenceTarget);
  const opened = await open('Another one', { conferenceTarget, checkpoint });
  expect(opened).toMatchObject({ isRestored: true, identity: { title: 'Opening' } });
  expect(channel.managed!.id).toBe(id);
  // beginSession has copied the segments from the checkpoint to the store, so the lines are back
  // before the connection is.
  expect(useRecorderStore.getState().segments).toEqual(lines);
  await connectRealtime();
  await expect.poll(() => channel.connection.isStarted).toBe(true);
  expect(await reattachManagedRecording(channel.managed!)).toBe('active');
  const handle = await stop();
  expect(handle.transcriptPreview()).toContain('Welcome');
});

test('shows during the recording that live transcription has ended, but not after the stop', async () => {
  await open('Planning');
  endRealtimeTranscription('Live transcription has ended');
  expect(useRecorderStore.getState().liveError).toBe('Live transcription has ended');
  // Nothing was connected, and the handle is destroyed without waiting for a result. The error
  // must be gone even so.
  beginRealtimeFinish({ onEnded() {} }).destroy();
  expect(useRecorderStore.getState().liveError).toBeUndefined();
});
