/*
 * Runs the appointments page and the reminder notice in a browser against a test service, while
 * direct API calls play another device or the assistant. Before each test, the user is signed in
 * and the existing appointments are deleted. To reach moments that are hard to time, the tests
 * script failing answers, or hold a request and release it later. What the page shows is checked
 * with assertions that retry until it has caught up, and what was stored is read back through the
 * API.
 */
import { service } from '#base/testing/service.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import type { ReactNode } from 'react';
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { currentSessionGeneration, resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { schedulesApi } from './api.ts';
import SchedulesPage from './page/SchedulesPage.tsx';
import { startScheduleReminders, useScheduleReminderStore } from './reminders/reminderStore.ts';
import { ScheduleReminderNotice } from './reminders/ScheduleReminderNotice.tsx';
import { publishScheduleChange } from './scheduleChanges.ts';

const show = (element: ReactNode) =>
  renderElement(
    <MemoryRouter>
      <ToastProvider>{element}</ToastProvider>
    </MemoryRouter>,
  );
const button = (name: string | RegExp) => page.getByRole('button', { name });
const title = () => page.getByRole('textbox', { name: 'Title' });
const save = () => button('Save').click();

const minute = 60_000;
/**
 * A negative number gives a time in the past: `timeIn(-1)` was a minute ago, so a reminder at that
 * time is already due.
 */
const timeIn = (minutes: number) => new Date(Date.now() + minutes * minute).toISOString();

/**
 * The start is 24 hours ahead by default. Each argument after it is the time of one reminder, so a
 * test that wants reminders must also pass the start.
 */
const plan = (name: string, start = timeIn(24 * 60), ...remindAt: string[]) =>
  schedulesApi.createScheduleEvent({
    content: { title: name, start_at: start, time_zone: 'UTC' },
    reminders: remindAt.map((remind_at) => ({ remind_at })),
  });
const titles = async () =>
  (await schedulesApi.listScheduleEvents()).items.map(({ content }) => content.title);

beforeEach(async () => {
  // The tokens are stored before the first API call. Each deletion then passes the etag that the
  // list has just returned.
  storeTokens(await service.signIn());
  for (const { schedule_id, etag } of (await schedulesApi.listScheduleEvents()).items)
    await schedulesApi.deleteScheduleEvent(schedule_id, etag);
  await service.reset();
});

test('keeps an appointment in its form until it can be saved', async () => {
  show(<SchedulesPage />);
  await button('New appointment').first().click();
  // Nothing is filled in yet, so the form has to stay open and move the focus to the title.
  await save();
  await expect.element(title()).toHaveFocus();
  await title().fill('Tea');
  await button('Starts: Choose a day').click();
  // In the current month, the chosen day might be today, and would get a later time.
  await button('Next month').click();
  await page.getByRole('dialog').getByRole('button', { name: '15' }).click();
  await page.getByLabelText('Ends', { exact: true }).fill('10:00');
  // The first attempt is answered with 503. The form must then show an alert and keep its content,
  // since the second save follows without any typing.
  await service.script('POST /schedules', { status: 503 });
  await save();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await save();
  // Only a day was chosen as the start, so the form itself has to supply 09:00. The end, 10:00,
  // was typed.
  await expect.element(page.getByText('09:00–10:00')).toBeVisible();
  await expect.element(title()).not.toBeInTheDocument();
  expect(await titles()).toEqual(['Tea']);
});

test('offers the typed text after the user has left the page, but not after a click on "Cancel"', async () => {
  show(<SchedulesPage />);
  await button('New appointment').first().click();
  await title().fill('Tea');
  await button('Cancel').click();
  await button('New appointment').first().click();
  await title().fill('Cocoa');
  show(<p>Elsewhere</p>);
  // The mock records the text instead of writing to the clipboard. It may get only "Cocoa",
  // because the click on "Cancel" gave up "Tea".
  const copied = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  await button('Copy').click();
  expect(copied.mock.calls).toEqual([['Cocoa']]);
});

test('shows that another device has changed the appointment, and saves at the next attempt', async () => {
  const { schedule_id, etag, content } = await plan('Tea');
  show(<SchedulesPage />);
  await button('Edit Tea').click();
  const theirs = {
    content: { ...content, title: 'Coffee', end_at: timeIn(72 * 60) },
    participant_relation_ids: ['ann'],
    status: 'scheduled' as const,
  };
  // The page has already loaded the appointment, so this update makes its etag outdated and the
  // first save from the form meets a conflict.
  await schedulesApi.updateScheduleEvent(schedule_id, theirs, etag);
  await title().fill('Cocoa');
  await save();
  await expect.element(page.getByText(/just been changed elsewhere/)).toBeVisible();
  // The row must already show the other device's version. It starts in 24 hours and ends in 72, so
  // the end needs a date: the pattern matches "09:00–May 3", but not "09:00–10:00".
  const row = page.getByRole('listitem').filter({ has: button('Edit Coffee') });
  await expect.element(row).toHaveTextContent(/^\d\d:\d\d–\w+ \d+/);
  await expect.element(title()).toHaveValue('Cocoa');
  await save();
  await button('Mark Cocoa as done').click();
  await expect.element(page.getByText('Done', { exact: true })).toBeVisible();
  await button('More for “Cocoa”').click();
  await page.getByRole('menuitem', { name: 'Mark as scheduled' }).click();
  await expect.element(button('Mark Cocoa as done')).toBeVisible();
  // The typed title wins, but the participant that only the other device has set must still be
  // there. A save that sent back the state from before the conflict would lose it.
  const { items } = await schedulesApi.listScheduleEvents();
  expect(items).toMatchObject([{ content: { title: 'Cocoa' }, participant_relation_ids: ['ann'] }]);
});

test('shows an appointment from the assistant at once', async () => {
  await plan('Tea');
  show(<SchedulesPage />);
  await expect.element(button('Edit Tea')).toBeVisible();
  await plan('Cocoa');
  // An "invalidate" change carries no details, so the page can find "Cocoa" only by loading the
  // list again. The current generation is passed because a change from an ended session wouldn't
  // reach the listeners.
  publishScheduleChange({ type: 'invalidate' }, currentSessionGeneration());
  await expect.element(button('Edit Cocoa')).toBeVisible();
});

test('keeps a new start from another device, even if that device then deletes the appointment', async () => {
  const { schedule_id, etag, content } = await plan('Tea', timeIn(24 * 60), timeIn(23 * 60));
  show(<SchedulesPage />);
  await button('Edit Tea').click();
  await title().fill('Cocoa');
  // The other device moves the start from 24 to 48 hours ahead and the reminder from 23 to 47,
  // while the form changes only the title. The result must combine both.
  const moved = { ...content, start_at: timeIn(48 * 60) };
  const theirs = { content: moved, reminders: [{ remind_at: timeIn(47 * 60) }] };
  const input = { ...theirs, status: 'scheduled' } as const;
  const latest = await schedulesApi.updateScheduleEvent(schedule_id, input, etag);
  await save();
  await expect.element(page.getByText(/just been changed elsewhere/)).toBeVisible();
  // The deletion needs the etag from the update, since the one from the creation is outdated by
  // now.
  await schedulesApi.deleteScheduleEvent(schedule_id, latest.etag);
  // There is no appointment left to update. The form has to stay open, so that the next save can
  // store the appointment again with the moved start and reminder.
  await save();
  await expect.element(button('Edit Tea')).not.toBeInTheDocument();
  await save();
  await expect.element(title()).not.toBeInTheDocument();
  const { items } = await schedulesApi.listScheduleEvents();
  expect(items).toMatchObject([
    { content: { ...moved, title: 'Cocoa' }, reminders: theirs.reminders },
  ]);
});

test('keeps an open form in view when the appointments have loaded', async () => {
  // Three appointments lie before today and three after it, so the list takes up room around the
  // form once it arrives.
  for (const days of [-3, -2, -1, 1, 2, 3]) await plan(`Tea ${days}`, timeIn(days * 24 * 60));
  // The hold must come before the page is shown. Otherwise, the list could load before the form is
  // open.
  await service.hold('GET /schedules');
  show(<SchedulesPage />);
  await button('New appointment').first().click();
  await expect.element(title()).toBeInViewport();
  await service.release();
  // Waiting for the last appointment ensures that the second look at the viewport comes after the
  // list has been rendered.
  await expect.element(page.getByText('Tea 3')).toBeInTheDocument();
  await expect.element(title()).toBeInViewport();
});

test('lets the user write and save other appointments while one is being saved', async () => {
  show(<SchedulesPage />);
  async function write(name: string): Promise<void> {
    await button('New appointment').first().click();
    // Typing without a click on the title also checks that a new form takes the focus.
    await userEvent.keyboard(name);
    await page.getByLabelText('Starts', { exact: true }).fill('10:00');
  }
  await write('Tea');
  // The request for "Tea" is held back, and "Cocoa for two" must appear before the release, so one
  // save must not wait for the other.
  await service.hold('POST /schedules');
  await save();
  await write('Cocoa for two');
  await save();
  await expect.element(button('Edit Cocoa for two')).toBeVisible();
  await write('Milk');
  await service.release();
  await expect.element(button('Edit Tea')).toBeVisible();
  // When the save of "Tea" ends late, it must neither close nor clear the form that is open by
  // then.
  await expect.element(title()).toHaveValue('Milk');
});

test('makes all changes that the user requests while an appointment is being saved', async () => {
  await plan('Tea');
  await plan('Cocoa');
  show(<SchedulesPage />);
  await button('Edit Tea').click();
  await title().fill('Green tea');
  await service.hold('PUT /schedules/*');
  await save();
  // The row still has its old title, because the new one is being saved. This second change to the
  // same appointment has to wait for the first, whereas "Cocoa" can change at once.
  await button('Mark Tea as done').click();
  await button('Mark Cocoa as done').click();
  // Sorting makes the comparison independent of the order in which the service lists the
  // appointments.
  const stored = async () =>
    (await schedulesApi.listScheduleEvents()).items
      .map(({ content, status }) => `${content.title}: ${status}`)
      .toSorted();
  await expect.poll(stored).toEqual(['Cocoa: done', 'Tea: scheduled']);
  await service.release();
  await expect.poll(stored).toEqual(['Cocoa: done', 'Green tea: done']);
});

test('shows a due reminder until the user confirms it, and a new reminder at once', async () => {
  await plan('Tea', timeIn(5), timeIn(-1));
  const stop = startScheduleReminders(1, vi.fn());
  // Registered at once, so that the reminders also stop if an assertion fails.
  onTestFinished(stop);
  show(<ScheduleReminderNotice />);
  await expect.element(page.getByText('Reminder · 1')).toBeVisible();
  // The latest reminder comes first: "Tea" was due one minute ago and "Bath" two, so "Bath" is
  // found behind "Next reminder".
  await plan('Bath', timeIn(9), timeIn(-2));
  await expect.element(page.getByText('1 / 2')).toBeVisible();
  await button('Next reminder').click();
  await expect.element(page.getByText('Bath')).toBeVisible();
  // The first confirmation fails, so the reminder must stay with a message until a second click
  // confirms it.
  await service.script('POST /schedules/*', { status: 503 });
  await button('Got it').click();
  await expect.element(page.getByText('Couldn’t save')).toBeVisible();
  await button('Got it').click();
  await expect.element(page.getByText('Tea')).toBeVisible();
  await button('Got it').click();
  await expect.element(button('Got it')).not.toBeInTheDocument();
  await plan('Walk', timeIn(9), timeIn(-2));
  await expect.element(page.getByText('Walk')).toBeVisible();
  const { due, acknowledge } = useScheduleReminderStore.getState();
  // Another device has deleted the appointment.
  await service.script('POST /schedules/*', { status: 404 });
  // This must not reject even though the service answers 404, or the test would fail here.
  await acknowledge(due[0]!);
  resetSession();
  // Nothing is awaited after the reset, so the list must be empty as soon as `resetSession`
  // returns.
  expect(useScheduleReminderStore.getState().due).toEqual([]);
});

test('ignores a click on a reminder that has only just replaced another one', async () => {
  await plan('Tea', timeIn(5), timeIn(-2));
  onTestFinished(startScheduleReminders(1, vi.fn()));
  show(<ScheduleReminderNotice />);
  const gotIt = button('Got it');
  await expect.element(gotIt).toBeEnabled();
  // With these two faked, the short time in which clicks are ignored can't run out before the test
  // has clicked. Other timers and the clock run on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  await plan('Bath', timeIn(9), timeIn(-1));
  await expect.element(page.getByText('Bath')).toBeVisible();
  // A click on the element itself arrives at once, whereas a click through the locator could wait
  // until the button is ready.
  (gotIt.element() as HTMLElement).click();
  expect(useScheduleReminderStore.getState().acknowledging).toEqual([]);
  vi.advanceTimersByTime(1000);
  await gotIt.click();
  await expect.element(page.getByText('Tea')).toBeVisible();
});
