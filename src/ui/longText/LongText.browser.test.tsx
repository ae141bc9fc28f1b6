/*
 * Renders about 229,000 characters, of which `LongText` may draw 5000 at once, and checks that
 * scrolling to the end adds more.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import '#ui/styles/styles.css';
import { LongText } from './LongText.tsx';

test('renders only the beginning of a very long text, and more when the user scrolls down', async () => {
  const lines = Array.from({ length: 20_000 }, (_, index) => `Line ${index}.\n`);
  const place = renderElement(
    <p style={{ height: 300, overflowY: 'auto', whiteSpace: 'pre-wrap' }}>
      <LongText text={lines.join('')} atOnce={5000} />
    </p>,
  );
  await expect.element(page.getByText('Line 0.')).toBeVisible();
  expect(place.textContent.length).toBeLessThan(50_000);
  const text = place.querySelector('p')!;
  const drawn = text.textContent;
  text.scrollTop = text.scrollHeight;
  await expect.poll(() => text.textContent.length).toBeGreaterThan(drawn.length);
  // While pieces are missing, the last character is the … that `LongText` draws after them. The
  // rest must be an unbroken beginning of the text.
  expect(lines.join('').startsWith(text.textContent.slice(0, -1))).toBe(true);
});
