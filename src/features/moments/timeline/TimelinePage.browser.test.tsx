/*
 * Runs the timeline page in a real browser against a test service and checks what a user sees, the
 * address and the toasts. Each test starts from a reset service and a fresh session, prepares data
 * through the API or scripted answers, then opens the page in a memory router and drives it by
 * accessible names. Scripts and holds are mostly set up just before the request they affect. The
 * last two tests render only the status chip. The recorder, language and browser URL are shared,
 * so tests that change them put them back.
 */
import { service } from '#base/testing/service.ts';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeAll, beforeEach, expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { setLanguage } from '#i18n/languages.ts';
import { navigateThrough, openAppPath, replaceQueryParam } from '#routing/navigation.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { type ShowToast, ToastContext } from '#ui/toast/useToast.ts';
import { projectApi, projectMembersApi } from '#features/projects/api.ts';
import { projectRecordingsApi } from '#features/projects/recordingsApi.ts';
import { momentsApi } from '#models/moments/api.ts';
// Import these parts in advance, because loading them on demand could exceed the time limit of a test.
import '../detail/MomentPage.tsx';
import { MomentStatusChip } from './row/MomentStatusChip.tsx';
import TimelinePage from './TimelinePage.tsx';

/**
 * One array for the whole run. It is emptied through its length, because showToast keeps pushing
 * to this same array.
 */
const toasts: unknown[] = [];
const showToast: ShowToast = (message) => {
  toasts.push(message);
  return () => {};
};

beforeAll(async () => {
  storeTokens(await service.signIn());
});
// The viewport is set again because one test narrows it to a phone's width. Signing in comes after
// resetSession, so that the stored tokens belong to the new session.
beforeEach(async () => {
  await page.viewport(1360, 800);
  await service.reset();
  resetSession();
  storeTokens(await service.signIn());
  toasts.length = 0;
});

/**
 * Returns a function instead of a string: it reads the router anew on each call, so
 * expect.poll(address) notices later navigation. The /profile route gives tests a place to go
 * where the timeline is not mounted.
 */
function open(address = '/timeline') {
  const routes = [
    { path: '/profile', element: 'My profile' },
    { path: '*', element: <TimelinePage /> },
  ];
  const router = navigateThrough(createMemoryRouter(routes, { initialEntries: [address] }));
  renderElement(
    <ToastContext value={showToast}>
      <div style={{ display: 'flex', height: 700 }}>
        <RouterProvider router={router} />
      </div>
    </ToastContext>,
  );
  return () => router.state.location.pathname + router.state.location.search;
}

const row = (title: string) => page.getByRole('link', { name: title, exact: true });
const button = (name: string) => page.getByRole('button', { name, exact: true });
const search = page.getByRole('searchbox');
/**
 * Resolves in the next animation frame.
 */
const frame = () => new Promise(requestAnimationFrame);

/**
 * Creates the moments in parallel. The ids come back in the order of the titles, whichever request
 * finishes first.
 */
async function write(...titles: string[]): Promise<number[]> {
  const moments = await Promise.all(titles.map((title) => momentsApi.createMoment({ title })));
  return moments.map(({ id }) => id);
}

test('ends the search when a result is opened, and closes the moment when it is deleted', async () => {
  await write('Notes on tides');
  // The capitals check that the search ignores case, as both matching titles contain “tides” in
  // small letters.
  const address = open('/timeline?q=TIDES');
  await expect.element(row('Evening class: how tides work')).toBeVisible();
  await expect.element(row('Car park')).not.toBeInTheDocument();
  await row('Notes on tides').click();
  // The pattern is anchored at both ends, so a q parameter left beside the id would fail it.
  await expect.poll(address).toMatch(/^\/timeline\?id=\d+$/);
  await expect.element(search).toHaveValue('');
  await expect.element(row('Car park')).toBeVisible();

  await button('Actions for “Notes on tides”').click();
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect.poll(address).toBe('/timeline');
  await expect.element(row('Notes on tides')).not.toBeInTheDocument();
});

test('keeps the tab of an open moment when its row is clicked again or the phone is rotated', async () => {
  open();
  await row('Car park').click();
  const transcript = page.getByRole('tab', { name: 'Transcript' });
  await transcript.click();
  await row('Car park').click();
  await expect.element(transcript).toHaveAttribute('aria-selected', 'true');
  // At this width the list gives way to the moment. The tab survives only if the detail component
  // keeps its place in the tree and is not mounted anew.
  await page.viewport(390, 800);
  await expect.element(page.getByRole('button', { name: 'Back' })).toBeVisible();
  await expect.element(transcript).toHaveAttribute('aria-selected', 'true');
});

test('shows a message for a day without moments, and returns to all days', async () => {
  open();
  await button('Choose a day').click();
  await button('Previous month').click();
  // The space before and the comma after the 1 keep days such as 11, 21 and 31 from matching.
  await page.getByRole('button', { name: / 1, / }).click();
  await expect.element(page.getByText('Nothing on this day')).toBeVisible();
  await search.fill('tides');
  // With a day and a search both active, the message has to mention both, not just the empty day.
  await expect.element(page.getByText(/^None of .* from .* contains “tides”/)).toBeVisible();
  await button('Show all days').click();
  await search.fill('');
  await expect.element(row('Car park')).toBeVisible();
});

test('shows the days in the new language when the user changes it', async () => {
  open();
  const day = () => document.querySelector('.vl-timeline-day time')?.textContent;
  await expect.poll(day).toMatch(/^\w{3}, \w{3} \d/);
  await setLanguage('es');
  // Spanish weekdays can have accents, as in “sáb” or “mié”. \w would not match those letters, so
  // the pattern uses \p{L} with the u flag. The day number now comes before the month.
  await expect.poll(day).toMatch(/^\p{L}{3}, \d/u);
  // The other tests find elements by their English names, so the language must be restored.
  await setLanguage('en');
});

test('removes a cleared search from the URL, but keeps the selected day', async () => {
  // Writes to the browser's own URL, which is separate from the memory router's address and is the
  // one read at the end.
  replaceQueryParam('q', 'zebra');
  replaceQueryParam('day', '2025-03-07');
  open('/timeline?q=zebra');
  await button('Clear search').click();
  await expect.element(row('Car park')).toBeVisible();
  const left = new URLSearchParams(window.location.search);
  expect([left.get('q'), left.get('day')]).toEqual([null, '2025-03-07']);
  // The browser's URL outlives this test, so the day is emptied for the ones that follow.
  replaceQueryParam('day', '');
});

test('reports that nothing was found only after the whole timeline has loaded', async () => {
  const moments = [{ id: '1000', title: 'Car park', occurredAt: new Date() }];
  // The first page has no match for “zebra” but announces more, and loading the next page fails.
  // At that point a match could still exist, so the page must offer a retry instead of saying that
  // nothing was found.
  await service.script('GET /moments', { body: { moments, pageInfo: { hasMore: true } } });
  await service.script('GET /moments', { status: 500 });
  open('/timeline?q=zebra');
  const retry = page.getByRole('button', { name: 'Try again' });
  await expect.element(retry).toBeVisible();
  await expect.element(page.getByText('Nothing found')).not.toBeInTheDocument();
  await retry.click();
  await expect.element(page.getByText('Nothing found')).toBeVisible();
});

test('marks days in the calendar that the list has not loaded yet', async () => {
  const now = new Date();
  // Day 15 exists in every month. Going back a month from the 31st could otherwise overflow: 31
  // March would become “31 February”, which lands in March again. In January, the month -1 rolls
  // over to December of the previous year.
  const lastMonth = new Date(now.getFullYear(), now.getMonth() - 1, 15).toISOString();
  // More rows than fit on the screen, so that scrolling doesn't load the next page.
  const moments = Array.from({ length: 40 }, (_, index) => ({
    id: String(1000 + index),
    title: `Today ${index}`,
    occurredAt: now.toISOString(),
  }));
  // This moment comes only with the second page, so a mark in the previous month can't stem from
  // the rows loaded first.
  const older = [{ id: '2000', title: 'Last month', occurredAt: lastMonth }];
  await service.script('GET /moments', { body: { moments, pageInfo: { hasMore: true } } });
  await service.script('GET /moments', { body: { moments: older } });
  open();
  await expect.element(row('Today 0')).toBeVisible();
  await button('Choose a day').click();
  await button('Previous month').click();
  await expect.poll(() => document.querySelector('.vl-cal-day.is-marked')).toBeTruthy();
});

test('handles the Delete and menu keys of a row, but does not delete a moment that is being recorded', async () => {
  const [id] = await write('Old note');
  open();
  await expect.element(row('Old note')).toBeVisible();
  // Keeps the element itself, to compare it with document.activeElement after the dialog closes.
  const hit = row('Old note').element() as HTMLElement;
  const question = page.getByRole('dialog');
  hit.focus();
  // Two key presses share the check below: Backspace, and Delete while this moment is being
  // recorded. Neither may open the dialog.
  await userEvent.keyboard('{Backspace}');
  writeRecorder({ phase: 'recording', activeMomentId: id });
  await userEvent.keyboard('{Delete}');
  writeRecorder({ phase: 'idle', activeMomentId: undefined });
  await expect.element(question).not.toBeInTheDocument();
  // The same key on the same row now asks. This shows that the row still had the focus, so the
  // missing dialog before was not due to lost key presses.
  await userEvent.keyboard('{Delete}');
  await question.getByRole('button', { name: 'Cancel' }).click();
  // Cancelling has to return the focus to the row, or the Shift+F10 that follows would not reach
  // it.
  await expect.poll(() => document.activeElement).toBe(hit);
  await userEvent.keyboard('{Shift>}{F10}{/Shift}');
  await expect.element(page.getByRole('menuitem', { name: 'Delete' })).toBeVisible();
});

test('warns before deleting a moment that another device is recording', async () => {
  // The summaryRunId equals the runId of the session's summary run below. This device's own
  // recorder is left alone, so the recording state must come from the service's list of sessions.
  const moment = { id: '77', title: 'Harbour', status: 'MOMENT_STATUS_PENDING', summaryRunId: 'r' };
  const summaryRun = { runId: 'r', sessionId: 's' };
  await service.script('GET /moments', { body: { moments: [moment] } });
  await service.script('GET /realtime/recording-sessions', {
    body: { sessions: [{ moment, summaryRun }] },
  });
  open();
  await expect.element(page.getByText('Recording', { exact: true })).toBeInTheDocument();
  row('Harbour').element().focus();
  await userEvent.keyboard('{Delete}');
  await expect.element(page.getByText('Another device is still recording this')).toBeVisible();
});

test('moves the focus to the next row after a deletion with the keyboard', async () => {
  await write('Torn page');
  open();
  await expect.element(row('Torn page')).toBeVisible();
  (row('Torn page').element() as HTMLElement).focus();
  await userEvent.keyboard('{Delete}');
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect.element(row('Torn page')).not.toBeInTheDocument();
  // If the focus were lost, the active element would be the body, which has no li around it, and
  // closest would give null.
  await expect.poll(() => document.activeElement?.closest('li')).toBeTruthy();
});

test('does not offer to delete a colleague’s moment that was opened by its URL', async () => {
  const title = 'Evening class: how tides work';
  const { moments } = await momentsApi.listMoments();
  // The id is looked up while the owner is still signed in. The project, its recording and the
  // invitation are also created by the owner, before the session changes to the colleague who
  // accepts.
  const momentId = moments.find((moment) => moment.title === title)!.id;
  const project = await projectApi.createProject({ name: 'Coast', description: '' });
  const { project_id: id, name } = project;
  await projectRecordingsApi.addToProject({ id, name }, [momentId]);
  const { token } = await projectMembersApi.createProjectInvitation(id, { role: 'viewer' });
  resetSession();
  storeTokens(await service.signIn('maud@example.com'));
  await projectMembersApi.acceptProjectInvitation(token);
  open(`/timeline?id=${momentId}`);
  // Waits for the moment to load first. Otherwise the button could be missing merely because
  // nothing had been rendered yet.
  await expect.element(page.getByRole('heading', { name: title })).toBeVisible();
  await expect.element(button(`Actions for “${title}”`)).not.toBeInTheDocument();
});

test('keeps moments selected that could not be deleted', async () => {
  // Skips the first id and takes the second, so “Draft 2” is the one refused. The deletion after
  // it must still be tried: of 3 selected, 2 are deleted and 1 stays selected, which turns the
  // button into “Delete 1”.
  const [, refused] = await write('Draft 1', 'Draft 2', 'Draft 3');
  open('/timeline?q=draft');
  await button('Select').click();
  await page.getByRole('checkbox', { name: 'Select loaded records' }).click();
  await service.script(`DELETE /moments/${refused}`, { status: 500 });
  await button('Delete 3').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete 3' }).click();
  await expect.poll(() => toasts).toEqual([expect.stringContaining('2 deleted. 1 could not')]);
  await expect.element(button('Draft 1')).not.toBeInTheDocument();
  await expect.element(button('Delete 1')).toBeEnabled();
});

test('continues to delete several moments while the user is on another page', async () => {
  const ids = await write('Secret 1', 'Secret 2', 'Secret 3');
  // Opens one of the moments that will be deleted, so the end of the deletion has a reason to
  // change the address.
  const address = open(`/timeline?q=secret&id=${ids[2]}`);
  await button('Select').click();
  await page.getByRole('checkbox', { name: 'Select loaded records' }).click();
  // Holding the requests freezes the progress at 0 of 3, which leaves time to change pages while
  // the deletion runs.
  await service.hold('DELETE /moments/*');
  await button('Delete 3').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete 3' }).click();
  await expect.element(page.getByText('Deleting 0 / 3')).toBeVisible();
  await openAppPath('/profile');
  await expect.element(page.getByText('My profile')).toBeVisible();
  await openAppPath('/timeline');
  // The page was unmounted in between, so this button shows that the running deletion is not tied
  // to one mounting of it.
  await expect.element(button('Stop remaining deletions')).toBeVisible();
  await openAppPath('/profile');
  await service.release();
  await expect.poll(() => toasts).toEqual(['3 deleted']);
  // Deleting the moment that was open must not take the user back to the timeline.
  expect(address()).toBe('/profile');
});

test('starts and ends a selection with the same button', async () => {
  await write('Sketch');
  open('/timeline?q=sketch');
  const select = button('Select');
  await select.click();
  // With nothing selected, the button's name carries no count, so it is “Delete” and not “Delete
  // 0”.
  await expect.element(button('Delete')).toBeDisabled();
  await select.click();
  await expect.element(page.getByText('0 selected')).not.toBeInTheDocument();
});

test('stops deleting after the service has denied permission', async () => {
  await write('Plan 1', 'Plan 2');
  open('/timeline?q=plan');
  await button('Select').click();
  await page.getByRole('checkbox', { name: 'Select loaded records' }).click();
  await service.script('DELETE /moments/*', { status: 403 }, 9);
  await button('Delete 2').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete 2' }).click();
  // Two moments were selected but only one failure is reported, so the second was not attempted.
  // After a 500, as with the drafts above, the remaining deletions continue.
  await expect.poll(() => toasts).toEqual([expect.stringContaining('0 deleted. 1 could not')]);
});

test('reloads the timeline after a failure, and loads the next page when the user scrolls', async () => {
  // With this many new notes, the row awaited at the end is not on the first page.
  await write(...Array.from({ length: 60 }, (_, index) => `Note ${index + 1}`));
  await service.script('GET /moments', { status: 500 });
  open();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.element(row('Note 60')).toBeVisible();
  const scroller = document.querySelector('[data-scroll-region]')!;
  // Each poll repeats the whole scroll movement, then reads the region's text. The awaited row
  // only has to be rendered, not visible.
  await expect
    .poll(async () => {
      // The page may miss a scroll in the frame in which it starts to observe the end of the list. So scroll up and
      // down again.
      scroller.scrollTop = 0;
      await frame();
      await frame();
      scroller.scrollTop = scroller.scrollHeight;
      await frame();
      return scroller.textContent;
    })
    .toContain('周六去湿地观鸟');
});

test('processes a failed moment again after a confirmation', async () => {
  // Keeps the moment in processing, so that the status can't move on before the check sees it.
  await service.holdProcessing();
  open('/timeline?q=car%20park');
  const retry = button('No speech detected · Retry');
  await retry.click();
  await page.getByRole('dialog').getByRole('button', { name: 'Retry' }).click();
  await expect.element(page.getByText('Processing')).toBeInTheDocument();
  await expect.element(retry).not.toBeInTheDocument();
});

test('asks before a retry replaces an earlier summary', async () => {
  const { moments } = await momentsApi.listMoments();
  // Based on an existing moment, so that its id is known to the service; only the chip's copy has
  // the summary and the failed status.
  const moment = { ...moments[0]!, summary: 'Said earlier', status: 'failed' as const };
  renderElement(<MomentStatusChip moment={moment} />);
  // The chip fetches the moment before it asks. Holding that request makes the busy state last
  // long enough to be checked.
  await service.hold(`GET /moments/${moment.id}`);
  const retry = page.getByRole('button', { name: 'Retry' });
  await retry.click();
  await expect.element(retry).toHaveAttribute('aria-busy');
  await service.release();
  await expect.element(page.getByRole('dialog')).toHaveTextContent('Regenerate the summary?');
});

test('says that a moment is being recorded only once its sound is recorded', async () => {
  const { moments } = await momentsApi.listMoments();
  const moment = { ...moments[0]!, status: 'pending' as const };
  // Registered before the first write, so the recorder becomes idle again even if an expectation
  // fails.
  onTestFinished(() => writeRecorder({ phase: 'idle', activeMomentId: undefined }));
  writeRecorder({ phase: 'starting', activeMomentId: moment.id });
  renderElement(<MomentStatusChip moment={moment} />);
  await expect.element(page.getByText('Waiting')).toBeVisible();
  // Passes only the phase, so the chip still depends on the activeMomentId written before.
  writeRecorder({ phase: 'recording' });
  await expect.element(page.getByText('Recording')).toBeVisible();
});
