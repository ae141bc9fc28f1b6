/*
 * Follows a user through one sample summary, from completing a task to finding a statement's
 * source in the transcript and returning.
 */
import { expect, test } from './support/service.ts';

test('a user can read a summary, complete a task, and open the source of a statement', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/timeline');
  await page.getByText('Why reservations get abandoned').last().click();
  const tasks = page.locator('[data-summary-kind="todo"]');
  await expect(tasks).toContainText('0/3');
  await tasks
    .getByRole('button', { name: /^Done: / })
    .first()
    .click();
  await expect(tasks).toContainText('1/3');

  await tasks.getByRole('button', { name: 'Sources: 1' }).last().click();
  await tasks.getByRole('button', { name: 'Show in the transcript' }).click();
  // The text must be scrolled into view. A check for visibility would also pass if it were far
  // down the page.
  await expect(page.getByText('I will call all six by Wednesday.').last()).toBeInViewport();
  await page.getByRole('button', { name: 'Back to the summary' }).click();
  await expect(tasks).toBeInViewport();
});
