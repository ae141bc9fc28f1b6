import type { ReactNode } from 'react';
import { MemoryRouter } from 'react-router';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page, userEvent } from 'vitest/browser';
import '#ui/styles/styles.css';
import { setLanguage } from '#i18n/languages.ts';
import { holdReloads } from '#base/chunkReload.ts';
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
const show = (content: ReactNode) => renderElement(<MemoryRouter>{content}</MemoryRouter>);

test('the head of a page stands still while its body scrolls, and a page within the page is flat', () => {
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
  const [body, ...others] = document.querySelectorAll('[data-scroll-region]');
  expect(others).toEqual([]);
  const title = page.getByRole('heading', { name: 'Title' }).element();
  const top = title.getBoundingClientRect().top;
  body!.scrollTop = 500;
  expect(body!.scrollTop).toBe(500);
  expect(title.getBoundingClientRect().top).toBe(top);
  expect(body!.contains(page.getByRole('heading', { name: 'Inner' }).element())).toBe(true);
});

test('a visitor chooses the language by keyboard, and the focus comes back', async () => {
  show(<PublicPageShell />);
  const button = page.getByRole('button', { name: 'Language' });
  (button.element() as HTMLElement).focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('menuitemradio', { name: 'English' })).toBeChecked();
  await userEvent.keyboard('Fr');
  await expect.element(page.getByRole('menuitemradio', { name: 'Français' })).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  const french = page.getByRole('button', { name: 'Langue' });
  await expect.element(french).toHaveTextContent('Français');
  await expect.element(french).toHaveFocus();
});

test('a public page has its own way back only where the host has none', async () => {
  const back = page.getByRole('button', { name: 'Back' });
  show(<PublicPageShell backFallback="/" />);
  await expect.element(page.getByRole('banner')).toBeVisible();
  await expect.element(back).not.toBeInTheDocument();
  window.__wxjs_environment = 'miniprogram';
  show(<PublicPageShell backFallback="/" actions="changed" />);
  await expect.element(back).toBeVisible();
  show(<PublicPageShell backFallback="/" embedded />);
  await expect.element(back).not.toBeInTheDocument();
});

test('during a recording, no page is fetched while the site is out of reach', async () => {
  onTestFinished(
    holdReloads({ isNeeded: () => true, untilFree: async () => {}, reason: 'recording' }),
  );
  const fetching = vi.spyOn(window, 'fetch');
  onTestFinished(() => fetching.mockRestore());
  const importer = vi.fn(async () => ({ default: () => 'Here it is' }));
  const Wanted = lazyPage('wanted', importer);
  fetching.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  await Wanted.preload();
  expect(importer).not.toHaveBeenCalled();
  fetching.mockResolvedValueOnce(new Response());
  show(<Wanted />);
  await expect.element(page.getByText('Here it is')).toBeVisible();
});

test('a page that does not arrive offers another try below its spinner', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const Missing = lazyPage<object>('missing', () => new Promise(() => {}));
  // That would have to wait for the end of a recording.
  const hold = { isNeeded: () => true, untilFree: async () => {}, reason: 'recording' } as const;
  const release = holdReloads(hold);
  show([<Missing key="during a recording" />]);
  release();
  show([<Missing key="during a recording" />, <Missing key="later" />]);
  await expect.poll(() => vi.getTimerCount()).toBeGreaterThan(0);
  expect(page.getByRole('button', { name: 'Retry' }).query()).toBeNull();
  vi.advanceTimersByTime(10_000);
  await expect.element(page.getByRole('button', { name: 'Retry' })).toBeVisible();
});
