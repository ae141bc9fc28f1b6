import type { Page } from '@playwright/test';
import { expect, test, type JourneyService } from './support/service.ts';

const answer =
  'No language model answers on this machine, and none of the conversations that were searched has these words.';

/** A thread that somebody sees, whose answers stay half said until the service is released. */
async function askAndHold(page: Page, service: JourneyService, question: string) {
  // All words of the last answer are there before it has ended, and nobody can ask until then.
  await expect(page.getByRole('button', { name: 'Stop' })).toBeHidden();
  await service.holdProcessing();
  await page.getByRole('textbox', { name: 'Message to the assistant' }).fill(question);
  await page.keyboard.press('Enter');
  await expect(page.getByRole('button', { name: 'Stop' })).toBeVisible();
}

const shown = (page: Page) =>
  page
    .locator('[data-profile-chat-message-id]')
    .evaluateAll((messages) =>
      messages.map((message) => [...message.querySelectorAll('p')].at(-1)?.textContent?.trim()),
    );

test('an answer outlives a lost connection, a reload and a restart, with no word twice or missing', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/chat');

  await service.script('POST /profile/chat:stream', { cutAfter: 4 }, 2);
  await page.getByRole('textbox', { name: 'Message to the assistant' }).fill('Zebra?');
  await page.keyboard.press('Enter');
  await expect.poll(() => shown(page)).toEqual(['Zebra?', answer]);
  await expect(page).toHaveURL(/\/chat\/.+/);

  await service.hold('POST /profile/chat:stream');
  await askAndHold(page, service, 'Yak?');
  await page.reload();
  await expect(page.getByRole('button', { name: 'Stop' })).toBeVisible();
  await service.release();
  const two = ['Zebra?', answer, 'Yak?', answer];
  await expect.poll(() => shown(page)).toEqual(two);

  await askAndHold(page, service, 'Xerus?');
  await service.stop();
  const retry = page.getByRole('button', { name: 'Retry' });
  await expect(retry).toBeVisible();
  await service.start();
  await retry.click();
  const three = [...two, 'Xerus?', answer];
  await expect.poll(() => shown(page)).toEqual(three);
  await page.reload();
  await expect.poll(() => shown(page)).toEqual(three);
});

test('who stops an answer keeps what was said, and may hear the rest', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/chat');
  await askAndHold(page, service, 'Wombat?');
  await expect.poll(() => shown(page)).toEqual(['Wombat?', 'No']);
  await page.getByRole('button', { name: 'Stop' }).click();
  const goOn = page.getByRole('button', { name: 'Continue' });
  await expect(goOn).toBeVisible();
  await service.release();
  await goOn.click();
  const rest = ['Continue', answer.replace('No ', '')];
  await expect.poll(async () => (await shown(page)).slice(-2)).toEqual(rest);
  await page.reload();
  await expect.poll(async () => (await shown(page)).slice(-2)).toEqual(rest);
});

test('what the assistant proposes happens when the user says yes', async ({ page, service }) => {
  await service.signIn(page);
  await page.goto('/chat');
  await page
    .getByRole('textbox', { name: 'Message to the assistant' })
    .fill('Remind me to water the ferns');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByText('Done.', { exact: true })).toBeVisible();
  const { accessToken } = await service.newSession();
  const headers = { Authorization: `Bearer ${accessToken}` };
  const todos = await fetch(`${service.address}/api/v1/todos`, { headers });
  expect(await todos.text()).toContain('Water the ferns');
});
