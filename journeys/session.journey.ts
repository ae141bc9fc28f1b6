import { expect, test } from './support/service.ts';

test('two windows that start at the same moment both take up the session', async ({
  page,
  context,
  service,
}) => {
  await service.signIn(page);
  const other = await context.newPage();
  await other.goto('/download');
  await service.reset();

  await Promise.all([page.goto('/timeline'), other.goto('/projects')]);
  await expect
    .poll(async () => (await service.requests()).filter(({ path }) => path === '/users/me').length)
    .toBe(2);
  await expect(page).toHaveURL(/\/timeline$/);
  await expect(other).toHaveURL(/\/projects$/);
});

test('a reload in the middle of taking up the session signs nobody out', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await service.script('POST /auth/refresh', { drop: 'answer' });
  await page.goto('/timeline');
  await page.reload();
  await expect
    .poll(async () => (await service.requests()).map(({ path }) => path))
    .toContain('/users/me');
  await expect(page).toHaveURL(/\/timeline$/);
});

test('who comes back with a token that somebody else has used must sign in again', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  const stolen = { status: 401, body: { code: 'AUTH_TOKEN_REUSE_DETECTED' } };
  await service.script('POST /auth/refresh', stolen);
  await page.goto('/timeline');
  await expect(page).toHaveURL(/\/login$/);
  expect(await page.evaluate(() => localStorage.getItem('vorlane.refresh_token'))).toBeNull();
});

test('who signs out is out in every window, and at the service', async ({
  page,
  context,
  service,
}) => {
  await service.signIn(page);
  const other = await context.newPage();
  await other.goto('/projects');
  await expect(other.getByRole('button', { name: 'Personal settings' })).toBeVisible();

  await page.getByRole('button', { name: 'Personal settings' }).click();
  await page.getByRole('menuitem', { name: 'Sign out' }).click();
  await page
    .getByRole('dialog', { name: 'Sign out?' })
    .getByRole('button', { name: 'Sign out' })
    .click();
  await expect(page).toHaveURL(/\/login$/);
  await expect(other).toHaveURL(/\/login$/);
  const signOuts = async () =>
    (await service.requests()).filter(({ path }) => path === '/auth/logout').length;
  await expect.poll(signOuts).toBe(1);
});

test('a token that runs out under several calls at once is renewed once, for all of them', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  // What the first page still asks for must not count.
  await page.goto('about:blank');
  await service.reset();
  const calls = ['/projects', '/profile/chat/sessions'];
  for (const path of calls) await service.script(`GET ${path}`, { status: 401 });
  await page.goto('/timeline');
  const asked = async (...paths: string[]) =>
    (await service.requests()).filter(({ path }) => paths.includes(path)).length;
  await expect.poll(() => asked(...calls)).toBe(4);
  // One refresh takes up the session, the other renews its token.
  expect(await asked('/auth/refresh')).toBe(2);
  await expect(page).toHaveURL(/\/timeline$/);
});
