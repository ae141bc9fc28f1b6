/*
 * Checks that unsent texts outlive a reload, in a real browser with its storage. Each test writes
 * through one store, then creates another, which finds only what the first one left in storage.
 * Threads with a remoteId are found by it, while new threads share one place for each project,
 * whatever their key.
 */
import { beforeEach, expect, test } from 'vitest';
import { service } from '#base/testing/service.ts';
import { resetSession } from '#transport/session/generation.ts';
import { clearTokens, storeTokens } from '#transport/session/tokens.ts';
import { createDraftStore, draftIn } from './drafts.ts';

type Thread = Parameters<typeof draftIn>[1];

/** The drafts as a page finds them that is loaded anew. */
function loadPage() {
  // A new store has no texts in memory, but the storage stays as it was. This stands for a reload.
  const store = createDraftStore();
  return {
    write: store.getState().setDraft,
    send: store.getState().sendDraft,
    forgetSent: store.getState().forgetSent,
    read: (thread: Thread) => draftIn(store.getState(), thread),
  };
}

beforeEach(async () => {
  localStorage.clear();
  sessionStorage.clear();
  storeTokens(await service.signIn());
});

test('an unsent text is found in its thread when the page is loaded again, and only there', () => {
  const first = loadPage();
  first.write({ key: 'a', remoteId: 's1' }, 'In a thread');
  first.write({ key: 'b' }, 'In a new thread');
  first.write({ key: 'c', projectId: 'p' }, 'In a project');
  expect(first.read({ key: 'd' })).toBe('');

  const second = loadPage();
  expect(second.read({ key: 's1', remoteId: 's1' })).toBe('In a thread');
  expect(second.read({ key: 'e' })).toBe('In a new thread');
  expect(second.read({ key: 'f', projectId: 'p' })).toBe('In a project');

  // Even an empty text marks the place as taken, so the words of the earlier page don't come back
  // in the next new thread.
  second.write({ key: 'e' }, '');
  expect(second.read({ key: 'g' })).toBe('');
});

test('a tab keeps its own words when another one writes in the same place', () => {
  loadPage().write({ key: 'a' }, 'Written here');
  // Overwrites only the copy that all tabs share. The key "new " is the place of new threads
  // without a project.
  localStorage.setItem(
    'vorlane.chatDrafts.1.texts',
    JSON.stringify({ 'new ': 'Written in another tab' }),
  );
  const again = loadPage();
  expect(again.read({ key: 'b' })).toBe('Written here');
  again.send({ key: 'b' });
  again.forgetSent({ key: 'b', remoteId: 's1' }, 'Written here');
  // The tab's copy held the sent question and was cleared. The shared copy held other words, so
  // forgetSent left it alone.
  expect(loadPage().read({ key: 'c' })).toBe('Written in another tab');
});

test('a question that never arrived is there again for whoever wrote it, also after their session has ended', async () => {
  const page = loadPage();
  page.write({ key: 'a' }, 'What was said?');
  page.send({ key: 'a' });
  // Sending empties the field but not the storage, which is why the question can return below.
  expect(page.read({ key: 'a' })).toBe('');
  clearTokens();
  resetSession();
  expect(page.read({ key: 'b' })).toBe('');
  storeTokens(await service.signIn('new@example.com'));
  expect(page.read({ key: 'b' })).toBe('');
  // What an earlier page left is read only once, here for the second user, so the first user needs
  // a new session to get their own words.
  resetSession();
  storeTokens(await service.signIn());
  expect(page.read({ key: 'b' })).toBe('What was said?');

  page.send({ key: 'b' });
  page.forgetSent({ key: 'b', remoteId: 's1' }, 'What was said?');
  expect(loadPage().read({ key: 'c' })).toBe('');
});

test('a text that is written on when its thread gets an id leaves nothing in the next new thread', () => {
  const first = loadPage();
  first.write({ key: 'a' }, 'And an');
  // The same key now has a remoteId, so the text moves from the shared place of new threads to
  // "s1".
  first.write({ key: 'a', remoteId: 's1' }, 'And another thing');
  const second = loadPage();
  expect(second.read({ key: 'b' })).toBe('');
  expect(second.read({ key: 's1', remoteId: 's1' })).toBe('And another thing');
  resetSession();
});

test('what is written while a new thread is answered stays with that thread', () => {
  const page = loadPage();
  page.write({ key: 'a' }, 'What is open?');
  page.send({ key: 'a' });
  page.write({ key: 'a' }, 'And who');
  // The field holds a newer text than the sent question, so that text is kept and moves to "s1"
  // instead of being cleared.
  page.forgetSent({ key: 'a', remoteId: 's1' }, 'What is open?');
  const again = loadPage();
  expect(again.read({ key: 's1', remoteId: 's1' })).toBe('And who');
  expect(again.read({ key: 'b' })).toBe('');
});
