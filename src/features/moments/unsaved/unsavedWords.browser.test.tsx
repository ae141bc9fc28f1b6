/*
 * Checks in a real browser what happens to words that were stored on the device but perhaps never
 * saved. Most tests write a draft, call `endVisit` so that it counts as left behind, and call
 * `start` to mount the hook that looks for such drafts. The outcome shows in two places: the Copy
 * button of the notice, and the keys that remain in `localStorage`. All tests share one signed-in
 * user and one moment.
 */
import { service } from '#base/testing/service.ts';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { type WordsPlace, storedDraft } from '#ui/saving/storedDraft.ts';
import { resetSession } from '#transport/session/generation.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { pendingSummaries } from '#models/moments/pendingSummaries.ts';
import { momentsApi } from '#models/moments/api.ts';
import { readNoteDraft, writeNoteDraft } from '../compose/noteDrafts.ts';
import { saveNote } from '../compose/pendingNotes.ts';
import { transcriptsApi } from '#models/transcripts/api.ts';
import { useUnsavedWords } from './useUnsavedWords.ts';

let userId: number;
let momentId: number;
beforeAll(async () => {
  storeTokens(await service.signIn());
  // The id is read from the access token, so the tokens must be stored first.
  userId = accessTokenUserId()!;
  const { moments } = await momentsApi.listMoments();
  momentId = moments.find(({ title }) => title === 'Evening class: how tides work')!.id;
});
// Drafts live in both storages, so a leftover from one test could be offered in the next.
beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
});

const left = () => Object.keys(localStorage).filter((key) => key.includes('unsavedWords'));

/** Ends the session, as if the page had been closed. */
async function endVisit(): Promise<void> {
  resetSession();
  // Locks are released asynchronously, so wait until none is held before the next visit begins.
  await expect.poll(async () => (await navigator.locks.query()).held).toEqual([]);
}

function write(place: WordsPlace, words: string): void {
  const onDevice = storedDraft(place);
  // `note` takes a function that returns the words. `writeNow` stores them without waiting for the
  // page to be hidden.
  onDevice.note(() => words);
  onDevice.writeNow();
}

function Start() {
  useUnsavedWords(userId);
  return null;
}
/**
 * The random key mounts a new provider and a new `Start` on each call. The hook's effect depends
 * only on the user id, so a mere rerender wouldn't look for drafts again.
 */
const start = () =>
  renderElement(
    <ToastProvider key={Math.random()}>
      <Start />
    </ToastProvider>,
  );
const copy = page.getByRole('button', { name: 'Copy' });
const discard = page.getByRole('button', { name: 'Discard' });

test('offers unsaved text to the user, and deletes text that has already been saved', async () => {
  const { segments } = (await transcriptsApi.getMomentTranscript(momentId))!;
  write({ kind: 'transcript', momentId }, segments[0]!.text);
  write({ kind: 'transcript', momentId }, `${segments[0]!.text}\nTyped last`);
  localStorage.setItem(`vorlane.unsavedWords.${userId}.earlier.damaged`, '{}');
  await endVisit();
  // Written after `endVisit`, so it belongs to the current visit and must be neither offered nor
  // deleted.
  write({ kind: 'transcript', momentId }, 'Typed in a window that is still open');
  start();
  const copied = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  await copy.click();
  // Only the missing words are copied, not the segment text that the service already has.
  expect(copied.mock.calls).toEqual([['Typed last']]);
  // The fully saved draft is gone. The partly saved one, the damaged entry and the open window's
  // draft remain, and Discard then removes only the first of these.
  expect(left()).toHaveLength(3);
  await discard.click();
  await expect.element(copy).not.toBeInTheDocument();
  expect(left()).toHaveLength(2);
});

test('shows the notice again on the next visit if the user has only closed it', async () => {
  write({ kind: 'transcript', momentId }, 'Typed last');
  await endVisit();
  start();
  await page.getByRole('button', { name: 'Close' }).click();
  await expect.element(copy).not.toBeInTheDocument();
  // Ending the visit also resets the session, which clears the set of texts already offered.
  // Otherwise the same words would be skipped.
  await endVisit();
  start();
  await expect.element(copy).toBeVisible();
});

test('saves the text automatically if nobody has edited the transcript since', async () => {
  const { segments, revision } = (await transcriptsApi.getMomentTranscript(momentId))!;
  const { segment_id: segmentId } = segments[1]!;
  // The draft carries the current revision, which is what allows the hook to write it to the
  // transcript. Drafts without a revision are only compared.
  write({ kind: 'transcript', momentId, segmentId, revision }, 'Typed without a network');
  await endVisit();
  start();
  const text = async () => (await transcriptsApi.getMomentTranscript(momentId))!.segments[1]!.text;
  await expect.poll(text).toBe('Typed without a network');
  await expect.poll(left).toEqual([]);
  await expect.element(copy).not.toBeInTheDocument();
});

test('does not treat a correction as saved because another line has the same text', async () => {
  const { segments } = (await transcriptsApi.getMomentTranscript(momentId))!;
  const [{ segment_id: segmentId }, other] = segments as [
    (typeof segments)[0],
    (typeof segments)[0],
  ];
  // With a segment id, the words are compared with that segment alone, so the equal text in the
  // second segment doesn't count.
  write({ kind: 'transcript', momentId, segmentId }, other.text);
  await endVisit();
  start();
  await expect.element(copy).toBeVisible();
});

test('stores the latest text when the page is closed', () => {
  const onDevice = storedDraft({ kind: 'transcript', momentId });
  onDevice.note(() => 'Typed last');
  window.dispatchEvent(new Event('pagehide'));
  expect(left()).toHaveLength(1);
  // Empty words delete the stored entry instead of storing an empty one.
  onDevice.note(() => '');
  window.dispatchEvent(new Event('pagehide'));
  expect(left()).toEqual([]);
});

test('keeps the text while the service cannot be reached', async () => {
  write({ kind: 'transcript', momentId }, 'Typed on a train');
  await endVisit();
  // Forget the requests of earlier tests, so that the next one is the one that fails.
  await service.reset();
  await service.script('GET /moments/*/transcript', { status: 503 }, 20);
  start();
  // Wait until the first start has sent its request. An earlier reset could remove the scripted
  // failure before it was met.
  await expect.poll(async () => (await service.requests()).length).toBeGreaterThan(0);
  await service.reset();
  start();
  await expect.element(copy).toBeVisible();
});

test('continues a note in its own tab, and offers the text after the tab was closed', async () => {
  const owner = String(userId);
  writeNoteDraft(owner, { title: 'Shopping', markdown: 'Milk\n\nEggs' });
  await endVisit();
  const changed = { ...readNoteDraft(owner)!, markdown: 'Milk\n\nTen eggs' };
  writeNoteDraft(owner, changed);
  start();
  // The old draft is removed because the restored note contained its words, although "Eggs" has
  // since become "Ten eggs". The changed note stays on the device.
  await expect.poll(left).toHaveLength(1);
  expect(readNoteDraft(owner)).toMatchObject(changed);
  await expect.element(copy).not.toBeInTheDocument();

  await endVisit();
  // Session storage ends with its tab, so clearing it stands for closing the tab.
  sessionStorage.clear();
  start();
  await expect.element(copy).toBeVisible();
});

test('does not offer a note that has been saved, either before its page was closed or since', async () => {
  const sentAt = Date.now();
  const { id } = await momentsApi.createMoment({
    title: 'Shopping',
    occurred_at: new Date(sentAt).toISOString(),
    sources: [{ type: 'text', text: 'Milk\n\nEggs' }],
  });
  write({ kind: 'sentNote', sentAt }, 'Shopping\n\nMilk\n\nEggs');
  // Moments count from one hour before `sentAt`. This draft is dated two hours after the note was
  // created, so its search starts one hour too late to find that note, and "Milk" is offered
  // although the note contains it.
  write({ kind: 'sentNote', sentAt: sentAt + 2 * 60 * 60 * 1000 }, 'Milk');
  writeNoteDraft(String(userId), { title: '', markdown: 'Oars' });
  await endVisit();
  // The user saves the restored draft before the page has looked for unsaved text.
  writeNoteDraft(String(userId), { title: '', markdown: '' });
  await saveNote({ title: '', markdown: 'Oars' }, async () => true, vi.fn());
  start();
  await expect.element(copy).toBeVisible();
  expect(left().map((key) => localStorage[key])).toEqual([expect.stringContaining('"Milk"')]);
  // The page was closed before it could request the summary.
  expect(pendingSummaries()).toEqual([id]);
});

test('deletes the text when its user signs out, and no text of other users', async () => {
  write({ kind: 'transcript', momentId }, 'Mine');
  localStorage.setItem(`vorlane.voiceprint-flow.${userId}.recording.new`, '{}');
  localStorage.setItem('vorlane.unsavedWords.7.visit.quick', '{}');
  const typing = storedDraft({ kind: 'transcript', momentId });
  typing.note(() => 'Typed last');
  await useAuthStore.getState().signOut();
  // Words noted before signing out must not be stored again by a late write.
  typing.writeNow();
  // Unlike `left`, this also finds the voiceprint entry, which must disappear too.
  const waiting = () => Object.keys(localStorage).filter((key) => /Words|voiceprint/.test(key));
  expect(waiting()).toEqual(['vorlane.unsavedWords.7.visit.quick']);
});
