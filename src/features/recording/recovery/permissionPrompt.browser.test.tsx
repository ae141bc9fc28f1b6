/*
 * Checks that the permission prompt stays open while macOS still denies system audio, and closes
 * once a new check gives another answer.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { RecordingPermissionPrompt } from './RecordingPermissionPrompt.tsx';

test('closes the permission prompt when macOS no longer denies system audio', async () => {
  const host = installDesktopShell({ os: 'darwin' });
  host.answer('Permissions.check', { microphone: 'granted', systemAudio: 'denied' });
  writeRecorder({ permissionIssue: 'system-audio' });
  renderElement(
    <ToastProvider>
      <RecordingPermissionPrompt />
    </ToastProvider>,
  );
  const recheck = page.getByRole('button', { name: 'Check again' });
  await recheck.click();
  // A single check shows that displaying the prompt did not ask by itself. Waiting for it also
  // ensures that the prompt is examined after the click had an effect.
  await expect.poll(() => host.inputsOf('Permissions.check')).toHaveLength(1);
  await expect.element(recheck).toBeVisible();
  // `prompt` is not a grant, but it is enough to close the prompt.
  host.answer('Permissions.check', { microphone: 'granted', systemAudio: 'prompt' });
  await recheck.click();
  await expect.element(recheck).not.toBeInTheDocument();
});
