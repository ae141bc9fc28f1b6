import { record, recordedTitle } from './support/recordingUser.ts';
import { expect, test } from './support/service.ts';

test('watches on another device what this one records, through a lost connection, to its end', async ({
  openDevice,
  page,
  service,
}) => {
  test.slow();
  const recorder = await record(page, service);
  await recorder.beHeard();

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
  await service.cut();
  await watcher.context().setOffline(false);
  await expect.poll(() => lines.count(), { timeout: 40_000 }).toBeGreaterThan(heard + 1);

  await recorder.stop();
  await expect(watcher.getByRole('button', { name: 'Start recording' })).toBeVisible();
  await expect(watcher.getByText(recordedTitle)).toBeVisible();
});
