import { expect, test } from './support/service.ts';

test('who is signed in stays signed in when the service starts again', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  const heading = page.getByRole('heading', { name: 'Record', exact: true });
  await expect(heading).toBeVisible();

  await service.stop();
  await service.start();
  await page.reload();
  await expect(heading).toBeVisible();
});
