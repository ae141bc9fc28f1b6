/*
 * Mounts the page in a browser with two prepared fetch replies, then follows one reader through
 * the failed load, the retry, the link to a heading and the copy button. The replies are used up
 * in order, so the page has to fetch once before the click and once after it.
 */
import { MemoryRouter } from 'react-router';
import { afterEach, expect, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page } from 'vitest/browser';
import { setLanguage } from '#i18n/languages.ts';
import StylePage from '../StylePage.tsx';

afterEach(() => vi.restoreAllMocks());

const reply = (text: string, type: string) =>
  new Response(text, { headers: { 'content-type': type } });

test('reports an error if the response is an HTML page, and shows the guide after a retry', async () => {
  await setLanguage('en');
  vi.spyOn(window, 'fetch')
    .mockResolvedValueOnce(reply('<html></html>', 'text/html; charset=utf-8'))
    .mockResolvedValueOnce(
      reply('<!-- hidden -->\n## Big *type*\n\n```\ncode\n```\n', 'text/markdown'),
    );
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  renderElement(
    <MemoryRouter>
      <StylePage />
    </MemoryRouter>,
  );
  await page.getByRole('button', { name: 'Couldn’t load' }).click();

  await expect
    .element(page.getByRole('link', { name: 'Big *type*' }))
    .toHaveAttribute('href', '#s-big-type');
  // The link keeps the asterisks of the Markdown source, while the rendered heading has lost them.
  expect(document.getElementById('s-big-type')!.textContent).toBe('Big type');
  expect(document.body.textContent).not.toContain('hidden');
  await page.getByRole('button', { name: 'Copy', exact: true }).click();
  // The copied text has neither the fences nor the line break before the closing fence.
  expect(copy).toHaveBeenCalledExactlyOnceWith('code');
  await expect.element(page.getByRole('button', { name: 'Copied' })).toBeVisible();
});
