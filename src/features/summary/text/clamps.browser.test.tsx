/*
 * Runs both kinds of clamp, by lines and by height, through the same steps: folded, printed,
 * expanded, folded again. The app's stylesheet is imported because the heights and the print rules
 * depend on it.
 */
import { afterEach, expect, test } from 'vitest';
import { cdp, page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import '#ui/styles/styles.css';
import { ClampedMarkdown } from './ClampedMarkdown.tsx';
import { LineClampText } from './LineClampText.tsx';

const showAs = (media: 'print' | '') => cdp().send('Emulation.setEmulatedMedia', { media });
// Emulated media outlasts a test, so reset it even if the test fails while in print.
afterEach(() => showAs(''));

const lines = (count: number) => Array(count).fill('A line of its own').join('\n');

test.each([
  ['prose', (text: string) => <LineClampText text={text} lines={4} />],
  ['Markdown', (text: string) => <ClampedMarkdown text={text.replaceAll('\n', '\n\n')} />],
])(
  'shortens a long text (%s) until the user expands or prints it, and leaves a short text alone',
  async (_, element) => {
    const place = renderElement(element(lines(40)));
    const height = () => place.offsetHeight;
    const more = page.getByRole('button', { name: 'Show more' });
    await expect.element(more).toBeVisible();
    const folded = height();
    await showAs('print');
    await expect.poll(height).toBeGreaterThan(folded * 4);
    await expect.element(more).not.toBeInTheDocument();
    await showAs('');
    await more.click();
    // Polls, because the height grows during an animation.
    await expect.poll(height).toBeGreaterThan(folded * 4);
    await page.getByRole('button', { name: 'Show less' }).click();
    await expect.poll(height).toBe(folded);
    renderElement(element('One line'));
    await expect.element(more).not.toBeInTheDocument();
  },
);
