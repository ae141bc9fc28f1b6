/*
 * Checks what the user can do with the cards in the assistant's answers: open a cited source,
 * discard or confirm a proposed action, and run a page that the assistant has written. Every test
 * starts signed in, in the chat. Results are checked outside the card where possible: in the audio
 * player, in the service's list of to-dos, or at a local socket that counts packets.
 */
import { createSocket } from 'node:dgram';
import { once } from 'node:events';
import type { Page } from '@playwright/test';
import { expect, test } from './support/service.ts';

async function ask(page: Page, question: string): Promise<void> {
  await page.getByRole('textbox', { name: 'Message to the assistant' }).fill(question);
  // The button returns when the last answer has ended. Before that, pressing Enter would do nothing, so click the
  // button.
  await page.getByRole('button', { name: 'Send', exact: true }).click();
}

test.beforeEach(async ({ page, service }) => {
  await service.signIn(page);
  await page.goto('/chat');
});

test('a source of an answer opens the recording at the cited second', async ({ page }) => {
  await ask(page, 'What did we say about the lathe?');
  await page.getByRole('button', { name: 'Source 1', exact: true }).click();
  const pane = page.getByRole('region', { name: 'Review panel' });
  const cited = pane.locator('[data-cited]');
  await expect(cited).toContainText('lathe');
  // The cited passage shows its time: “1:05” gives the minutes 1 and the seconds 05, and thus 1 ×
  // 60 + 5 = 65. The empty first place skips the whole match.
  const [, minutes, seconds] = /(\d):(\d\d)/.exec(await cited.innerText())!;
  const said = Number(minutes) * 60 + Number(seconds);
  // The player's position has fractions, so 65.3 has to count as second 65.
  const position = () =>
    pane.locator('audio').evaluate((audio: HTMLAudioElement) => Math.floor(audio.currentTime));
  await expect.poll(position).toBe(said);
});

test('an action that the assistant proposes is carried out only after the user confirms it', async ({
  page,
  service,
}) => {
  const { accessToken } = await service.newSession();
  const todos = async () => {
    const headers = { Authorization: `Bearer ${accessToken}` };
    return (await page.request.get('/api/v1/todos', { headers })).text();
  };
  await ask(page, 'Remind me to call Agnes tomorrow at 10');
  await expect(page.getByRole('definition').last()).toContainText('10:00');
  await page.getByRole('button', { name: 'Discard' }).click();
  await expect(page.getByRole('button', { name: 'Create event: Call Agnes' })).toBeVisible();

  await ask(page, 'Remind me to oil the lathe');
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByRole('button', { name: 'Create to-do: Oil the lathe' })).toBeVisible();
  // The card shows a “Create …” button after discarding as well as after confirming, so the
  // service is asked whether the to-do exists.
  expect(await todos()).toContain('Oil the lathe');
  expect(await todos()).not.toContain('Call Agnes');
});

test("a page that the assistant has written runs its scripts only on request, and they can't reach the network", async ({
  page,
}) => {
  // Counts the packets that reach a local UDP socket, which the page below names as its STUN
  // server.
  let heard = 0;
  const stranger = createSocket('udp4', () => (heard += 1)).bind(0, '127.0.0.1');
  // The system picks the port, and `address()` knows it only once the socket is bound.
  await once(stranger, 'listening');
  // Gathering connection candidates would contact the STUN server. The data channel gives the
  // connection something to negotiate, and `setLocalDescription` starts the gathering. The script
  // writes each state into the page, where the test can see that it ran. The nested frame tries to
  // open a connection from a document of its own.
  const source = `<p>Tides</p><script>
    const line = new RTCPeerConnection({
      iceServers: [{ urls: 'stun:127.0.0.1:${stranger.address().port}' }],
    });
    line.onicegatheringstatechange = () => document.body.append(line.iceGatheringState);
    line.createDataChannel('');
    void line.setLocalDescription();
  </script><iframe srcdoc="<script>new RTCPeerConnection().createDataChannel('')</script>"></iframe>`;
  // Keeps the service's real artifact and replaces only its type and content. `btoa` accepts the
  // source because it is plain ASCII.
  await page.route(/\/chat\/artifacts\/[^/]+$/, async (route) => {
    const answer = await route.fetch();
    const { artifact } = (await answer.json()) as { artifact: object };
    const sourceFormat = 'PROFILE_CHAT_ARTIFACT_SOURCE_FORMAT_HTML';
    const written = { ...artifact, name: 'tides.html', mediaType: 'text/html', sourceFormat };
    await route.fulfill({ json: { artifact: written, source, content: btoa(source) } });
  });
  await ask(page, 'Write a page about the tides');
  await page.getByRole('button', { name: /^Open The tides/ }).click();
  await expect(page.frameLocator('iframe').getByText('Tides')).toBeVisible();
  // Checked after “Tides” is visible, because a frame that is still empty would pass too.
  await expect(page.frameLocator('iframe').getByText('gathering')).toBeHidden();
  await page.getByRole('button', { name: 'Run scripts' }).click();
  // “complete” proves that the script ran and gathering has ended. Without this wait, a count of
  // zero could just mean that nothing was tried yet.
  await expect(page.frameLocator('iframe').getByText('complete')).toBeVisible();
  stranger.close();
  expect(heard).toBe(0);
});

test('in a low window, a proposal can be confirmed while the page shows words that were not saved', async ({
  page,
}) => {
  await page.setViewportSize({ width: 1366, height: 641 });
  await page.evaluate(() => {
    const unsaved = { place: { kind: 'goal' }, words: 'Row to the island' };
    localStorage.setItem('vorlane.unsavedWords.1.visit.goal', JSON.stringify(unsaved));
  });
  // Reload, so that the page finds the stored words when it starts.
  await page.reload();
  await expect(page.getByText('What you wrote hasn’t been saved')).toBeVisible();
  await ask(page, 'Remind me to call Agnes tomorrow at 10');
  // Playwright clicks only where the button itself would receive the click, so this fails if the
  // message about unsaved words covers it.
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByRole('button', { name: 'Create event: Call Agnes' })).toBeVisible();
});
