/*
 * Records conference sessions from start to saved moment, and checks what the recorder remembers
 * about them on the way. While a recording runs, a recovery pointer names its session; after the
 * moment is saved and attached, both the pointer and the realtime checkpoint must be gone. Other
 * tests cover a page that is lost in the middle of a recording, an attachment that is tried again
 * later, and a stream that the caller provides in place of the microphone. Each test starts with a
 * reset service, a signed-in user and a chosen target.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { loudness } from '#features/microphone/sources/testSound.ts';
import { loadConferenceRealtimeCheckpoint } from '#features/realtime/checkpoints/loadCheckpoint.ts';
import { resetRealtimeSession } from '#features/realtime/channel/reset.ts';
import { testTarget } from '#models/conferences/testTarget.ts';
import { momentsApi } from '#models/moments/api.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { readConferenceRecordingPointer } from '#features/recorderState/conference/recoveryPointer.ts';
import { registerRecorderActions } from '#features/recorderState/actions.ts';
import { turnMicrophone } from '#features/recorderState/turnMicrophone.ts';
import { recorderActions } from '../recorderActions.ts';
import { runningTake } from '../take/take.ts';

registerRecorderActions(async () => recorderActions);

const target = { ...testTarget, broadcast_id: 3 };
const recorder = useRecorderStore.getState;

beforeEach(async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  await service.script('POST *:attach-moment', { body: { startsAt: '2030-01-01T09:00:00Z' } }, 9);
  recorder().setConferenceTarget(target);
});

/**
 * Stops the running recording after this many recorded seconds, and returns its moment as the
 * service has stored it. The order matters: the pointer is checked before the stop, and its
 * removal only after the attachment has succeeded.
 */
async function saveAfter(seconds: number) {
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  await expect.poll(() => recorder().elapsed).toBeGreaterThanOrEqual(seconds);
  expect(readConferenceRecordingPointer()).toMatchObject({ session_id: 2, broadcast_id: 3 });
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
  await expect.poll(() => recorder().conferenceAttachStatus).toBe('attached');
  expect(readConferenceRecordingPointer()).toBeUndefined();
  const { id } = useAuthStore.getState().user!;
  // A checkpoint left behind would offer a finished recording for recovery.
  expect(await loadConferenceRealtimeCheckpoint(id, target)).toBeUndefined();
  return momentsApi.getMoment(recorder().lastSavedMomentId!);
}

test('names the recording after its session, and attaches it to that session', async () => {
  await recorder().startRecording();
  const { moment, sources } = await saveAfter(2);
  expect(moment.title).toBe('Opening');
  expect(sources.filter(({ type }) => type === 'audio')).toHaveLength(1);
});

test('a microphone that was turned off stays off on the next page, but not in the next recording', async () => {
  recorder().setConferenceTarget(testTarget);
  await recorder().startRecording();
  turnMicrophone(false);
  // From here to the reset, the test imitates the loss of a page: the recording ends without being
  // stopped by the user, so it can be continued.
  window.dispatchEvent(new Event('pagehide'));
  const lost = runningTake()!;
  // Closing the inputs can end the encoder. Without its handler, that end does not finish and save
  // the recording, as a lost page could not do so either.
  lost.encoder!.onstop = null;
  lost.closeInputs();
  lost.enter('ended');
  resetRealtimeSession();

  // The target is still the same, so this start takes up the lost recording, including its
  // microphone setting.
  await recorder().startRecording();
  expect(recorder()).toMatchObject({ phase: 'recording', isMicrophoneOff: true });
  // Measures the recorded stream itself, because the flag alone would not prove that the
  // microphone is silent.
  expect(await loudness(runningTake()!.sound!.stream, 1500)).toBe(0);
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
  await recorder().startRecording();
  expect(recorder()).toMatchObject({ phase: 'recording', isMicrophoneOff: false });
  recorder().stopRecording();
  await expect.poll(() => recorder().lastSavedMomentId).toBeDefined();
});

test('can still attach a recording to its session after the recording has ended', async () => {
  const about = { recordingKey: 'talk', savedRecordingKey: 'talk', lastSavedMomentId: 5 };
  // Writes the state after a finished recording directly: no moment is active, and the saved key
  // equals the recording's key, so the retry has moment 5 to attach.
  writeRecorder({ ...about, activeMomentId: undefined, conferenceAttachStatus: 'failed' });
  recorderActions.retryConferenceAttachment();
  await expect.poll(() => recorder().conferenceAttachStatus).toBe('attached');
});

test('records the sound of a conference in place of the microphone, and does not stop its stream', async () => {
  // Browsers play sound only after the user has interacted with the page.
  await userEvent.click(document.body);
  const context = new AudioContext();
  const output = context.createMediaStreamDestination();
  const tone = context.createOscillator();
  tone.connect(output);
  tone.start();
  await recorder().startConferenceProgramTranscription(output.stream);
  const { sources } = await saveAfter(2);
  expect(sources.filter(({ type }) => type === 'audio')).toHaveLength(1);
  // The stream belongs to the caller, who may still be playing it, so the recorder must leave its
  // track running.
  expect(output.stream.getAudioTracks()[0]!.readyState).toBe('live');
  await context.close();
});
