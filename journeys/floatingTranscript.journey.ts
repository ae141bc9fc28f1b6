/*
 * Runs the main window and the floating transcript as two pages, each with its own simulated
 * desktop shell. Neither page reaches the other directly: messages that one posts to its host are
 * read by the test and emitted in the other. Text and state travel to the floating window, and its
 * button presses travel back to the recorder.
 */
import type { Page } from '@playwright/test';
import { emitFromHost, hostInputs, installHost } from './support/hosts.ts';
import { record } from './support/recordingUser.ts';
import { expect, test } from './support/service.ts';

interface Window {
  id: string;
  page: Page;
}

/** Returns a function that delivers new messages from one window to the other, as the desktop shell does. */
function deliverMessages(from: Window, to: Window) {
  // The host's list keeps growing, so this count marks where the next delivery begins. With 3
  // delivered and 5 in the list, the messages at index 3 and 4 are sent.
  let delivered = 0;
  return async () => {
    const messages = await hostInputs(from.page, 'Windows.post');
    for (const each of messages.slice(delivered)) {
      const { message } = each as { message: unknown };
      await emitFromHost(to.page, 'Windows', 'message', { from: from.id, message });
    }
    delivered = messages.length;
  };
}

test('the floating transcript shows the recording, and can pause and stop it', async ({
  context,
  page,
  service,
}) => {
  test.slow();
  await installHost(page, 'installDesktopShell');
  const recorder = await record(page, service);
  await recorder.untilTranscribed();
  await page.getByRole('button', { name: 'More options' }).click();
  await page.getByRole('menuitem', { name: 'Show the floating transcript' }).click();
  await expect.poll(() => hostInputs(page, 'Windows.open')).toHaveLength(1);

  const float = await context.newPage();
  await float.setViewportSize({ width: 760, height: 520 });
  await installHost(float, 'installDesktopShell', { windowId: 'transcript' });
  await float.goto(`${service.address}/float/transcript`);
  const main = { id: 'main', page };
  const transcript = { id: 'transcript', page: float };
  const toFloat = deliverMessages(main, transcript);
  const toMain = deliverMessages(transcript, main);
  // Each attempt exchanges messages in both directions again. The short timeout matters, because
  // waiting longer without a new delivery would not bring the text.
  const see = (text: string) =>
    expect(async () => {
      await toMain();
      await toFloat();
      await expect(float.getByText(text).first()).toBeVisible({ timeout: 500 });
    }).toPass();

  await see('This is a sample conversation.');
  await float.getByRole('button', { name: 'Pause recording' }).click();
  await see('Recording paused');
  await float.getByRole('button', { name: 'Stop recording' }).click();
  // The press on the stop button reaches the recorder only through this delivery.
  await toMain();
  await expect(recorder.startButton).toBeVisible();
});
