import { expect, test, vi } from 'vitest';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { FolderFile } from './folderFile.ts';

test('a folder that does not respond delays the end of a recording only once, and not for each second', async () => {
  const desktop = installDesktopShell();
  let answer!: (written: { ok: boolean }) => void;
  desktop.answer('RecordingLocalFile.append', new Promise((resolve) => (answer = resolve)));
  const onAllWritten = vi.fn();
  const file = new FolderFile(getLocalRecordingStore()!, 'file-1', onAllWritten);

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  for (let second = 0; second < 12; second += 1) file.add(new Blob(['sound'])).catch(() => {});
  const written = file.write().catch((failure: unknown) => failure);
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await written).toBeInstanceOf(UserFacingError);
  vi.useRealTimers();
  expect(onAllWritten).not.toHaveBeenCalled();

  answer({ ok: true });
  await file.write();
  expect(onAllWritten).toHaveBeenCalledOnce();
  expect(desktop.inputsOf('RecordingLocalFile.append')).toHaveLength(12);
});
