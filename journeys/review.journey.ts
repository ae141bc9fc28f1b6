/*
 * Opens the review pane with its keyboard shortcut and checks its size, its state after a reload
 * and its behaviour offline. Both tests wait for the main area first, so that the application is
 * there to receive the shortcut.
 */
import { expect, test } from './support/service.ts';

test('the review pane keeps its width, but stays closed after a reload if it was empty', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await expect(page.locator('#vl-main')).toBeVisible();
  await page.keyboard.press('ControlOrMeta+Alt+B');
  const pane = page.getByRole('region', { name: 'Review panel' });
  const width = async () => (await pane.boundingBox())!.width;
  await expect(pane).toBeVisible();
  await expect.poll(width).toBe(440);

  const handle = page.getByRole('separator', { name: 'Resize review panel' });
  const edge = (await handle.boundingBox())!;
  await page.mouse.move(edge.x + edge.width / 2, 400);
  await page.mouse.down();
  // The pane lies to the right of its handle, so dragging 60 pixels to the left widens it from 440
  // to 500.
  await page.mouse.move(edge.x + edge.width / 2 - 60, 400, { steps: 4 });
  await page.mouse.up();
  await expect.poll(width).toBe(500);

  await page.reload();
  await expect(page.locator('#vl-main')).toBeVisible();
  await expect(pane).toBeHidden();
  await page.keyboard.press('ControlOrMeta+Alt+B');
  // The width outlives the reload although the open state doesn't. A double click then restores
  // the initial 440.
  await expect.poll(width).toBe(500);
  await handle.dblclick();
  await expect.poll(width).toBe(440);
  await page.getByRole('button', { name: 'Close review panel' }).click();
  await expect(pane).toBeHidden();
});

test('without a network, the review pane shows an error, and loads when the network is back', async ({
  context,
  page,
  service,
}) => {
  await service.signIn(page);
  await expect(page.locator('#vl-main')).toBeVisible();
  await context.setOffline(true);
  await page.keyboard.press('ControlOrMeta+Alt+B');
  const pane = page.getByRole('region', { name: 'Review panel' });
  await expect(pane.getByText('You’re offline')).toBeVisible();
  await expect(page.locator('#vl-main')).toBeVisible();
  await context.setOffline(false);
  // Nothing is clicked here: the pane must load by itself once the network returns.
  await expect(pane.getByText('open here, beside the page')).toBeVisible();
});
