/*
 * Follows one recording through a failed write, two fruitless attempts to complete its file and a
 * final success. Fake timers trigger the first retries, and an explicit call triggers the last
 * one.
 */
import { expect, test, vi } from 'vitest';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import {
  finalizeDesktopLocalRecording,
  retryPendingLocalFinalizations,
} from './localFinalizations.ts';

test('completes a file only after its last chunk has been written, and retries until this succeeds', async () => {
  const host = installDesktopShell();
  const store = getLocalRecordingStore()!;
  const input = { filename: 'talk.webm', mimeType: 'audio/webm' };
  const { id } = (await store.beginActive(input))!;
  await store.appendActive(id, Uint8Array.of(1, 2, 3));
  const onError = vi.fn();
  const full = new Error('The disk is full');
  const write = vi.fn(async () => {}).mockRejectedValueOnce(full);
  const finalize = () =>
    finalizeDesktopLocalRecording({ store, id, write }, input, { capturedBytes: 3, onError });

  // An answer without a recording counts as a failure here, because capturedBytes is 3.
  host.answer('RecordingLocalFile.finalizeRecording', {});
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // The second call finds the first one pending under the same id and gets its promise, so both
  // end with the same object.
  const finished = Promise.all([finalize(), finalize()]);
  const attempts = (count: number) =>
    expect.poll(() => host.inputsOf('RecordingLocalFile.finalizeRecording')).toHaveLength(count);
  await expect.poll(() => onError).toHaveBeenCalledWith(full);
  await attempts(0);
  for (const count of [1, 2]) {
    await vi.advanceTimersByTimeAsync(30_000);
    await attempts(count);
  }
  // Drops the faked retry timer, so the next attempt has to come from the explicit retry.
  vi.useRealTimers();

  const recording = { id, ...input, size: 3, createdAt: '', metadata: { title: 'Talk' } };
  host.answer('RecordingLocalFile.finalizeRecording', { recording });
  retryPendingLocalFinalizations();
  const [first, second] = await finished;
  expect(first).toMatchObject({ id, title: 'Talk' });
  expect(second).toBe(first);
  // Three attempts failed, but the last two with the same message, which is reported once: 1 + 1 =
  // 2.
  expect(onError).toHaveBeenCalledTimes(2);
});
