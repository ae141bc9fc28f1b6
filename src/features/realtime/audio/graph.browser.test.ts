/*
 * Runs the capture graph in a real browser and checks the frames that end up in
 * `channel.recentAudio`. Sound takes one of three routes there: the audio worklet, the script
 * processor used when the worklet fails, or a fake phone recorder. Each test builds the graph
 * first, then calls `startRealtimeCapture`, because that call returns early while no path exists.
 * The tests share the `channel` object, so it is reset before each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setCurrentTake } from '#features/recorderState/currentTake.ts';
import { testTake } from '#features/recorderState/testTake.ts';
import type { NativeRecorderCapture } from '#features/microphone/native/nativeRecorderCapture.ts';
import { channel, resetChannel } from '../channel/channel.ts';
import { finishRealtimeCapture, startRealtimeCapture } from './realtimeCapture.ts';
import { createRealtimeAudioGraph } from './graph.ts';
import { teardownRealtimeAudioGraph } from './teardown.ts';

/**
 * At 16,000 samples per second, one wave of 200 Hz is exactly 80 samples long, so intact sound has
 * a constant rhythm.
 */
const frequency = 200;
let microphone: MediaStream;
let player: AudioContext;

function playTone(): MediaStream {
  const tone = new OscillatorNode(player, { frequency });
  const output = player.createMediaStreamDestination();
  tone.connect(output);
  tone.start();
  return output.stream;
}

/**
 * Plays a steady tone, in which a lost or repeated sample changes the length of a wave. The tone is created in the same
 * context, because sound between two contexts has gaps on a busy machine.
 */
function playToneInside(context: AudioContext): void {
  const tone = new OscillatorNode(context, { frequency });
  tone.connect(channel.audio.path!.node!);
  tone.start();
}

const captured = () => channel.recentAudio.snapshot();
const samples = () =>
  captured().flatMap(({ audio }) => [...new Int16Array(audio.buffer as ArrayBuffer)]);

/** Returns the lengths of the waves, in samples. */
function rhythmOf(sound: number[]): number[] {
  // A wave starts where the sign changes from negative to zero or above. For example, the samples
  // -5, 3, 4, -2, 1 have starts at 1 and 4, which gives one length of 3.
  const starts = sound.flatMap((sample, index) =>
    index > 0 && sound[index - 1]! < 0 && sample >= 0 ? [index] : [],
  );
  return starts.slice(1).map((start, index) => start - starts[index]!);
}

beforeEach(async () => {
  // Chromium starts audio contexts without a click only while a microphone is open.
  microphone = await navigator.mediaDevices.getUserMedia({ audio: true });
  player = new AudioContext();
  resetChannel();
  channel.capturePhase = 'capturing';
});
afterEach(async () => {
  teardownRealtimeAudioGraph();
  channel.capturePhase = 'closed';
  setCurrentTake();
  for (const track of microphone.getTracks()) track.stop();
  await player.close();
  vi.restoreAllMocks();
});

test('cuts sound into frames of 200 ms without a gap, up to the last sample', async () => {
  // The graph needs a stream, but this one has no input. The tone goes straight to the capture
  // node instead.
  const silence = player.createMediaStreamDestination().stream;
  const context = await createRealtimeAudioGraph(silence);
  expect([context.sampleRate, context.state]).toEqual([16_000, 'running']);
  playToneInside(context as AudioContext);
  startRealtimeCapture();
  await expect.poll(() => captured().length).toBeGreaterThan(5);
  expect(await finishRealtimeCapture()).toBe(true);

  const sizes = captured().map(({ audio }) => audio.byteLength);
  // 200 ms are 3200 samples of 2 bytes, so 6400 bytes. The last frame is left out, because the
  // flush may deliver a shorter rest.
  expect(new Set(sizes.slice(0, -1))).toEqual(new Set([6400]));
  const wave = 16_000 / frequency;
  // Leave out the first frame, because the tone begins in its middle.
  const rhythm = rhythmOf(samples().slice(3200));
  // At least six frames were captured. Without the first, that leaves 16,000 samples or about 200
  // waves, so 180 leaves some room.
  expect(rhythm.length).toBeGreaterThan(180);
  expect(rhythm.filter((length) => Math.abs(length - wave) > 1)).toEqual([]);
});

test('captures again after a pause, without any sound from the pause', async () => {
  await createRealtimeAudioGraph(playTone());
  startRealtimeCapture();
  await expect.poll(() => captured().length).toBeGreaterThan(0);
  // Both calls must share one flush through `audio.finish`.
  await Promise.all([finishRealtimeCapture(), finishRealtimeCapture()]);
  const paused = captured().length;
  // This is longer than two frames, so a capture that is still running would show up.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(captured()).toHaveLength(paused);
  startRealtimeCapture();
  await expect.poll(() => captured().length).toBeGreaterThan(paused + 1);
});

test.each([
  ['has no worklets', () => Promise.reject(new Error('unknown'))],
  ['never loads them', () => new Promise<void>(() => {})],
])('captures sound in a browser that %s, and reports that the end is missing', async (_, load) => {
  // The mock must be in place before the graph is created, because the graph loads the worklet
  // while it opens its path.
  vi.spyOn(AudioWorklet.prototype, 'addModule').mockImplementation(load);
  await createRealtimeAudioGraph(playTone());
  startRealtimeCapture();
  await expect.poll(() => captured().length).toBeGreaterThan(2);
  // The script processor delivers 4096 samples of 2 bytes, so this size shows that the fallback is
  // in use.
  expect(captured()[0]!.audio.byteLength).toBe(8192);
  expect(await finishRealtimeCapture()).toBe(false);
  expect(channel.counters.isAudioIncomplete).toBe(true);
});

test("keeps the position of frames from the phone's own recorder", async () => {
  const drain = vi.fn(async () => true);
  const recorder = { sampleRate: 16_000, drain } as Partial<NativeRecorderCapture>;
  // With a phone in the take, the graph ignores the stream, so an empty one is enough below.
  testTake({ phone: recorder as NativeRecorderCapture });
  await createRealtimeAudioGraph(new MediaStream());
  const deliver = (startMs: number) =>
    recorder.onFrame?.({ pcm: new Uint8Array(6400), level: 0.5, startMs, durationMs: 200 });
  // This frame comes before the start and the one at 1200 after the end, so both must be missing
  // from the result.
  deliver(0);
  startRealtimeCapture();
  deliver(1000.4);
  expect(await finishRealtimeCapture()).toBe(true);
  expect(drain).toHaveBeenCalledOnce();
  deliver(1200);
  expect(captured().map(({ recordingStartMs }) => recordingStartMs)).toEqual([1000]);
});
