/*
 * Runs pauses for silence in a real browser against the test service, with an oscillator as the
 * microphone, so that each test decides when there is sound. Before each test a new recording
 * starts, and after it the recording must be saved with no microphone left open. The first three
 * tests let a pause by the user meet one for silence, and the last measures how much sound the
 * recorded file holds.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { managedRecording } from '#features/realtime/transcription.ts';
import { registerRecorderActions } from '#features/recorder/actions.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { recorderActions } from '../recorderActions.ts';
import { runningTake } from '../take/take.ts';
import { pauseForSilence } from '../testSilence.ts';

registerRecorderActions(async () => recorderActions);

const recorder = useRecorderStore.getState;
const { SILENCE } = RecordingPauseReason;
/**
 * Bound before the mock takes its place, so that the setup can still open the browser's own input.
 */
const openMicrophone = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);

let room: AudioContext;
let voice: OscillatorNode;
let heard: MediaStream;
let microphones: MediaStream[];
let writer: MediaRecorder;
let pieces: Blob[];

beforeEach(async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  // A page that hears somebody may play sound without a press.
  heard = await openMicrophone({ audio: true });
  room = new AudioContext();
  voice = room.createOscillator();
  const output = room.createMediaStreamDestination();
  voice.connect(output);
  microphones = [];
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockImplementation(async () => {
    // Each caller gets its own clone, because stopping the tracks of one must not silence the
    // next.
    microphones.push(output.stream.clone());
    return microphones.at(-1)!;
  });
  await recorder().startRecording({ startNew: true });
  pieces = [];
  writer = runningTake()!.recorder as MediaRecorder;
  writer.addEventListener('dataavailable', ({ data }) => pieces.push(data));
  // The clock must have moved, so that the tests pause a recording that really runs.
  await expect.poll(() => recorder().elapsed).toBeGreaterThan(0);
});

afterEach(async () => {
  recorder().stopRecording();
  await expect.poll(recorder).toMatchObject({ phase: 'idle', saving: false });
  expect(microphones.filter(({ active }) => active)).toEqual([]);
  heard.getTracks().forEach((track) => track.stop());
  await room.close();
});

const isHeard = () => microphones.some(({ active }) => active);

test('whoever pauses during a pause for silence is not heard any more, whatever the service says', async () => {
  await pauseForSilence();
  await expect.poll(recorder).toMatchObject({ phase: 'paused', pauseReason: SILENCE });
  await expect.poll(() => recorder().pausing).toBe(false);
  // A pause for silence keeps the microphone open, while a pause by the user has to close it
  // before the call returns, so the next check does not poll.
  expect(isHeard()).toBe(true);
  recorder().pauseRecording();
  expect(isHeard()).toBe(false);
  voice.start();
  // Although there is sound again and the service has been contacted, the recording must stay
  // paused.
  await managedRecording()!.heartbeat.beat();
  expect(recorder()).toMatchObject({ phase: 'paused', pauseReason: undefined, error: undefined });
});

test('whoever pauses when the service does, too, is not heard any more', async () => {
  const paused = pauseForSilence();
  // Called before the pause for silence is awaited, so that the two overlap. The user's pause must
  // win, which shows in the missing reason.
  recorder().pauseRecording();
  await paused;
  await expect.poll(() => recorder().pausing).toBe(false);
  expect(recorder()).toMatchObject({ phase: 'paused', pauseReason: undefined, error: undefined });
});

test('whoever pauses just as the recording goes on by itself is not heard any more', async () => {
  // Pauses from within the store update that announces the resume, while the reason is still
  // silence.
  const unsubscribe = useRecorderStore.subscribe(({ resuming, pauseReason }) => {
    if (resuming && pauseReason === SILENCE) recorder().pauseRecording();
  });
  // The voice sounds from the start, so the recording goes on by itself soon after the pause.
  voice.start();
  await pauseForSilence();
  await expect.poll(isHeard).toBe(false);
  await expect.poll(recorder).toMatchObject({ resuming: false, pausing: false });
  expect(recorder()).toMatchObject({ phase: 'paused', pauseReason: undefined, error: undefined });
  expect(isHeard()).toBe(false);
  expect(managedRecording()!.snapshot!.state).toBe(RecordingState.PAUSED);
  unsubscribe();
});

test('what is said while a pause for silence begins is in the recording, and once', async () => {
  // Scheduled slightly ahead, so that the exact start on the audio clock is known.
  const begin = room.currentTime + 0.1;
  voice.start(begin);
  const phases: unknown[] = [];
  // Collects each phase, because the pause may be too short for polling to see it.
  const unsubscribe = useRecorderStore.subscribe(({ phase }) => phases.push(phase));
  await pauseForSilence();
  await expect.poll(() => phases).toContain('paused');
  await expect.poll(recorder).toMatchObject({ phase: 'recording' });
  unsubscribe();
  const end = room.currentTime + 0.1;
  voice.stop(end);
  await new Promise((resolve) => (voice.onended = resolve));
  // Listens before the stop is requested. The recorder delivers its last data before this event,
  // so the pieces are complete afterwards.
  const stopped = new Promise((resolve) => writer.addEventListener('stop', resolve));
  recorder().stopRecording();
  await stopped;
  const sound = await room.decodeAudioData(await new Blob(pieces).arrayBuffer());
  const samples = sound.getChannelData(0);
  // The number of samples in 10 ms, such as 480 at 48,000 Hz. Each stretch with a sample above 0.2
  // adds 0.01 s.
  const size = sound.sampleRate / 100;
  let loud = 0;
  for (let at = 0; at < samples.length; at += size)
    if (samples.subarray(at, at + size).some((sample) => Math.abs(sample) > 0.2)) loud += 0.01;
  // Lost sound makes the measured time too short, and repeated sound makes it too long. A voice of
  // 2 s must measure between 1.7 and 2.3 s.
  expect(Math.abs(loud - (end - begin))).toBeLessThan(0.3);
});
