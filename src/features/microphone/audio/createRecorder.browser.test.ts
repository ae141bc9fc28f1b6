/*
 * Records from the browser's microphone to check how a recorder ends: in Chromium no sound may be
 * lost at `stop`, and elsewhere the native `stop` must remain in use.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { abortableDelay } from '#base/abortable.ts';
import { createRecorder } from './createRecorder.ts';

test('keeps the sound from a time when the page was blocked, even if the recording ends right after it', async () => {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  const recorder = createRecorder(stream, { mimeType: 'audio/webm;codecs=opus' });
  const pieces: Blob[] = [];
  recorder.ondataavailable = ({ data }) => pieces.push(data);
  const ended = new Promise((resolve) => (recorder.onstop = resolve));
  recorder.start(100);
  await abortableDelay(500);
  // Blocks the page without a pause. An `await` here would let it process the waiting sound before
  // `stop`.
  for (const end = performance.now() + 3000; performance.now() < end;);
  recorder.stop();
  // The stop event follows the last piece of data, so `pieces` is complete from here on.
  await ended;
  stream.getTracks().forEach((track) => track.stop());
  const sound = await new Blob(pieces).arrayBuffer();
  // The context serves only to decode, so its length of one frame doesn't limit the duration.
  const { duration } = await new OfflineAudioContext(1, 1, 48_000).decodeAudioData(sound);
  // On a busy machine, the microphone sometimes delivers no sound, so the recording may be shorter.
  expect(duration).toBeGreaterThan(2);
});

test('does not request data from Safari, which delivers everything at the end', async () => {
  const version = 'AppleWebKit/605.1.15 (KHTML, like Gecko) Version/18.4 Safari/605.1.15';
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(version);
  onTestFinished(() => void vi.restoreAllMocks());
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  const recorder = createRecorder(stream, { mimeType: 'audio/webm;codecs=opus' });
  recorder.start();
  recorder.stop();
  // The native `stop` makes the recorder inactive at once, whereas the replacement would first
  // only pause it.
  expect(recorder.state).toBe('inactive');
  stream.getTracks().forEach((track) => track.stop());
});
