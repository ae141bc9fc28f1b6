/*
 * Checks in a real browser what `ProgressChart` tells screen readers, what text it shows and how
 * much it fills. The cases sit at the edges: values outside 0 to 100, values that rounding would
 * misstate, an unknown value and a half-lit dot.
 */
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page } from 'vitest/browser';
import { ProgressChart } from './ProgressChart.tsx';

// A full gauge spans 270 degrees, so 99.6 gives 99.6 × 2.7 = 268.92. The text is rounded to 100%,
// but `aria-valuenow` keeps 99.6.
test.each([
  { value: 150, now: '100', text: '100%', angle: '270deg' },
  { value: 99.6, now: '99.6', text: '100%', angle: '268.92deg' },
  { value: 0.4, now: '0.4', text: '<1%', angle: '1.08deg' },
  { value: -5, now: '0', text: '0%', angle: '0deg' },
])(
  'a gauge with the value $value reports $now to screen readers and shows $text',
  async ({ value, now, text, angle }) => {
    renderElement(<ProgressChart shape="gauge" value={value} label="Progress" />);
    const chart = page.getByRole('meter', { name: 'Progress' });
    await expect.element(chart).toHaveAttribute('aria-valuenow', now);
    await expect.element(chart).toHaveTextContent(text);
    const element = chart.element() as HTMLElement;
    // Compares numbers, not strings, because the multiplication can leave a small floating-point
    // error.
    expect(Number.parseFloat(element.style.getPropertyValue('--chart-angle'))).toBeCloseTo(
      Number.parseFloat(angle),
    );
  },
);

test('an unknown value is shown as a dash, without a meter for screen readers', async () => {
  renderElement(<ProgressChart value={undefined} label="Progress" />);
  const chart = page.getByRole('img', { name: 'Progress' });
  await expect.element(chart).toHaveTextContent('—');
  await expect.element(chart).not.toHaveAttribute('aria-valuenow');
});

test('an odd percentage lights the last dot by half', () => {
  renderElement(<ProgressChart shape="dots" value={37} label="Progress" />);
  // Only the coloured circles have an `opacity` attribute, so the track circles are not counted.
  const lit = [...document.querySelectorAll('circle[opacity]')].map((dot) =>
    Number(dot.getAttribute('opacity')),
  );
  // 37 / 2 = 18.5: the dots 0 to 17 are fully lit, dot 18 by half and the rest not at all.
  expect(lit).toEqual(
    Array.from({ length: 50 }, (_, dot) => (dot < 18 ? 1 : dot === 18 ? 0.5 : 0)),
  );
});
