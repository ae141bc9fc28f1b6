/*
 * Checks `FolderFile` and `createFolderFile` against a simulated desktop shell. The first test
 * holds back the shell's answer to an append and lets the timeout pass on a fake clock, then
 * answers and writes the rest. The second lets other code look at the local files in the middle of
 * a creation.
 */
import { expect, test, vi } from 'vitest';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { useRecordingUploadJobStore } from '#features/upload/desktop/uploadJobStore.ts';
import { createFolderFile, FolderFile } from './folderFile.ts';

test('a folder that does not respond delays the end of a recording only once, and not for each second', async () => {
  const desktop = installDesktopShell();
  let answer!: (written: { ok: boolean }) => void;
  desktop.answer('RecordingLocalFile.append', new Promise((resolve) => (answer = resolve)));
  const onAllWritten = vi.fn();
  const file = new FolderFile(getLocalRecordingStore()!, 'file-1', onAllWritten);

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  for (let second = 0; second < 12; second += 1) file.add(new Blob(['sound'])).catch(() => {});
  const written = file.write().catch((failure: unknown) => failure);
  // One `patienceMs` is enough for all 12 chunks. A separate wait for each would take 180 seconds,
  // and `written` would still be pending here.
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await written).toBeInstanceOf(UserFacingError);
  vi.useRealTimers();
  expect(onAllWritten).not.toHaveBeenCalled();

  answer({ ok: true });
  await file.write();
  expect(onAllWritten).toHaveBeenCalledOnce();
  // The late append still counts for the first chunk, so 1 + 11 calls are made and none is
  // repeated.
  expect(desktop.inputsOf('RecordingLocalFile.append')).toHaveLength(12);
});

test('the file of a new recording is not deleted if the user returns to the window while it is created', async () => {
  const desktop = installDesktopShell();
  const files = desktop.plugins.RecordingLocalFile!;
  const begin = files.begin as (input: unknown) => Promise<unknown>;
  files.begin = async (input: unknown) => {
    const begun = await begin(input);
    // Runs after the shell has the file but before `createFolderFile` learns its id. Only the
    // earlier `holdLocalRecording` call, made with the same key, precedes it.
    await useRecordingUploadJobStore.getState().hydrate('7');
    return begun;
  };
  const about = { filename: 'a.webm', mimeType: 'audio/webm', ownerId: '7', idempotencyKey: 'new' };
  const file = await createFolderFile(about, undefined, () => {});
  await file!.add(new Blob(['sound']));
  expect(desktop.leave()).toMatchObject([{ parts: [btoa('sound')] }]);
});
