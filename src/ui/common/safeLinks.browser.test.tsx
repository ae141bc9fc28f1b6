/*
 * Renders a page with four kinds of links in a frame, compares the links with what they were in
 * the HTML, and follows one of them. The `base` element is there because it would otherwise lead
 * "#low" to another site.
 */
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { SandboxedPage } from './SandboxedPage.tsx';

test('lets links of an embedded page scroll in that page or open a new tab, but never replace the page', async () => {
  const html = `<!doctype html><base href="https://example.com/"><title>Tides</title>
    <a href="#low">Low water</a><a href="/settings">Settings</a><a href="javascript:alert(1)">Run</a>
    <a href="https://example.com/" target="_self">Elsewhere</a><p id="low" style="margin-top: 3000px">At ten</p>`;
  renderElement(<SandboxedPage linked title="Tides" html={html} />);
  const frame = document.querySelector<HTMLIFrameElement>('iframe')!;
  // `contentDocument` is null for a frame of another origin, so these checks need a frame whose
  // document the test can read.
  const links = () => [...frame.contentDocument!.querySelectorAll('a')];
  await expect.poll(() => links().length).toBe(4);
  // Only the first and last links keep an address, and `_self` gives way to `_blank`.
  expect(links().map((link) => [link.getAttribute('href'), link.target])).toEqual([
    ['about:srcdoc#low', ''],
    [null, ''],
    [null, ''],
    ['https://example.com/', '_blank'],
  ]);
  links()[0]!.click();
  // The target is 3000 pixels down, so scrolling past 1000 proves the jump.
  await expect.poll(() => frame.contentWindow!.scrollY).toBeGreaterThan(1000);
  expect(frame.contentDocument!.title).toBe('Tides');
});
