/*
 * Takes one user through the whole life of a connection: a question that needs it, a refusal, a
 * link begun by someone else, a successful connection and its removal. The question is asked first
 * and left waiting, and the test returns to it only after the connection exists. Between the
 * attempts the page must say that nothing is connected, so that each one starts from the same
 * state.
 */
import { expect, test } from './support/service.ts';

test('a user can connect, use and disconnect Feishu, but not through a link that another user has created', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  const toGroup = 'Send to the group: the lathe arrives on Friday';
  const ask = async () => {
    await page.getByRole('textbox', { name: 'Message to the assistant' }).fill(toGroup);
    await page.keyboard.press('Enter');
  };
  await page.goto('/chat');
  await ask();
  await page.getByRole('button', { name: 'Connect' }).click();

  // A locator looks for its element anew at each use, so this one also works for the last attempt,
  // after several other pages have been open.
  const connect = page.getByRole('button', { name: 'Connect Feishu' });
  await connect.click();
  await page.getByRole('link', { name: 'Cancel' }).click();
  await expect(page.getByText('You didn’t allow the connection')).toBeVisible();
  // The pattern ends at /callback, so the page must have removed any query with which it was
  // opened.
  await expect(page).toHaveURL(/\/callback$/);
  await page.getByRole('link', { name: 'Back to the connectors' }).click();

  // Another user begins to connect Feishu, and makes this user open the link that ends the process.
  const { accessToken } = await service.newSession('new@example.com');
  const begun = await fetch(`${service.address}/api/v1/connectors:start`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${accessToken}`, 'Content-Type': 'application/json' },
    body: JSON.stringify({ provider: 'CONNECTOR_PROVIDER_FEISHU' }),
  });
  const { authorizeUrl } = (await begun.json()) as { authorizeUrl: string };
  // The browser is still signed in as the first user, while the link belongs to the process of the
  // other account. Pressing Allow must therefore connect nothing for this user.
  await page.goto(authorizeUrl);
  await page.getByRole('link', { name: 'Allow' }).click();
  await expect(page.getByText('wasn’t started by you')).toBeVisible();
  await page.getByRole('link', { name: 'Back to the connectors' }).click();
  await expect(page.getByText('Not connected')).toBeVisible();

  await connect.click();
  await page.getByRole('link', { name: 'Allow' }).click();
  await expect(page.getByText('Connected as Sam · Tool library')).toBeVisible();
  await expect(page).toHaveURL(/\/chat\/settings\/connectors$/);

  // The question that needed the connection has continued by itself.
  await page.goto('/chat');
  // Matches only the start of the name, because the link may contain more than these words.
  await page.getByRole('link', { name: /^Send to the group/ }).click();
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByRole('paragraph').filter({ hasText: 'Done.' })).toBeVisible();

  await page.goto('/chat/settings/connectors');
  await page.getByRole('button', { name: 'Disconnect' }).click();
  // The button in the dialog has the same name as the one that opened it, so the search is limited
  // to the dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'Disconnect' }).click();
  await expect(page.getByText('Not connected')).toBeVisible();
});
