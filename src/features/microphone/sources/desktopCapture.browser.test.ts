/*
 * Drives the permission check and the opening of a capture against a simulated desktop shell. The
 * tests set the shell's answers, emit its system audio events, and then look at the errors thrown
 * and the requests the shell received.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { toBase64 } from '#hosts/base64.ts';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { openRecordingCapture } from './openCapture.ts';
import { checkRecordingPermissions } from './permissionCheck.ts';

// Browsers play no sound before the user has clicked.
beforeAll(() => userEvent.click(document.body));

// Each row holds the source, the answer to the check, the answer to the request, and the
// permission the error must name. In the second row the state is still open, so the refusal comes
// from the request.
test.each([
  ['microphone', { microphone: 'denied' }, {}, 'microphone'],
  ['microphone', { microphone: 'prompt' }, { microphone: 'denied' }, 'microphone'],
  ['mixed', { microphone: 'granted', systemAudio: 'unsupported' }, {}, 'system-audio'],
] as const)('refuses to record from %s with %o', async (source, check, request, permission) => {
  const host = installDesktopShell();
  host.answer('Permissions.check', check);
  host.answer('Permissions.request', request);
  await expect(checkRecordingPermissions(source)).rejects.toMatchObject({
    name: 'RecordingPermissionError',
    permission,
  });
});

test('asks for a missing microphone permission, which system audio does not need', async () => {
  const host = installDesktopShell({ microphone: 'prompt' });
  await checkRecordingPermissions('microphone');
  expect(host.inputsOf('Permissions.request')).toHaveLength(1);
  // With the microphone now denied, the next call would reject if the `system` source looked at
  // that permission.
  host.answer('Permissions.check', { microphone: 'denied' });
  await checkRecordingPermissions('system');
});

test.each(['system', 'mixed'] as const)(
  '%s: records the system audio again when the user resumes after it was lost',
  async (source) => {
    const host = installDesktopShell();
    const onSystemInterrupted = vi.fn();
    const opening = openRecordingCapture(source, { onSystemInterrupted });
    await expect.poll(() => host.inputsOf('SystemAudio.start')).toHaveLength(1);
    const [session] = host.inputsOf('SystemAudio.start') as [{ sessionId: string }];
    // Three bytes hold one whole 16-bit sample, and the player drops the odd byte. The chunk is
    // sent before `opening` is awaited.
    host.emit('SystemAudio', 'data', { ...session, pcm: toBase64(new Uint8Array(3)) });
    const { cleanup, resumeMicrophone } = await opening;
    host.emit('SystemAudio', 'error', { ...session, reason: 'silent' });
    // A second error for the same session must not be reported again, so one call is expected for
    // two errors.
    host.emit('SystemAudio', 'error', session);
    const expectedCalls = [[expect.any(Function), expect.stringContaining('No system audio')]];
    await expect.poll(() => onSystemInterrupted.mock.calls).toEqual(expectedCalls);

    // Resuming the recording opens the system audio again.
    const resuming = resumeMicrophone!();
    const sessions = () => host.inputsOf('SystemAudio.start') as { sessionId: string }[];
    await expect.poll(sessions).toHaveLength(2);
    // The chunk carries the id of the second session, because the first one was lost.
    host.emit('SystemAudio', 'data', { ...sessions()[1], pcm: toBase64(new Uint8Array(3)) });
    await resuming;
    cleanup();
  },
);
