import { expect, test, vi } from 'vitest';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import {
  finalizeDesktopLocalRecording,
  retryPendingLocalFinalizations,
} from './localFinalizations.ts';

test('a file on the disk is finished in the end, however often that fails', async () => {
  const host = installDesktopShell();
  const store = getLocalRecordingStore()!;
  const file = { filename: 'talk.webm', mimeType: 'audio/webm' };
  const { id } = (await store.beginActive(file))!;
  const appended = store.appendActive(id, Uint8Array.of(1, 2, 3));
  const onError = vi.fn();
  const finalize = () =>
    finalizeDesktopLocalRecording(store, id, appended, file, { capturedBytes: 3, onError });

  host.answer('RecordingLocalFile.finalizeRecording', {});
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const finished = Promise.all([finalize(), finalize()]);
  const attempts = (count: number) =>
    vi.waitFor(() =>
      expect(host.inputsOf('RecordingLocalFile.finalizeRecording')).toHaveLength(count),
    );
  await attempts(1);
  await vi.waitFor(() => expect(onError).toHaveBeenCalledTimes(1));
  await vi.advanceTimersByTimeAsync(30_000);
  await attempts(2);
  vi.useRealTimers();

  const recording = { id, ...file, size: 3, createdAt: '', metadata: { title: 'Talk' } };
  host.answer('RecordingLocalFile.finalizeRecording', { recording });
  retryPendingLocalFinalizations();
  const [first, second] = await finished;
  expect(first).toMatchObject({ id, title: 'Talk' });
  expect(second).toBe(first);
  expect(onError).toHaveBeenCalledTimes(1);
});
