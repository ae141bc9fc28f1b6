/*
 * Checks that answers of the assistant survive interruptions: a cut connection, a reload, a
 * stopped service and the Stop button. The tests hold the service in the middle of an answer,
 * interrupt it, release it, and compare the texts in the thread with the exact list expected. A
 * lost, repeated or reordered message therefore fails. Reloading afterwards compares what the
 * service has kept with what the page had put together.
 */
import type { Page } from '@playwright/test';
import { expect, test, type JourneyService } from './support/service.ts';

/**
 * The animal names asked below lead to this fixed text. Its first word is what a held answer
 * shows, so the test of the Stop button depends on the text beginning with “No ”.
 */
const answer =
  'No language model answers on this machine, and none of the conversations that were searched has these words.';

/** Asks a question in the open thread. The service sends only the beginning of the answer until it is released. */
async function askAndHold(page: Page, service: JourneyService, question: string) {
  // The words of the last answer are complete before its response ends. Wait for the end, because the next question
  // can't be sent before.
  await expect(page.getByRole('button', { name: 'Stop' })).toBeHidden();
  // Hold before sending, or a fast answer could be complete before the interruption.
  await service.holdProcessing();
  await page.getByRole('textbox', { name: 'Message to the assistant' }).fill(question);
  await page.keyboard.press('Enter');
  await expect(page.getByRole('button', { name: 'Stop' })).toBeVisible();
}

/**
 * Returns the last paragraph of each message in the order of the page, questions and answers
 * alike, such as `['Zebra?', answer]`.
 */
const shown = (page: Page) =>
  page
    .locator('[data-profile-chat-message-id]')
    .evaluateAll((messages) =>
      messages.map((message) => [...message.querySelectorAll('p')].at(-1)?.textContent?.trim()),
    );

test('an answer is complete, without repeated words, after a lost connection, a reload and a restart of the service', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/chat');

  await service.script('POST /profile/chat:stream', { cutAfter: 4 }, 2);
  await page.getByRole('textbox', { name: 'Message to the assistant' }).fill('Zebra?');
  await page.keyboard.press('Enter');
  await expect.poll(() => shown(page)).toEqual(['Zebra?', answer]);
  // The thread now has an address of its own, so the reloads below open the same thread.
  await expect(page).toHaveURL(/\/chat\/.+/);

  await askAndHold(page, service, 'Yak?');
  await page.reload();
  // Released only after the reload, so the new page has to join an answer whose beginning was sent
  // to the old one.
  await service.release();
  const two = ['Zebra?', answer, 'Yak?', answer];
  await expect.poll(() => shown(page)).toEqual(two);

  await askAndHold(page, service, 'Xerus?');
  await service.stop();
  const retry = page.getByRole('button', { name: 'Retry' });
  await expect(retry).toBeVisible();
  await service.start();
  await retry.click();
  // The question is expected once: retrying must not add a second “Xerus?”.
  const three = [...two, 'Xerus?', answer];
  await expect.poll(() => shown(page)).toEqual(three);
  await page.reload();
  await expect.poll(() => shown(page)).toEqual(three);
});

test('a stopped answer keeps its words and can be continued', async ({ page, service }) => {
  await service.signIn(page);
  await page.goto('/chat');
  await askAndHold(page, service, 'Wombat?');
  await expect.poll(() => shown(page)).toEqual(['Wombat?', 'No']);
  // Start listening before the click, or a quick response could be missed.
  const stopping = page.waitForResponse(/\/profile\/chat:stop$/);
  await page.getByRole('button', { name: 'Stop' }).click();
  // Until the service has received this request, `release` would let it send more words.
  await stopping;
  const goOn = page.getByRole('button', { name: 'Continue' });
  await expect(goOn).toBeVisible();
  // Release before continuing, or the continued answer would be held as well.
  await service.release();
  await goOn.click();
  // The first part keeps its “No”, so the continuation begins with “language model”. `slice(-2)`
  // skips the stopped question and its partial answer.
  const rest = ['Continue', answer.replace('No ', '')];
  await expect.poll(async () => (await shown(page)).slice(-2)).toEqual(rest);
  await page.reload();
  await expect.poll(async () => (await shown(page)).slice(-2)).toEqual(rest);
});

test('an action that the assistant proposes is carried out when the user confirms it', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/chat');
  await page
    .getByRole('textbox', { name: 'Message to the assistant' })
    .fill('Remind me to water the ferns');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByRole('paragraph').filter({ hasText: 'Done.' })).toBeVisible();
  const { accessToken } = await service.newSession();
  const headers = { Authorization: `Bearer ${accessToken}` };
  const todos = await fetch(`${service.address}/api/v1/todos`, { headers });
  // The capital letter comes from the to-do, since the question says “water the ferns”.
  expect(await todos.text()).toContain('Water the ferns');
});
