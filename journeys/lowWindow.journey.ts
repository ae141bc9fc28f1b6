/*
 * Checks that important controls can be pressed in a low window without scrolling. Each journey
 * first brings the page into the state in which the control could be pushed out or covered, and
 * then passes it to the same helper.
 */
import type { Locator } from '@playwright/test';
import { expect, test } from './support/service.ts';

// The size of the page in the window of a small laptop.
test.use({ viewport: { width: 1366, height: 641 } });

/** Expects that the user can press this element without scrolling, and that nothing covers it. */
const expectInSight = (control: Locator) =>
  expect
    .poll(() =>
      control.evaluate((element) => {
        // Tests two points at the horizontal centre, one pixel inside the upper and the lower
        // edge. For a button at 610 that is 40 high, the lower point is 649. This is outside the
        // 641 pixels of the window, where elementFromPoint returns null and contains gives false.
        // An icon inside the button counts as the button.
        const { x, y, width, height } = element.getBoundingClientRect();
        return [y + 1, y + height - 1].every((edge) =>
          element.contains(document.elementFromPoint(x + width / 2, edge)),
        );
      }),
    )
    .toBe(true);

test('the buttons of long forms are in sight', async ({ page, service }) => {
  await service.signIn(page);
  for (const [path, opener, button] of [
    ['/chat/settings/routines', 'New routine', 'Create'],
    ['/profile?tab=actions', 'New goal', 'Cancel'],
    ['/profile', 'Share my portrait', 'Save image'],
    ['/profile', 'Retake assessment', 'Save new persona'],
    ['/schedules', 'New appointment', 'Save'],
  ] as const) {
    // Loading the page anew also removes the form that the previous round left open.
    await page.goto(path);
    await page.getByRole('button', { name: opener }).click();
    await expectInSight(page.getByRole('button', { name: button, exact: true }));
  }
});

test('the link to all recordings is in sight below a long list of them', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  // Wait for a recording from the list, because an empty list would leave the link in sight
  // anyway.
  await expect(page.getByRole('link', { name: 'Car park' })).toBeVisible();
  await expectInSight(page.getByRole('link', { name: 'All recordings' }));
});

test('new users see the consent that they have to give, and the button that records their voice', async ({
  page,
  service,
}) => {
  await page.goto('/login');
  await page.getByRole('tab', { name: 'Password' }).click();
  await expectInSight(page.getByRole('checkbox', { name: /^I confirm/ }));

  await service.signIn(page, 'new@example.com');
  await page.getByRole('button', { name: 'Next' }).click();
  await expectInSight(page.getByRole('button', { name: 'Start recording' }));
});
