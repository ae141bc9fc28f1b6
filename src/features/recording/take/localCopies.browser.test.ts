/*
 * Checks how `LocalCopies` reports a desktop folder that stops responding and later recovers.
 * Twelve chunks wait behind one unanswered append while a fake clock passes the timeout, then the
 * answer arrives and a second write completes the file.
 */
import { expect, test, vi } from 'vitest';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { type LocalCopyPlan, LocalCopies } from './localCopies.ts';

test('a folder that does not respond delays the end of a recording only once, and not for each second', async () => {
  const desktop = installDesktopShell();
  let answer!: (written: { ok: boolean }) => void;
  desktop.answer('RecordingLocalFile.append', new Promise((resolve) => (answer = resolve)));
  const onFolder = vi.fn();
  const copies = new LocalCopies({ onFolder, isOnPhone: false } as unknown as LocalCopyPlan);
  copies.desktopId = 'file-1';

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  for (let second = 0; second < 12; second += 1) copies.add(new Blob(['sound']));
  const written = copies.writeOnDesktop().catch((failure: unknown) => failure);
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await written).toBeInstanceOf(UserFacingError);
  vi.useRealTimers();
  // Twelve chunks are waiting, yet the silence is reported once, not twelve times.
  expect(onFolder.mock.calls).toEqual([[false]]);

  answer({ ok: true });
  await copies.writeOnDesktop();
  expect(onFolder.mock.calls).toEqual([[false], [true]]);
  // One append per chunk shows that the late answer didn't cause a repeated write.
  expect(desktop.inputsOf('RecordingLocalFile.append')).toHaveLength(12);
});
