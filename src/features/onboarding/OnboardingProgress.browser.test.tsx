/*
 * Renders four steps, of which the second is current and three are reachable, and checks their
 * names and which of them respond.
 */
import { expect, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page } from 'vitest/browser';
import { setLanguage } from '#i18n/languages.ts';
import { OnboardingProgress } from './OnboardingProgress.tsx';

test('lets the user select only steps that they have already reached', async () => {
  await setLanguage('en');
  const onSelect = vi.fn<(index: number) => void>();
  const progress = { total: 4, label: '', labels: ['Name', 'Voice'], onSelect };
  renderElement(<OnboardingProgress {...progress} current={2} reachable={3} />);

  const steps = page.getByRole('navigation', { name: 'Step 2 of 4' }).getByRole('button');
  await expect.element(steps.nth(0)).toHaveAccessibleName('1 / 4 · Name');
  await expect.element(steps.nth(1)).toHaveAttribute('aria-current', 'step');
  // The current step is disabled even though it is within reach.
  await expect.element(steps.nth(1)).toBeDisabled();
  // Index 3 isn't below `reachable`, which is 3.
  await expect.element(steps.nth(3)).toBeDisabled();
  // The third step lies after the current one but is reachable. The callback counts from 0, so it
  // receives 2.
  (steps.nth(2).element() as HTMLElement).click();
  expect(onSelect.mock.calls).toEqual([[2]]);
});
