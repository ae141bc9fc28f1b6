/*
 * Renders page frames, the public shell and lazily loaded pages in a real browser, and checks
 * layout, focus and loading there. Each test starts in English and mounts its content through one
 * helper that supplies a router. Tests that change the viewport, timers, reload holds or browser
 * globals register the undoing at once, so a failed expectation can't leak into the next test.
 */
import { type ReactNode, useEffect } from 'react';
import { MemoryRouter } from 'react-router';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page, userEvent } from 'vitest/browser';
import '#ui/styles/styles.css';
import { setLanguage } from '#i18n/languages.ts';
import { holdReloads } from '#base/reloadHolds.ts';
import { setFrameMounted } from '#ui/toast/toastPlace.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { lazyPage } from './lazyPage.tsx';
import { PageFrame } from './PageFrame.tsx';
import { PageHeader } from './PageHeader.tsx';
import { PublicPageShell } from './PublicPageShell.tsx';

beforeEach(async () => {
  await setLanguage('en');
});
afterEach(() => {
  delete window.__wxjs_environment;
});
/**
 * The links in the public shell need a router around them, and the memory router leaves the
 * address of the test page alone.
 */
const show = (content: ReactNode) => renderElement(<MemoryRouter>{content}</MemoryRouter>);

test('scrolls the body of a page below its fixed head, and lets a nested page scroll with that body', () => {
  show(
    <div style={{ display: 'flex', height: 300 }}>
      <PageFrame pinned="Pinned">
        <div style={{ height: 1000 }} />
        <PageHeader title="Title" />
        <PageFrame>
          <PageHeader title="Inner" />
        </PageFrame>
      </PageFrame>
    </div>,
  );
  // The nested frame must not create a region of its own, so the query may find only the outer
  // body.
  const [body, ...others] = document.querySelectorAll('[data-scroll-region]');
  expect(others).toEqual([]);
  const title = page.getByRole('heading', { name: 'Title' }).element();
  // The title follows a block of 1000 px in the markup, yet its position must be the same before
  // and after the body scrolls.
  const top = title.getBoundingClientRect().top;
  body!.scrollTop = 500;
  expect(body!.scrollTop).toBe(500);
  expect(title.getBoundingClientRect().top).toBe(top);
  expect(body!.contains(page.getByRole('heading', { name: 'Inner' }).element())).toBe(true);
});

function LastButton() {
  const show = useToast();
  useEffect(() => void show('Unsaved', 'error', { persistent: true }), [show]);
  return <button>Delete</button>;
}

test('a persistent toast does not cover the end of a page', async () => {
  await page.viewport(1366, 641);
  onTestFinished(() => page.viewport(414, 896));
  setFrameMounted(true);
  onTestFinished(() => setFrameMounted(false));
  show(
    <ToastProvider>
      <div style={{ display: 'flex', height: '100vh' }}>
        <PageFrame>
          <div style={{ height: 1000 }} />
          <LastButton />
        </PageFrame>
      </div>
    </ToastProvider>,
  );
  await expect.element(page.getByText('Unsaved')).toBeVisible();
  // 5000 is beyond the end, so the browser stops at the last possible position, where the button
  // is closest to the toast.
  document.querySelector('[data-scroll-region]')!.scrollTop = 5000;
  const button = page.getByRole('button', { name: 'Delete' }).element().getBoundingClientRect();
  const toast = document.querySelector('.vl-toast')!.getBoundingClientRect();
  expect(button.bottom).toBeLessThan(toast.top);
});

test('lets a visitor choose the language by keyboard, and returns the focus to the button', async () => {
  show(<PublicPageShell />);
  const button = page.getByRole('button', { name: 'Language' });
  (button.element() as HTMLElement).focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('menuitemradio', { name: 'English' })).toBeChecked();
  await userEvent.keyboard('Fr');
  await expect.element(page.getByRole('menuitemradio', { name: 'Français' })).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  // The button's own label is translated too, so it has to be found by its French name after the
  // switch.
  const french = page.getByRole('button', { name: 'Langue' });
  await expect.element(french).toHaveTextContent('Français');
  await expect.element(french).toHaveFocus();
});

test('shows a back button on a public page only in hosts that have none', async () => {
  const back = page.getByRole('button', { name: 'Back' });
  show(<PublicPageShell backFallback="/" />);
  await expect.element(page.getByRole('banner')).toBeVisible();
  await expect.element(back).not.toBeInTheDocument();
  window.__wxjs_environment = 'miniprogram';
  show(<PublicPageShell backFallback="/" actions="changed" />);
  await expect.element(back).toBeVisible();
  // The mini program flag is still set here, so only `embedded` can hide the button.
  show(<PublicPageShell backFallback="/" embedded />);
  await expect.element(back).not.toBeInTheDocument();
});

test("loads no page during a recording while the site can't be reached, except in Chromium", async () => {
  onTestFinished(
    holdReloads({ isNeeded: () => true, untilFree: async () => {}, reason: 'recording' }),
  );
  const fetching = vi.spyOn(window, 'fetch');
  onTestFinished(() => fetching.mockRestore());
  const importer = vi.fn(async () => ({ default: () => 'Here it is' }));
  const Wanted = lazyPage('wanted', importer);
  const Cached = lazyPage('cached', async () => ({ default: () => 'From the cache' }));
  // In Chromium the check stops at `isChromium()`, so the import goes ahead without a request,
  // even during the recording.
  show(<Cached />);
  await expect.element(page.getByText('From the cache')).toBeVisible();
  expect(fetching).not.toHaveBeenCalled();

  const chromium = Object.getOwnPropertyDescriptor(Navigator.prototype, 'userAgentData')!;
  // `isChromium` looks for this property with `in`, so deleting it from the prototype makes the
  // same browser take the other path.
  Reflect.deleteProperty(Navigator.prototype, 'userAgentData');
  onTestFinished(() => void Object.defineProperty(Navigator.prototype, 'userAgentData', chromium));
  fetching.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  // `preload` swallows the load error, so this resolves although nothing was loaded. The part
  // stays missing, and showing it below makes a second attempt.
  await Wanted.preload();
  expect(importer).not.toHaveBeenCalled();
  fetching.mockResolvedValueOnce(new Response());
  show(<Wanted />);
  await expect.element(page.getByText('Here it is')).toBeVisible();
});

test("offers a retry below the spinner if a page doesn't load", async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  // This import never settles, so the placeholder stays and neither the page nor an error replaces
  // it.
  const Missing = lazyPage<object>('missing', () => new Promise(() => {}));
  // During a recording there must be no retry, because it would have to wait for the end of the recording.
  const hold = { isNeeded: () => true, untilFree: async () => {}, reason: 'recording' } as const;
  const release = holdReloads(hold);
  show([<Missing key="during a recording" />]);
  release();
  // The same key keeps the first page mounted, and its `canRetry` remains false although the hold
  // is gone. Only the page mounted now offers a retry, so exactly one button can appear.
  show([<Missing key="during a recording" />, <Missing key="later" />]);
  // Wait until the notice has started its timer, because advancing the clock earlier would have no
  // effect on it.
  await expect.poll(() => vi.getTimerCount()).toBeGreaterThan(0);
  expect(page.getByRole('button', { name: 'Retry' }).query()).toBeNull();
  vi.advanceTimersByTime(10_000);
  await expect.element(page.getByRole('button', { name: 'Retry' })).toBeVisible();
});
