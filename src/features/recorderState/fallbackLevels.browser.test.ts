import { afterEach, expect, test, vi } from 'vitest';
import type { NativeRecorderCapture } from '#features/microphone/native/nativeRecorderCapture.ts';
import { useRecorderStore, writeRecorder } from './recorderStore.ts';
import { watchFallbackLevels } from './fallbackLevels.ts';

const levels = () => useRecorderStore.getState().waveformLevels;
let watching: AbortController;

function watch(stream: MediaStream, recorder?: NativeRecorderCapture): void {
  watching = new AbortController();
  writeRecorder({
    phase: 'recording',
    transcribeStatus: 'live',
    waveformLevels: [],
  });
  watchFallbackLevels(stream, watching.signal, recorder);
}

/**
 * Looks up onFrame at each call, so a frame goes through the tap while one is installed, and to
 * the original listener otherwise.
 */
const speakTo = (recorder: NativeRecorderCapture) => (level: number) =>
  recorder.onFrame?.({ pcm: new Uint8Array(2), level, startMs: 0, durationMs: 200 });

afterEach(() => {
  // Aborting first unsubscribes the watcher and stops its meter, so the write below no longer
  // reaches it.
  watching.abort();
  writeRecorder({ phase: 'idle', transcribeStatus: 'idle' });
});

test('moves the level meter without live transcription, and stops it during a pause', async () => {
  const microphone = await navigator.mediaDevices.getUserMedia({ audio: true });
  watch(microphone);
  writeRecorder({ transcribeStatus: 'degraded' });
  await expect.poll(() => levels().length).toBeGreaterThan(3);
  // Clears the levels in the same write that pauses, so anything found after the wait was added
  // during the pause.
  writeRecorder({ phase: 'paused', waveformLevels: [] });
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(levels()).toEqual([]);
  for (const track of microphone.getTracks()) track.stop();
});

test("shows the levels of the phone's own recorder, and keeps the listener that was set before", () => {
  const listener = vi.fn();
  const recorder = { onFrame: listener } as Partial<NativeRecorderCapture> as NativeRecorderCapture;
  const speak = speakTo(recorder);
  watch(new MediaStream(), recorder);
  speak(0.1);
  writeRecorder({ transcribeStatus: 'degraded' });
  speak(0.2);
  writeRecorder({ transcribeStatus: 'live' });
  speak(0.3);
  // Only 0.2 arrives while transcription is degraded. The listener still gets all three frames,
  // because the tap passes its frame on.
  expect(levels()).toEqual([0.2]);
  expect(listener).toHaveBeenCalledTimes(3);
  expect(recorder.onFrame).toBe(listener);
});

test('adds no levels while the page is hidden', () => {
  const recorder = {} as NativeRecorderCapture;
  const speak = speakTo(recorder);
  watch(new MediaStream(), recorder);
  writeRecorder({ transcribeStatus: 'degraded' });
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  speak(0.1);
  hidden.mockRestore();
  speak(0.2);
  expect(levels()).toEqual([0.2]);
});
