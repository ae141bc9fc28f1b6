/*
 * Follows an appointment and a to-do from creation to deletion. The appointment test replaces the
 * browser's notifications and its clock before the application loads, then moves the time forward
 * by hand and compares two tabs of one browser context. The to-do test uses the real date and
 * therefore picks days in a later month. Both find their entries by title, so they keep working
 * when an entry moves to another time or date.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/service.ts';

/** Replaces the system's notifications, and collects their titles. */
function noteNotifications() {
  const shown: string[] = [];
  class Noted extends EventTarget {
    static permission = 'granted';
    /**
     * Permission is already granted and asking for it succeeds, so no browser prompt can stop the
     * test.
     */
    static requestPermission = async () => 'granted';
    constructor(title: string) {
      super();
      shown.push(title);
    }
    close() {}
  }
  // The constructor and window.shown share one array, so notificationsOf sees each title as soon
  // as it is added.
  Object.assign(window, { Notification: Noted, shown });
}
const notificationsOf = (page: Page) =>
  page.evaluate(() => (window as unknown as { shown: string[] }).shown);

test('an appointment shows one reminder at the right time, and can be moved, completed and deleted', async ({
  page,
  context,
  service,
}) => {
  const today = new Date();
  await context.addInitScript(noteNotifications);
  // setHours returns the time in milliseconds, here 10:00 today in local time. The clock must be
  // installed before the application loads, so that its timers use it.
  await context.clock.install({ time: today.setHours(10, 0, 0, 0) });
  await service.signIn(page);
  await page.goto('/schedules');
  await page.getByRole('button', { name: 'Turn on notifications' }).click();
  await page.getByRole('button', { name: 'New appointment' }).click();
  await page.getByLabel('Title').fill('Tea');
  await page.getByLabel('Starts', { exact: true }).fill('10:30');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByRole('listitem').filter({ hasText: 'Tea' })).toContainText('10:30');

  const second = await context.newPage();
  // Starts listening before the navigation, since the response could otherwise arrive unnoticed.
  const listed = second.waitForResponse(/schedule-reminders/);
  await second.goto('/');
  await listed;
  const tabs = [page, second];
  const reminder = (tab: Page) => tab.getByText('Reminder · 1');
  // The clock belongs to the context, so both tabs move together. It reads minutes and seconds:
  // 10:00 plus 29:00 is shortly before the appointment at 10:30, and another 01:30 takes it past
  // that time.
  await context.clock.fastForward('29:00');
  for (const tab of tabs) await expect(reminder(tab)).toBeHidden();
  await context.clock.fastForward('01:30');
  for (const tab of tabs) await expect(reminder(tab)).toBeVisible();
  // The lists of both tabs are joined before they are compared. Two tabs that each notified the
  // user would give two titles and fail.
  await expect
    .poll(async () => (await Promise.all(tabs.map(notificationsOf))).flat())
    .toEqual(['Tea']);

  await page.getByRole('button', { name: 'Got it' }).click();
  await expect(reminder(page)).toBeHidden();
  // The second tab wasn't touched. It gets one more minute on the clock to drop the reminder that
  // was dismissed in the first.
  await context.clock.fastForward('01:00');
  await expect(reminder(second)).toBeHidden();
  await second.close();

  await page.getByRole('button', { name: 'Edit Tea' }).click();
  await page.getByLabel('Starts', { exact: true }).fill('11:00');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByRole('listitem').filter({ hasText: 'Tea' })).toContainText('11:00');
  // The clock has passed 10:31 by now, so thirty more minutes take it beyond the new start at
  // 11:00.
  await context.clock.fastForward('30:00');
  await expect(reminder(page)).toBeVisible();
  await expect.poll(() => notificationsOf(page)).toContain('Tea');

  await page.getByRole('button', { name: 'Mark Tea as done' }).click();
  await expect(reminder(page)).toBeHidden();
  await page.reload();
  await page.getByRole('button', { name: 'More for “Tea”' }).click();
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByRole('button', { name: 'Edit Tea' })).toBeHidden();
});

test('a to-do can be created, moved, completed, restored and deleted', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/profile?tab=actions');
  const edit = page.getByRole('button', { name: 'Edit Paint the door' });
  // The row is found by the edit button inside it. Locators are evaluated at each use, so this one
  // still fits after the date changes.
  const row = page.getByRole('listitem').filter({ has: edit });
  const sheet = page.getByRole('dialog', { name: /to-do/ });
  const save = () => sheet.getByRole('button', { name: 'Save' }).click();
  const choose = async (day: string) => {
    const calendar = page.getByRole('dialog', { name: 'Date' });
    // Going on by a month keeps the date in the future whatever today is, and the days 12 and 15
    // exist in every month.
    await calendar.getByRole('button', { name: 'Next month' }).click();
    // Names match by substring, so the comma marks the end of the day's number and keeps other
    // digits in a name from matching.
    await calendar.getByRole('button', { name: `${day},` }).click();
  };
  await page.getByRole('button', { name: 'New to-do' }).click();
  await sheet.getByRole('textbox', { name: 'To-do' }).fill('Paint the door');
  await sheet.getByRole('button', { name: 'Date' }).click();
  await choose('12');
  await save();
  await expect(row).toContainText(/Due \w+ 12/);

  await edit.click();
  // Once a date is set, the button shows it, so it is found by the day and no longer by “Date”.
  await sheet.getByRole('button', { name: / 12/ }).click();
  await choose('15');
  await save();
  await expect(row).toContainText(/Due \w+ 15/);

  await row.getByRole('button', { name: 'Mark “Paint the door” as done' }).click();
  await expect(row).toBeHidden();
  await page.getByRole('button', { name: 'Undo' }).click();
  await expect(row).toBeVisible();
  await page.reload();
  await row.getByRole('button', { name: 'Delete Paint the door' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect(row).toBeHidden();
});
