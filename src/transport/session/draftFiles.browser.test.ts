/*
 * Checks that files attached to an unsent draft survive, move and vanish together with the id
 * lists that name them. Most tests sign a user in, keep files under a draft name and read them
 * back. The lists sit in web storage and the files in a database, so clearing `sessionStorage`
 * plays the part of a new tab that knows only the device's lists.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { forgetDraftFiles, keepDraftFiles, readDraftFiles } from './draftFiles.ts';
import { accessTokenUserId, storeTokens } from './tokens.ts';
import { hasUnsavedWords, longestAbsenceMs } from './userStorage.ts';

const words = async (draft: string) =>
  Promise.all((await readDraftFiles(draft)).map(async (file) => [file.name, await file.text()]));

// The database isn't emptied here. Files of earlier tests may remain in it, but no list names them
// any more.
beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
});

test('keeps the files of a draft for their user only', async () => {
  const sam = await service.signIn();
  storeTokens(sam);
  const userId = accessTokenUserId()!;
  // The names are out of alphabetical order to show that files come back in the order of the list.
  const files = ['b.txt', 'a.txt'].map((name) => new File([`in ${name}`], name));
  await keepDraftFiles('note', files);
  expect(await words('note')).toEqual([
    ['b.txt', 'in b.txt'],
    ['a.txt', 'in a.txt'],
  ]);
  expect(await words('question')).toEqual([]);

  storeTokens(await service.signIn('maud@example.com'));
  expect(await words('note')).toEqual([]);
  storeTokens(sam);
  // This is the same File object as before, so its id is reused and nothing is written again. The
  // file b.txt leaves the list and is deleted.
  await keepDraftFiles('note', files.slice(1));
  expect(await words('note')).toEqual([['a.txt', 'in a.txt']]);
  // The id list stays behind. Reading skips ids whose file is gone.
  await forgetDraftFiles(userId);
  expect(await words('note')).toEqual([]);
});

test('shows the files of a question in another tab, too, but not those of a note', async () => {
  storeTokens(await service.signIn());
  const userId = accessTokenUserId()!;
  await forgetDraftFiles(userId);
  const file = new File(['in a.txt'], 'a.txt');
  await keepDraftFiles('question', [file]);
  await keepDraftFiles('note', [file], { inTab: true });
  sessionStorage.clear();
  expect(await words('question')).toEqual([['a.txt', 'in a.txt']]);
  expect(await readDraftFiles('note', { inTab: true })).toEqual([]);
  expect(hasUnsavedWords(userId)).toBe(true);

  // The draft moves to another place, and is sent from there.
  const found = await readDraftFiles('question');
  // Reading has remembered the ids of these files, so both drafts now name one stored copy.
  // Emptying the first draft must not delete it.
  await keepDraftFiles('question of a thread', found);
  await keepDraftFiles('question', []);
  expect(await words('question of a thread')).toEqual([['a.txt', 'in a.txt']]);
  await keepDraftFiles('question of a thread', []);
  expect(hasUnsavedWords(userId)).toBe(false);
});

test('the files of a note are still there after the desktop application was closed', async () => {
  storeTokens(await service.signIn());
  vi.stubGlobal('appshell', { platform: 'desktop' });
  onTestFinished(() => void vi.unstubAllGlobals());
  await keepDraftFiles('note', [new File(['in a.txt'], 'a.txt')], { inTab: true });
  sessionStorage.clear();
  expect(await readDraftFiles('note', { inTab: true })).toHaveLength(1);
});

test('sending a question keeps the files that another tab has added to its own question', async () => {
  storeTokens(await service.signIn());
  await keepDraftFiles('question', [new File(['in a.txt'], 'a.txt')]);
  sessionStorage.clear();
  // The query makes the loader create a second instance of the module, which has its own record of
  // the ids that its page knows.
  const address = './draftFiles.ts?other-tab';
  const otherTab: typeof import('./draftFiles.ts') = await import(/* @vite-ignore */ address);
  await otherTab.keepDraftFiles('question', [new File(['in b.txt'], 'b.txt')]);
  sessionStorage.clear();
  // The shared list now names only b.txt, whose id this page has never stored or read, so the list
  // stays.
  await keepDraftFiles('question', []);
  expect(await words('question')).toEqual([['b.txt', 'in b.txt']]);
});

test('keeps a file for as long as its user returns to the draft, even if another user stores files', async () => {
  const sam = await service.signIn();
  storeTokens(sam);
  const [first, second] = ['a.txt', 'b.txt'].map((name) => new File([`in ${name}`], name));
  await keepDraftFiles('question', [first!]);
  // Only `Date` is faked, because database calls may need real timers. The first file is now one
  // second past the limit.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + longestAbsenceMs + 1000 });
  onTestFinished(() => void vi.useRealTimers());
  storeTokens(await service.signIn('maud@example.com'));
  // Storing also cleans up expired files of other users, but Sam's list still names his.
  await keepDraftFiles('question', [new File(['in c.txt'], 'c.txt')]);
  storeTokens(sam);
  expect(await words('question')).toHaveLength(1);
  await keepDraftFiles('question', [first!, second!]);
  expect(await words('question')).toHaveLength(2);
});

test("stores a large file if there is room, and doesn't remove it when the disk gets full", async () => {
  storeTokens(await service.signIn());
  const film = new File([new Uint8Array(120_000_000)], 'film.mp4');
  const note = new File(['in a note'], 'a.txt');
  const names = async () => (await readDraftFiles('note')).map(({ name }) => name);
  const estimate = vi.spyOn(navigator.storage, 'estimate');
  estimate.mockResolvedValue({ quota: 2_000_000_000, usage: 0 });
  await keepDraftFiles('note', [note, film]);
  expect(await names()).toEqual(['a.txt', 'film.mp4']);

  // This leaves 100 MB, too little for the film of 120 MB. A film that is already stored isn't
  // checked again.
  estimate.mockResolvedValue({ quota: 2_000_000_000, usage: 1_900_000_000 });
  await keepDraftFiles('note', [film]);
  expect(await names()).toEqual(['film.mp4']);
  await keepDraftFiles('note', [film, note]);
  expect(await names()).toEqual(['film.mp4', 'a.txt']);
  // Dropping the film deletes its copy, so the next call has to find room for it again and leaves
  // it out.
  await keepDraftFiles('note', [note]);
  await keepDraftFiles('note', [note, film]);
  expect(await names()).toEqual(['a.txt']);
});
