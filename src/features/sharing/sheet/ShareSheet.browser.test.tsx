/*
 * Runs the share dialog in a browser against a controllable service, and checks which link it
 * reuses, creates or ends. Most tests prepare links through `shareApi`, open the dialog and then
 * compare the screen with the requests that the service recorded. Signing in happens once, while
 * the service is reset before each test.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { shareApi } from '#models/shares/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { ToastContext } from '#ui/toast/useToast.ts';
import { ShareSheet } from './ShareSheet.tsx';

/**
 * Each entry is a method with a path, and `toContain` compares whole entries. `POST
 * /shares/…/invite-jobs` therefore doesn't count as `POST /shares`, the call that creates a link.
 */
const requestedCalls = async () => (await service.requests()).map(({ call }) => call);
const link = page.getByRole('textbox', { name: 'Link' });
const copy = page.getByRole('button', { name: 'Copy invitation' });
/**
 * Without `contentMode`, the hooks fall back to `snapshot`.
 */
const open = (momentId: number, about: { contentMode?: 'follow_recording' } = {}) =>
  renderElement(
    <ShareSheet
      open
      onClose={() => {}}
      momentId={momentId}
      title="Tides"
      hasRecording
      {...about}
    />,
  );

/** Creates a link with an invitation text, like a link that the user has already sent. */
async function send(momentId: number) {
  // This object dates from before the text was generated, so rely on its token and not on its
  // `invite_text`.
  const sent = await shareApi.createShare(momentId);
  await shareApi.generateShareInvite(sent.token);
  return sent;
}

beforeAll(async () => {
  storeTokens(await service.signIn());
});
// Links survive a reset: the first test resets after its setup and still expects to find them.
// Tests on the same moment can therefore meet each other's links.
beforeEach(() => service.reset());
afterEach(() => vi.restoreAllMocks());

test('reuses a link only while it works and has the right content mode', async () => {
  const momentId = 2;
  // This is the oldest link, so the dialog finds it only if it reads the list to its end.
  const used = await send(momentId);
  // Revoked links that are newer and fill several pages of the list.
  for (let made = 0; made < 21; made += 1) {
    const { token } = await shareApi.createShare(momentId);
    await shareApi.revokeShare(token);
  }
  // The newest link works but has the other content mode. The first dialog must pass over it, and
  // the second must choose it.
  const live = await shareApi.createShare(momentId, { content_mode: 'follow_recording' });
  // Clears the recorded requests. The setup created 1 + 21 + 1 = 23 links, and any of those calls
  // would fail the check for `POST /shares` below.
  await service.reset();
  open(momentId);
  await expect.element(link).toHaveValue(`${location.origin}/share/${used.token}`);
  expect(await requestedCalls()).not.toContain('POST /shares');
  open(momentId, { contentMode: 'follow_recording' });
  await expect.element(link).toHaveValue(`${location.origin}/share/${live.token}`);
});

test('reuses a link whose invitation text could not be generated', async () => {
  const momentId = 7;
  // Neither this link nor the newer poster has an invitation text, so `findShareToSend` has to
  // load each one and compare its `channel`.
  const sent = await shareApi.createShare(momentId);
  await shareApi.createShare(momentId, { channel: 'poster' });
  await service.reset();
  await service.script('POST /shares/*/invite-jobs', { status: 503 });
  open(momentId);
  await expect.element(link).toHaveValue(`${location.origin}/share/${sent.token}`);
  expect(await requestedCalls()).not.toContain('POST /shares');
});

test('does not reuse the link of a poster, and ends all links together', async () => {
  const momentId = 4;
  const sent = await send(momentId);
  // Ending must reach beyond the link on screen: this one differs in content mode, and the next
  // one belongs to a poster.
  const live = await shareApi.createShare(momentId, { content_mode: 'follow_recording' });
  const card = await shareApi.createShare(momentId, { channel: 'poster' });
  open(momentId);
  await expect.element(link).toHaveValue(`${location.origin}/share/${sent.token}`);
  await page.getByRole('button', { name: 'Stop sharing' }).click();
  const question = page.getByRole('dialog', { name: 'Stop sharing this conversation?' });
  await question.getByRole('button', { name: 'Stop sharing' }).click();
  // Waits for the question to close, because the revocations start only after the click and the
  // checks below would race with them.
  await expect.element(question).not.toBeInTheDocument();
  for (const { token } of [sent, live, card])
    await expect(shareApi.getShare(token)).rejects.toThrow();
});

test('shares the recording only with the link on screen, and with no link after it is turned off', async () => {
  const momentId = 6;
  // This link has no invitation text, because the user can copy a link before its text is generated.
  const earlier = await shareApi.createShare(momentId, { include_recording: true });
  // Newer than `earlier` and with a text, but without the recording. The dialog must still prefer
  // `earlier`, since a shared recording counts first.
  const silent = await send(momentId);
  const card = await shareApi.createShare(momentId, { channel: 'poster' });
  // Asks the service and not the screen, so a switch that only looks changed would fail the test.
  const tokensWithRecording = async () =>
    (await shareApi.listShares(momentId)).items.flatMap(({ token, include_recording }) =>
      include_recording ? token : [],
    );
  open(momentId);
  const recording = page.getByRole('switch');
  await expect.element(recording).toBeChecked();
  await expect.element(link).toHaveValue(`${location.origin}/share/${earlier.token}`);
  expect(await tokensWithRecording()).toEqual([earlier.token]);
  await recording.click();
  await expect.element(recording).not.toBeChecked();
  expect(await tokensWithRecording()).toEqual([]);
  await recording.click();
  await expect.element(recording).toBeChecked();
  // Takes the token from the address on screen: `…/share/abc` split at the slashes ends in `abc`.
  const { value } = link.element() as HTMLInputElement;
  expect(await tokensWithRecording()).toEqual([value.split('/').at(-1)]);
  expect([silent.token, card.token]).not.toContain(value.split('/').at(-1));
});

test('disables copying while it is unknown what the link shows', async () => {
  // Without a generated text, the invitation uses its fallback words, so copying must still be
  // possible.
  await service.script('POST /shares/*/invite-jobs', { status: 503 });
  await shareApi.createShare(4);
  open(4);
  await expect.element(copy).toBeEnabled();
  // The change fails, and so does the reload that follows it. The link therefore stays marked as
  // unsure.
  await service.script('PATCH /shares/*', { status: 503 });
  await service.script('GET /moments/*/shares', { status: 503 });
  const recording = page.getByRole('switch');
  await recording.click();
  // The list is also loaded on opening, but that call comes before the `PATCH`, so only the reload
  // after the failed change can match.
  await expect
    .poll(async () => (await requestedCalls()).join())
    .toMatch(/PATCH.*GET .moments.*shares/);
  await expect.element(page.getByRole('alert')).toBeVisible();
  await expect.element(copy).toBeDisabled();
  // The failed change left the switch off, so this click asks for the recording again. Once that
  // is saved, the mark is cleared.
  await recording.click();
  await expect.element(copy).toBeEnabled();
  await expect.element(recording).toBeChecked();
});

test('allows copying after a change that was saved, although the response was lost', async () => {
  open(5);
  await expect.element(copy).toBeEnabled();
  // The service saves the change but its answer is lost. If saving counts as failed, the reloaded
  // link shows the recording and clears the mark.
  await service.script('PATCH /shares/*', { drop: 'answer' }, 9);
  const recording = page.getByRole('switch');
  await recording.click();
  await expect.element(recording).toBeChecked();
  await expect.element(copy).toBeEnabled();
});

test('neither offers a link that was ended elsewhere nor creates a new one', async () => {
  const momentId = 3;
  const { token } = await send(momentId);
  open(momentId);
  await expect.element(copy).toBeEnabled();
  // The dialog still holds this link as working. It learns of the end only when the switch fails
  // to save and the link is loaded again.
  await shareApi.revokeShare(token);
  await service.reset();
  await page.getByRole('switch').click();
  await expect.element(page.getByText('The links no longer work')).toBeVisible();
  await expect.element(copy).toBeDisabled();
  expect(await requestedCalls()).not.toContain('POST /shares');
});

// The last column is the expected number of toasts. A failed load appears only inside the dialog,
// while a failed creation also shows a toast. The second case needs a moment without a link to
// reuse, or nothing would be created.
test.each([
  ['loaded', 'GET /moments/*/shares', 2, 0],
  ['created', 'POST /shares', 3, 1],
])('shows a link after a retry if it could not be %s', async (_what, call, moment, toasts) => {
  const showToast = vi.fn(() => () => {});
  await service.script(call, { status: 500 });
  renderElement(
    <ToastContext value={showToast}>
      <ShareSheet open onClose={() => {}} momentId={moment} title="Tides" hasRecording />
    </ToastContext>,
  );
  await page.getByRole('button', { name: /^Sharing didn’t work/ }).click();
  await expect.element(copy).toBeEnabled();
  expect(showToast).toHaveBeenCalledTimes(toasts);
});

test('shows an error for an invalid WeChat code, and loads the code again on retry', async () => {
  const body = { mime_type: 'image/png', env_version: 'release' };
  // The request succeeds, but its body has no image data, so the status alone must not count as
  // success.
  await service.script('GET /shares/*/miniprogram-code', { status: 200, body });
  open(2);
  await page.getByRole('button', { name: 'WeChat code' }).click();
  await page.getByRole('button', { name: '小程序码暂时不可用，请重试' }).click();
  await expect.element(page.getByAltText('Code that opens the conversation')).toBeVisible();
});

test('copies an invitation before its text is generated, and cancels the generation when the dialog closes', async () => {
  // Keeps the generation unfinished, so the copied message must contain the fallback words with
  // the title.
  await service.hold('GET /share-invite-jobs/*');
  vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  const sheet = (isOpen: boolean) => (
    <ShareSheet open={isOpen} onClose={() => {}} momentId={1} title="Birds" hasRecording={false} />
  );
  renderElement(sheet(true));
  await copy.click();
  expect(navigator.clipboard.writeText).toHaveBeenCalledWith(
    expect.stringMatching(
      /^A friend has shared a conversation with you:\n“Birds”\nhttp.*\/share\/\w/,
    ),
  );
  // Closing unmounts `Sharing`, which must abort the generation that is still held.
  renderElement(sheet(false));
  await expect
    .poll(async () => (await requestedCalls()).some((call) => call.endsWith(':cancel')))
    .toBe(true);
});
