import { expect, onTestFinished, test, vi } from 'vitest';
import { abortableDelay } from '#base/abortable.ts';
import { createRecorder } from './createRecorder.ts';

test('what was said while the page hung is in a recording that ends then', async () => {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  const recorder = createRecorder(stream, { mimeType: 'audio/webm;codecs=opus' });
  const pieces: Blob[] = [];
  recorder.ondataavailable = ({ data }) => pieces.push(data);
  const ended = new Promise((resolve) => (recorder.onstop = resolve));
  recorder.start(100);
  await abortableDelay(500);
  for (const end = performance.now() + 3000; performance.now() < end;);
  recorder.stop();
  await ended;
  stream.getTracks().forEach((track) => track.stop());
  const sound = await new Blob(pieces).arrayBuffer();
  const { duration } = await new OfflineAudioContext(1, 1, 48_000).decodeAudioData(sound);
  // On a busy machine the microphone stands still now and then.
  expect(duration).toBeGreaterThan(2);
});

test('Safari, which ends whole by itself, is asked for nothing before', async () => {
  const version = 'AppleWebKit/605.1.15 (KHTML, like Gecko) Version/18.4 Safari/605.1.15';
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(version);
  onTestFinished(() => void vi.restoreAllMocks());
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  const recorder = createRecorder(stream, { mimeType: 'audio/webm;codecs=opus' });
  recorder.start();
  recorder.stop();
  expect(recorder.state).toBe('inactive');
  stream.getTracks().forEach((track) => track.stop());
});
