import { service } from '#base/testing/service.ts';
import { keepToasts } from '#base/testing/keepToasts.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import type { ReactNode } from 'react';
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { AnnouncementNotice } from '#features/announcements/AnnouncementNotice.tsx';
import AnnouncementsPage from '#features/announcements/AnnouncementsPage.tsx';
import { useAnnouncementStore } from '#features/announcements/announcementStore.ts';
import { PushDeviceSection } from './devices/PushDeviceSection.tsx';
import { todosApi } from './todos/api.ts';
import { HomeTodosCard } from './todos/HomeTodosCard.tsx';

const show = (element: ReactNode) =>
  renderElement(
    <MemoryRouter>
      <ToastProvider>{element}</ToastProvider>
    </MemoryRouter>,
  );
const button = (name: string | RegExp) => page.getByRole('button', { name });

beforeEach(async () => {
  // Ends the session of the previous test before the new tokens are stored.
  resetSession();
  storeTokens(await service.signIn());
  await service.reset();
});

/**
 * The ID becomes the day in `publishedAt`, so it has to be a single digit from 1 to 9. A higher ID
 * is a newer announcement. The body mixes Markdown, HTML tags and an image, to show what is left
 * of them on the page.
 */
const news = (id: string, about: object = {}) => ({
  announcement: {
    announcementId: id,
    title: `News ${id}`,
    body: 'Read **this** <b>not this</b> ![nor this](/icon.png)',
    priority: 'ANNOUNCEMENT_PRIORITY_HIGH',
    publishedAt: `2026-03-0${id}T09:00:00Z`,
    actionUrl: 'javascript:alert(1)',
    ...about,
  },
});

test('shows an important announcement in a notice only once, and lists all announcements on their page', async () => {
  const body = { announcements: [news('2'), news('1')], unreadCount: 2 };
  await service.script('GET /announcements', { status: 200, body });
  const { load } = useAnnouncementStore.getState();
  await load();
  // A notice inside a hidden element must not use up the one showing, so the visible notice below
  // still has to present "News 2".
  show(
    <div hidden>
      <AnnouncementNotice userId={1} />
    </div>,
  );
  show(<AnnouncementNotice userId={1} />);
  await expect.element(page.getByText('News 2')).toBeVisible();
  // Another window, or the user's next visit, renders the notice again.
  show(<AnnouncementNotice key="again" userId={1} />);
  await expect.element(page.getByText('News 2')).not.toBeInTheDocument();

  // Marking as read fails here, so the unread count has to be 2 at the end, although "News 1" has
  // been opened.
  await service.script('POST /announcements/*', { status: 503 });
  show(<AnnouncementsPage />);
  await button(/News 1/).click();
  await expect.element(page.getByText('Couldn’t mark it as read')).toBeVisible();
  const text = page.getByRole('document', { name: 'News 1' });
  // Bold text loses its asterisks, the HTML tags go but their content stays, and the image leaves
  // nothing behind.
  await expect.element(text).toHaveTextContent(/^Read this not this$/);
  // An action URL with the `javascript:` scheme must not become a link.
  await expect.element(page.getByRole('link')).not.toBeInTheDocument();
  await expect.element(button('Mark all as read · 2')).toBeVisible();
});

test('marks each opened announcement as read, even while another request is pending', async () => {
  const body = { announcements: [news('2'), news('1')], unreadCount: 2 };
  await service.script('GET /announcements', { status: 200, body });
  // Keeps a request open, so that "News 2" is opened before the service has answered for "News 1".
  await service.hold('POST /announcements/*');
  await service.script('POST /announcements/*', { status: 200, body: { unreadCount: 1 } });
  show(<AnnouncementsPage />);
  await button(/News 1/).click();
  await button(/News 2/).click();
  await expect.element(button('Mark all as read · 1')).toBeVisible();
});

test('keeps announcements read if a reload began before they were marked as read', async () => {
  const told = { status: 200, body: { announcements: [news('1')], unreadCount: 1 } };
  await service.script('GET /announcements', told);
  // The second load gets the same reply, with one unread announcement, but not before `release`.
  await service.script('GET /announcements', { ...told, held: true });
  const { load, markAllRead } = useAnnouncementStore.getState();
  await load();
  // Not awaited, because the reload has to be under way while `markAllRead` runs. Awaiting it here
  // would block the test, as its reply is still held.
  const look = load({ force: true });
  await markAllRead();
  await service.release();
  await look;
  // The late reply still says 1, and must not overwrite the newer 0.
  expect(useAnnouncementStore.getState().unreadCount).toBe(0);
});

test('keeps the older pages of announcements when the first page is reloaded', async () => {
  // Scripts one page of announcements. An empty `nextPageToken` means that no older page follows.
  const tell = (days: string[], nextPageToken = '') =>
    service.script('GET /announcements', {
      status: 200,
      body: { announcements: days.map((day) => news(day)), page: { nextPageToken } },
    });
  const { load, loadMore } = useAnnouncementStore.getState();
  await tell(['4', '3'], 'older');
  await load();
  await tell(['2', '1']);
  await loadMore();
  await tell(['5', '4'], 'older');
  await load({ force: true });
  const known = () => {
    const { items, nextPageToken } = useAnnouncementStore.getState();
    return [items!.map(({ announcement_id }) => announcement_id).join(''), nextPageToken];
  };
  // The known list was 4, 3, 2, 1 with no further page. The reloaded page 5, 4 overlaps at 4, so 5
  // goes in front. The empty token of the oldest loaded page stays, and "older" from the new first
  // page is not taken over.
  expect(known()).toEqual(['54321', '']);
  // The new first page doesn't overlap with the known announcements. Others may lie between them, so the older pages
  // have to be loaded again.
  await tell(['9', '8'], 'older');
  await load({ force: true });
  expect(known()).toEqual(['98', 'older']);
});

test('removes a completed todo from the card after a short delay, and brings it back when the user undoes this', async () => {
  const { items } = await todosApi.listTodos();
  for (const { todo_id, etag } of items) await todosApi.deleteTodo(todo_id, etag);
  await todosApi.createTodo({ title: 'Later' });
  // Created last but expected first, because it has a due date and "Later" has none.
  await todosApi.createTodo({ title: 'Soon', due_at: '2026-03-05T09:00:00Z' });
  show(<HomeTodosCard />);
  const rows = page
    .getByRole('listitem')
    .filter({ has: page.getByRole('button', { name: /^Mark/ }) });
  await expect.element(rows.first()).toHaveTextContent('Soon');
  await service.script('PUT /todos/*', { status: 503 });
  await button('Mark “Soon” as done').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  keepToasts();
  await button('Mark “Soon” as done').click();
  await expect.element(page.getByText('Done: Soon')).toBeVisible();
  await expect.element(rows.first()).toHaveTextContent('Later');
  await button('Undo').click();
  await expect.element(button('Mark “Soon” as done')).toBeEnabled();
  // Asks the service itself, so the undo has to be stored there and not just drawn on the card.
  expect((await todosApi.listTodos({ status: 'pending' })).items).toHaveLength(2);
});

test('removes a phone from the list if another device has unregistered it before the user changes its settings', async () => {
  // The service no longer knows the phone, which the section learns from its attempt to save the
  // switch.
  await service.script('PATCH /push/devices/sample-phone/preferences', { status: 404 });
  show(<PushDeviceSection />);
  await page.getByRole('switch', { name: 'Appointment reminders' }).click();
  await expect.element(page.getByText('The phone no longer gets notifications')).toBeVisible();
  await expect.element(page.getByText('No phones yet')).toBeVisible();
});

test('sends only the changed notification setting and the reminder setting, which the service always requires', async () => {
  show(<PushDeviceSection />);
  const routines = page.getByRole('switch', { name: 'Routine results' });
  await page.getByRole('switch', { name: 'Appointment reminders' }).click();
  // Waits until the first change has been saved, since the switch can't be clicked while it is
  // disabled.
  await expect.element(routines).toBeEnabled();
  await routines.click();
  await expect.element(routines).toBeChecked();
  const sent = (await service.requests()).flatMap(({ method, body }) =>
    method === 'PATCH' ? [body] : [],
  );
  const deviceId = 'sample-phone';
  // Turning the reminders off sends false, which Protobuf's JSON form leaves out. The first body
  // therefore holds just the device ID. The second adds the routine setting, while the reminder
  // setting is still false and still absent.
  expect(sent).toEqual([{ deviceId }, { deviceId, routineResultEnabled: true }]);
  await button('Delete iPhone · 18.2').click();
  // Searched inside the dialog, because the name "Delete" also matches the button of the phone
  // behind it.
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect.element(page.getByText('No phones yet')).toBeVisible();
});
