/*
 * Checks which records and tokens go when a user signs out, both directly and at a tab's next
 * start. Users 1 and 12 appear together because the keys of 12 begin with those of 1, so a plain
 * prefix match would delete too much.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { windowToken, windowUser } from './refreshTokens.ts';
import { sessionEnd } from './sessionEnd.ts';
import { deleteOwnRecords, deleteRecordsOfSignedOutUsers, userRecord } from './userStorage.ts';

const parse = (stored: unknown) => stored;

// The tests share both storages, so leftovers would change the key lists and the count.
beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
});

test("a sign-out removes the user's data except what is kept for their return, and nothing of other users", () => {
  for (const userId of [1, 12]) {
    userRecord('unsavedWords', parse, { userId, part: 'visit.quick' }).write('words');
    userRecord('unsentQuestions', parse, { userId }).write('question');
    userRecord('ownRecordings', parse, { userId }).write(['Secret project']);
    userRecord('projectLinks', parse, { userId }).write(['to be filed']);
  }
  deleteOwnRecords(1);
  // The pattern spans the first to the last colon, so the service between them is left out and the
  // user's id follows directly.
  const left = (storage: Storage) => Object.keys(storage).map((key) => key.replace(/:.*:/, ':'));
  expect(left(localStorage).toSorted()).toEqual([
    'vorlane.own-recordings.v1:12',
    'vorlane.recording-project-links.v1:1',
    'vorlane.recording-project-links.v1:12',
    'vorlane.unsavedWords.12.visit.quick',
  ]);
  expect(left(sessionStorage)).toEqual(['vorlane.chatDrafts.12']);
});

test('on a phone, all tabs share their notes, because the system may close any tab', () => {
  // Has to come before `userRecord`, which chooses the storage as it creates the record.
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone');
  onTestFinished(() => void vi.restoreAllMocks());
  const note = userRecord('noteDraft', parse, { userId: 1 });
  note.write('Call Agnes');
  // If the note were in the tab's own storage, this would erase it.
  sessionStorage.clear();
  expect(note.read()).toBe('Call Agnes');
  deleteOwnRecords(1);
  expect(note.read()).toBeUndefined();
});

test('a tab that showed another site during a sign-out removes the drafts of this user at its next start', () => {
  const notes = [1, 12].map((userId) => userRecord('noteDraft', parse, { userId }));
  for (const note of notes) note.write('Confidential');
  // Writes only the mark of the sign-out, as this tab has deleted nothing yet.
  sessionEnd(1).write('signedOut');
  deleteRecordsOfSignedOutUsers();
  expect(notes.map((note) => note.read())).toEqual([undefined, 'Confidential']);
});

test('a tab that showed another site during a sign-out loses its refresh token, but only if it belongs to this user', () => {
  windowUser.write('12');
  windowToken.write('token');
  sessionEnd(1).write('signedOut');
  // The window belongs to user 12 and only user 1 is marked, so the token stays.
  deleteRecordsOfSignedOutUsers();
  expect(windowToken.read()).toBe('token');
  sessionEnd(12).write('signedOut');
  deleteRecordsOfSignedOutUsers();
  expect(windowToken.read()).toBeUndefined();
});

test('stores nothing without a user', () => {
  // No test here stores an access token, so `userText` finds no current user and returns a text
  // that ignores writes.
  userRecord('noteAttempts', parse).write('words');
  expect(sessionStorage).toHaveLength(0);
});
