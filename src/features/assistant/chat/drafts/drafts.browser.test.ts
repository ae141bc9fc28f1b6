/*
 * Plays through reloads, other tabs and changes of user by creating several chat stores over the
 * same browser storage. What one page writes stays in that storage, and a later `loadPage()` must
 * hand it to the first thread that opens at the same place. Thread keys can differ between the
 * pages, since the place comes from the thread id or the project. Clearing `sessionStorage`
 * between two pages makes the second one act as another tab.
 */
import { beforeEach, expect, test } from 'vitest';
import { service } from '#base/testing/service.ts';
import { resetSession } from '#transport/session/generation.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { clearTokens, storeTokens } from '#transport/session/tokens.ts';
import { firstChatState } from '../chatState.ts';
import type { Draft } from './draft.ts';
import { type ChatThread, newChatThread } from '../threads/thread.ts';
import { threadsIn } from '../threads/threads.ts';

/**
 * The `key` finds the thread within one page, while `threadId` and `projectId` decide where its
 * draft is stored.
 */
type Place = Partial<ChatThread> & { key: string };

/**
 * Creates a store as empty as that of a reloaded page, and returns functions that act like its user and the service.
 */
function loadPage() {
  const page = createSessionStore(firstChatState, (set, get, signal) => {
    const { change, changeDraft, find, restoreDraft, setThreadId } = threadsIn(set, get, signal);
    return { change, changeDraft, find, restoreDraft, setThreadId };
  });
  const { change, changeDraft, restoreDraft, setThreadId } = page.getState();
  function open(place: Place): void {
    const { threads, find } = page.getState();
    // A thread that is already open stays as it is, so later calls with the same key work on it
    // and don't claim a stored draft again.
    if (find(place.key)) return;
    // The thread must be in the list before `restoreDraft` looks for its key. Nothing waits for
    // the promise: the text has to arrive at once, because `read` returns it in the same step.
    page.setState({ threads: [...threads, { ...newChatThread(), ...place }] });
    void restoreDraft(place.key);
  }
  return {
    write(place: Place, text: string) {
      open(place);
      changeDraft(place.key, { text });
    },
    refer: (key: string, references: Partial<Draft>) => changeDraft(key, references),
    draft: (key: string) => page.getState().find(key)!.draft,
    // Puts the thread into the state between sending and receipt: the text field is empty, but
    // `unreceivedText` keeps the question among the unsent texts.
    send: (key: string) =>
      change(key, ({ draft }) => ({
        draft: { ...draft, text: '' },
        unreceivedText: draft.text,
      })),
    /** The service has received the question and created a thread. */
    arrive(key: string, threadId: string) {
      // For a new thread, `placeOf` now returns the thread id instead of `new `, so its draft has
      // to move to another place.
      setThreadId(key, threadId);
      change(key, { unreceivedText: undefined });
    },
    /** The thread was deleted on another device. */
    lose: (key: string) => change(key, { threadId: undefined }),
    read(place: Place) {
      open(place);
      return page.getState().find(place.key)!.draft.text;
    },
  };
}

beforeEach(async () => {
  localStorage.clear();
  sessionStorage.clear();
  storeTokens(await service.signIn());
});

test('restores an unsent text after a reload, but only in its own thread', () => {
  const first = loadPage();
  first.write({ key: 'a', threadId: 's1' }, 'In a thread');
  first.write({ key: 'b' }, 'In a new thread');
  first.write({ key: 'c', projectId: 'p' }, 'In a project');
  // Shares the place `new ` with `b`, but this page read the stored drafts before `b` was written,
  // so there is nothing to claim.
  expect(first.read({ key: 'd' })).toBe('');

  const second = loadPage();
  expect(second.read({ key: 's1', threadId: 's1' })).toBe('In a thread');
  expect(second.read({ key: 'e' })).toBe('In a new thread');
  expect(second.read({ key: 'f', projectId: 'p' })).toBe('In a project');

  second.write({ key: 'e' }, '');
  expect(loadPage().read({ key: 'g' })).toBe('');
});

test('restores the attachments of an unsent question, but not with a text from another window', () => {
  const about = { moments: [{ id: 7, title: 'Budget' }], skill: 'minutes' };
  const first = loadPage();
  first.write({ key: 'a' }, 'What was said');
  first.refer('a', about);
  // The references are stored with a copy of the text in `words`. If this second change left
  // `words` at 'What was said', the next page would drop the moment and the skill.
  first.write({ key: 'a' }, 'What was said there?');
  const again = loadPage();
  again.read({ key: 'b' });
  expect(again.draft('b')).toMatchObject({ text: 'What was said there?', ...about });

  sessionStorage.clear();
  // Replaces only the shared texts. The stored references still belong to 'What was said there?',
  // so they must not appear beside 'Elsewhere'.
  localStorage.setItem('vorlane.chatDrafts.1.texts', JSON.stringify({ 'new ': 'Elsewhere' }));
  const other = loadPage();
  other.read({ key: 'c' });
  expect(other.draft('c')).toMatchObject({ text: 'Elsewhere', moments: [], skill: undefined });
});

test('prefers the text of its own tab to that of another tab', () => {
  loadPage().write({ key: 'a' }, 'Written here');
  localStorage.setItem(
    'vorlane.chatDrafts.1.texts',
    JSON.stringify({ 'new ': 'Written in another tab' }),
  );
  const again = loadPage();
  expect(again.read({ key: 'b' })).toBe('Written here');
  // Sending clears a stored text only if it equals the one this page knew. 'Written here' goes,
  // while the different text in the shared record stays for the next page.
  again.send('b');
  again.arrive('b', 's1');
  expect(loadPage().read({ key: 'c' })).toBe('Written in another tab');
});

test('restores a lost question only for the user who wrote it, also after the session has ended', async () => {
  const page = loadPage();
  page.write({ key: 'a' }, 'What was said?');
  page.send('a');
  expect(page.read({ key: 'a' })).toBe('');
  clearTokens();
  resetSession();
  expect(page.read({ key: 'b' })).toBe('');
  storeTokens(await service.signIn('new@example.com'));
  expect(page.read({ key: 'c' })).toBe('');
  // Thread `b` was opened above without a user. The reset has to drop it, or `open` would find it
  // and not claim the draft again.
  resetSession();
  storeTokens(await service.signIn());
  expect(page.read({ key: 'b' })).toBe('What was said?');

  page.send('b');
  page.arrive('b', 's1');
  expect(loadPage().read({ key: 'c' })).toBe('');
});

test('keeps text that is written during the first answer in the new thread', () => {
  const page = loadPage();
  page.write({ key: 'a' }, 'What is open?');
  page.send('a');
  page.write({ key: 'a' }, 'And who');
  // Until now both texts were stored at `new `. The question is received, so only 'And who' may
  // move on to `s1`, and `new ` must end up empty.
  page.arrive('a', 's1');
  page.write({ key: 'a' }, 'And who does it?');
  const again = loadPage();
  expect(again.read({ key: 's1', threadId: 's1' })).toBe('And who does it?');
  expect(again.read({ key: 'b' })).toBe('');
});

test('restores a lost question together with the next one', () => {
  const page = loadPage();
  page.write({ key: 'a' }, 'What is open?');
  page.send('a');
  page.write({ key: 'a' }, 'And who');
  sessionStorage.clear();
  expect(loadPage().read({ key: 'b' })).toBe('What is open?\n\nAnd who');
});

test('restores a lost question without the moments that were attached after it was sent', () => {
  const page = loadPage();
  page.write({ key: 'a' }, 'What is open?');
  page.send('a');
  // With an empty text field, the moment belongs to the next question, so `unsentDraft` leaves it
  // out.
  page.refer('a', { moments: [{ id: 7, title: 'Budget' }] });
  const again = loadPage();
  again.read({ key: 'b' });
  expect(again.draft('b')).toMatchObject({ text: 'What is open?', moments: [] });
});

test('does not restore a question that another tab has sent since the page was loaded', () => {
  const thread = { key: 's1', threadId: 's1' };
  const first = loadPage();
  first.write(thread, 'Birch or oak?');
  sessionStorage.clear();
  const second = loadPage();
  // Opening any thread makes the second page read all stored drafts, including the one at `s1`. It
  // therefore holds an outdated copy when the first page sends, and must check the storage again
  // before showing it.
  second.read({ key: 'a' });
  first.send('s1');
  first.arrive('s1', 's1');
  expect(second.read(thread)).toBe('');
});

test('adds the text of a deleted thread to a stored text that no page has shown yet', () => {
  loadPage().write({ key: 'a' }, 'Birch or oak?');
  const page = loadPage();
  // This page has read 'Birch or oak?' but opened no new thread to claim it. When `s1` loses its
  // id, its text falls to the same place `new ` and must be joined to the earlier one, not replace
  // it.
  page.write({ key: 's1', threadId: 's1' }, 'And the neap');
  // The thread was deleted on another device.
  page.lose('s1');
  expect(loadPage().read({ key: 'b' })).toBe('Birch or oak?\n\nAnd the neap');
});
