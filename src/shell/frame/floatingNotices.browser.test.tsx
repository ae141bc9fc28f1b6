/*
 * Checks in a real browser where notices appear and how the page makes room for them, as this
 * depends on layout, observers and scrolling. The tests read `--vl-notice-room` or the position of
 * elements. They poll after each change, because the room is set in observer callbacks, after the
 * change itself.
 */
import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { growthApi } from '#features/growth/api.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { FloatingNotices } from './FloatingNotices.tsx';

test('shows a notice about a reward in the lower half of the screen, where it covers no buttons', async () => {
  storeTokens(await service.signIn());
  // The check-in comes before rendering, so that the reward already exists when the notices mount.
  await growthApi.checkIn();
  renderElement(
    <MemoryRouter>
      <FloatingNotices userId={1} />
    </MemoryRouter>,
  );
  const news = page.getByRole('status').filter({ hasText: 'XP' });
  await expect.element(news).toBeVisible();
  expect(news.element().getBoundingClientRect().top).toBeGreaterThan(innerHeight / 2);
});

test.each([
  ['a region of the page', false],
  ['the whole document', true],
])('keeps scrolled text in its place when a notice comes and goes: %s', async (_title, whole) => {
  // `main` uses the variable as its top margin, which is what turns the measured room into a
  // movement of the page.
  renderElement(
    <MemoryRouter>
      <FloatingNotices />
      <main id="vl-main" style={{ marginTop: 'var(--vl-notice-room, 0px)' }}>
        <div data-scroll-region="" style={whole ? {} : { height: 300, overflowY: 'auto' }}>
          <p style={{ height: 3000 }}>Read until here</p>
        </div>
      </main>
    </MemoryRouter>,
  );
  const text = page.getByText('Read until here').element();
  const top = () => text.getBoundingClientRect().top;
  const notices = document.querySelector('body > [aria-live]')!;
  // A plain element serves as the notice. It has neither the class `invisible` nor `data-passing`,
  // so its height counts.
  const notice = document.createElement('div');
  notice.style.height = '100px';
  const room = () => document.documentElement.style.getPropertyValue('--vl-notice-room');
  const atTop = top();
  notices.append(notice);
  // The height of 100 pixels plus the gap of 24. Nothing is scrolled yet, so no offset is
  // corrected and the text moves by the full 124.
  await expect.poll(top).toBe(atTop + 124);

  const scroller = whole ? document.scrollingElement! : text.parentElement!;
  scroller.scrollTop = 500;
  // Taken while the notice is still there, so that the next two checks compare with a page that
  // has been moved down.
  const scrolled = top();
  notice.remove();
  // Waiting for the variable is enough: the same call that sets it also corrects the scroll
  // offset. In the region, removing the notice lifts the box by 124 and lowers `scrollTop` from
  // 500 to 376, so the text stays where it was.
  await expect.poll(room).toBe('0px');
  expect(top()).toBe(scrolled);
  notices.append(notice);
  await expect.poll(room).toBe('124px');
  expect(top()).toBe(scrolled);
});

test('on phones, the page makes room for a toast that stays', async () => {
  await page.viewport(390, 844);
  function ToastButton() {
    const show = useToast();
    // The toast must last through two changes of the window size, until the test closes it.
    return <button onClick={() => show('Kept', 'warning', { persistent: true })}>Show</button>;
  }
  renderElement(
    <MemoryRouter>
      <ToastProvider>
        <FloatingNotices />
        <header style={{ height: 56 }} />
        <main id="vl-main" style={{ marginTop: 'var(--vl-notice-room, 0px)' }}>
          <ToastButton />
        </main>
      </ToastProvider>
    </MemoryRouter>,
  );
  const top = () => document.querySelector('main')!.getBoundingClientRect().top;
  const atTop = top();
  await page.getByRole('button', { name: 'Show' }).click();
  const toast = page.getByRole('listitem');
  // Compares edges and not a fixed number, because the height of the toast depends on its styles.
  await expect
    .poll(() => top() - toast.element().getBoundingClientRect().bottom)
    .toBeGreaterThan(0);
  // In a low window, the lower part of the page would move out of sight.
  await page.viewport(568, 320);
  await expect.poll(top).toBe(atTop);
  await page.viewport(390, 844);
  await expect.poll(top).toBeGreaterThan(atTop);
  await toast.getByRole('button', { name: 'Close' }).click();
  await expect.poll(top).toBe(atTop);
});
