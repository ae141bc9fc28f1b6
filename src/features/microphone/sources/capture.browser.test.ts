/*
 * Tests recording captures in a real browser, with the microphone, shared system audio, or both
 * mixed. Spies on the two media functions collect each stream that is opened, so the tests can end
 * tracks themselves and check which inputs are still live. Captures opened through `open` are
 * cleaned up after each test, and then no collected input may be live.
 */
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import type { RecordingCapture, RecordingSource } from '../captureShapes.ts';
import { stopStreamTracks } from '../devices/devices.ts';
import { openRecordingCapture } from './openCapture.ts';
import { openPlainMicrophone } from './plainMicrophone.ts';
import type { CaptureOptions } from './systemAudioCapture.ts';
import { loudness, playingStream } from './testSound.ts';

const shared: MediaStream[] = [];
const microphones: MediaStream[] = [];
const captures: RecordingCapture[] = [];
/**
 * Taken before the spy below replaces the method, which would otherwise call itself. It is bound,
 * because the browser's function needs `mediaDevices` as its receiver.
 */
const openMicrophone = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);

/** Lets the user share a screen that plays a tone, or the stream that `make` returns. */
const share = (make = playingStream) =>
  vi.spyOn(navigator.mediaDevices, 'getDisplayMedia').mockImplementation(async () => {
    shared.push(make());
    return shared.at(-1)!;
  });

vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockImplementation(async (wanted) => {
  microphones.push(await openMicrophone(wanted));
  return microphones.at(-1)!;
});

async function open(source: RecordingSource, options?: CaptureOptions): Promise<RecordingCapture> {
  const capture = await openRecordingCapture(source, options);
  captures.push(capture);
  return capture;
}

const isLive = (stream: MediaStream) => stream.getTracks().some((t) => t.readyState === 'live');

// Browsers play no sound before the user has clicked.
beforeAll(() => userEvent.click(document.body));

afterEach(() => {
  // `splice(0)` empties the list while returning its content, so the next test starts without old
  // captures. The cleanup must come before the check below. An opening that was rejected isn't in
  // this list, so it has to close its inputs itself.
  captures.splice(0).forEach(({ cleanup }) => cleanup());
  expect([...shared.splice(0), ...microphones.splice(0)].filter(isLive)).toEqual([]);
});

test('closes the microphone during a pause, and then opens one in the same stream', async () => {
  const { stream, microphone, pauseMicrophone, resumeMicrophone } = await open('microphone');
  expect(microphone?.label).not.toBe('');
  expect(stream.getAudioTracks()).toHaveLength(1);
  await expect.poll(() => loudness(stream, 1500)).toBeGreaterThan(0.01);

  pauseMicrophone();
  // Muting wouldn't be enough here: the track itself must have ended.
  expect(microphones.filter(isLive)).toEqual([]);
  await expect.poll(() => loudness(stream, 1200)).toBe(0);

  expect((await resumeMicrophone!())?.label).toBe(microphone?.label);
  await expect.poll(() => loudness(stream, 1500)).toBeGreaterThan(0.01);
});

test('keeps the microphone muted after a pause, until the user unmutes it', async () => {
  const { stream, muteMicrophone, pauseMicrophone, resumeMicrophone } = await open('microphone');
  muteMicrophone!(true);
  // The resume opens a new microphone, so the muted state has to be carried over to it.
  pauseMicrophone();
  await resumeMicrophone!();
  await expect.poll(() => loudness(stream, 1500)).toBe(0);
  muteMicrophone!(false);
  await expect.poll(() => loudness(stream, 1500)).toBeGreaterThan(0.01);
});

test('resumes an audio context that the browser has suspended, even in a hidden page', async () => {
  const onStandstill = vi.fn();
  // The spy still calls the real method. It is only there to record the receiver, which is the
  // capture's otherwise unreachable audio context.
  const mixing = vi.spyOn(AudioContext.prototype, 'createMediaStreamDestination');
  await open('microphone', { onStandstill });
  const context = mixing.mock.contexts.at(-1) as AudioContext;
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  await context.suspend();
  await expect.poll(() => onStandstill.mock.lastCall).toEqual([true]);
  await expect.poll(() => onStandstill.mock.lastCall).toEqual([false]);
  expect(context.state).toBe('running');
  visibility.mockRestore();
  mixing.mockRestore();
});

test('reports a lost microphone, and continues with silence', async () => {
  const onMicrophoneInterrupted = vi.fn();
  const { stream } = await open('microphone', { onMicrophoneInterrupted });
  // Only the event is simulated, and the real track stays live. The check below therefore passes
  // only if the capture stops the lost microphone itself.
  microphones[0]!.getAudioTracks()[0]!.dispatchEvent(new Event('ended'));
  expect(onMicrophoneInterrupted).toHaveBeenCalledTimes(1);
  // The recorded stream is separate from the microphone's, so it must outlive the loss.
  expect(isLive(stream)).toBe(true);
  expect(microphones.filter(isLive)).toEqual([]);
});

test('records microphone and system audio together, and neither during a pause', async () => {
  share();
  const { stream, pauseMicrophone } = await open('mixed');
  await expect.poll(() => loudness(stream)).toBeGreaterThan(0.5);
  pauseMicrophone();
  // Sound that is still being mixed arrives after the pause has begun.
  await expect.poll(() => loudness(stream)).toBeLessThan(0.01);
});

test('lets the user share a screen again for the same recording', async () => {
  share();
  let restore = async () => {};
  const onSystemInterrupted = vi.fn((again: () => Promise<void>) => void (restore = again));
  const { stream } = await open('system', { onSystemInterrupted });
  await expect.poll(() => loudness(stream)).toBeGreaterThan(0.5);

  const [track] = shared[0]!.getAudioTracks();
  track!.stop();
  // A track that is stopped by a script fires no `ended` event, so the test sends it. The second
  // event checks that one loss is reported only once.
  track!.dispatchEvent(new Event('ended'));
  track!.dispatchEvent(new Event('ended'));
  expect(onSystemInterrupted).toHaveBeenCalledTimes(1);
  await expect.poll(() => loudness(stream)).toBeLessThan(0.01);

  // Two simultaneous calls must lead to one screen prompt: one share from the start and one from
  // here make two.
  await Promise.all([restore(), restore()]);
  expect(shared).toHaveLength(2);
  await expect.poll(() => loudness(stream)).toBeGreaterThan(0.5);
});

test('closes a screen that is shared without its sound', async () => {
  // The stream of a canvas has a video track but no audio track, like a screen that is shared
  // without sound.
  share(() => document.createElement('canvas').captureStream());
  await expect(open('system')).rejects.toThrow('Share again');
  await expect(open('mixed')).rejects.toThrow('Share again');
  expect(shared).toHaveLength(2);
});

test('leaves no input open if the start is cancelled', async () => {
  share();
  const abort = new AbortController();
  // Not awaited yet, so that the abort comes after the screen was shared but while the opening may
  // still be waiting for other inputs.
  const opening = open('mixed', { signal: abort.signal });
  await expect.poll(() => shared).toHaveLength(1);
  abort.abort();
  await expect(opening).rejects.toMatchObject({ name: 'AbortError' });
  await expect.poll(() => microphones.filter(isLive)).toEqual([]);
  shared.forEach(stopStreamTracks);
});

test('does not resume a plain microphone that was lost during a pause', async () => {
  // This capture doesn't go through `open`, so the test has to clean it up itself at its end.
  const capture = await openPlainMicrophone({});
  capture.pauseMicrophone();
  // Ends the tracks during the pause without an `ended` event, so the loss has to be noticed when
  // resuming.
  stopStreamTracks(capture.stream);
  await expect(capture.resumeMicrophone!()).rejects.toThrow('isn’t available');
  capture.cleanup();
});
