/*
 * Observes one account on two devices, of which the first records. One test follows the live
 * transcript on the second device through navigation, a lost connection and the end of the
 * recording; the other holds back the news of the recording while a note is being written. Both
 * wait until the recorder has been transcribed before the second device signs in.
 */
import { record, recordedTitle } from './support/recordingUser.ts';
import { expect, test } from './support/service.ts';

test('another device can follow a recording to its end, in spite of a lost connection', async ({
  openDevice,
  page,
  service,
}) => {
  test.slow();
  const recorder = await record(page, service);
  await recorder.untilTranscribed();

  const watcher = await openDevice();
  await service.signIn(watcher);
  await expect(watcher.getByText('Recording on another device')).toBeVisible();
  const lines = watcher.getByRole('listitem').filter({ hasText: /\d:\d\d/ });
  const first = watcher.getByText('This is a sample conversation.').first();
  await expect(first).toBeVisible();

  await watcher.getByRole('button', { name: 'Back to the recording page' }).click();
  await watcher.getByRole('button', { name: 'Follow it here' }).click();
  await expect(first).toBeVisible();

  await watcher.getByRole('button', { name: 'New recording' }).click();
  await expect(watcher.getByRole('button', { name: 'Start recording' })).toBeVisible();
  const rows = watcher.getByRole('complementary').getByRole('listitem');
  await expect(rows.getByRole('link', { name: /. Recording$/ })).toBeVisible();
  await watcher.getByRole('button', { name: 'Follow it here' }).click();
  await expect(first).toBeVisible();

  const heard = await lines.count();
  await watcher.context().setOffline(true);
  // Going offline alone may leave an open connection alive, so the service ends it while the
  // watcher can't reconnect.
  await service.cut();
  await watcher.context().setOffline(false);
  // At least two further lines must arrive: with 3 lines heard before the cut, 5 are needed.
  await expect.poll(() => lines.count(), { timeout: 40_000 }).toBeGreaterThan(heard + 1);

  await recorder.stop();
  await expect(watcher.getByRole('button', { name: 'Start recording' })).toBeVisible();
  await expect(watcher.getByText(recordedTitle)).toBeVisible();
});

test('a recording on another device is not shown before the user has finished a note', async ({
  openDevice,
  page,
  service,
}) => {
  const recorder = await record(page, service);
  await recorder.untilTranscribed();

  const writer = await openDevice();
  // The list of sessions is answered without any, so that the writer can begin a note before
  // learning of the recording.
  await service.script('GET /realtime/recording-sessions', { body: {} }, 99);
  await service.signIn(writer);
  await writer.getByRole('button', { name: 'Jot something down…' }).click();
  const note = writer.getByRole('textbox', { name: 'Quick note' });
  await note.pressSequentially('Ask Mei');
  await service.reset();
  // Listen before the focus event triggers the request, because its answer could otherwise be
  // missed.
  const listed = writer.waitForResponse(/\/recording-sessions$/);
  await writer.evaluate(() => window.dispatchEvent(new Event('focus')));
  await listed;
  // The news has arrived by now. Slow typing gives the page time to replace the field, which would
  // lose letters.
  await note.pressSequentially(' for the posters', { delay: 100 });
  await expect(note).toHaveText('Ask Mei for the posters');
  await note.press('ControlOrMeta+Enter');
  // The focus stays in the field, because the user may write the next note.
  await writer.getByRole('heading', { name: 'Capture the moment' }).click();
  await expect(writer.getByText('Recording on another device')).toBeVisible();
});
