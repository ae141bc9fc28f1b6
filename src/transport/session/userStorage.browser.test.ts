import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { lastingToken } from './lastingToken.ts';
import {
  forgetExpiredRecords,
  forgetOwnRecords,
  longestAbsenceMs,
  userRecord,
} from './userStorage.ts';

const parse = (stored: unknown) => stored;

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
  forgetOwnRecords(1);
  const left = (storage: Storage) => Object.keys(storage).map((key) => key.replace(/:.*:/, ':'));
  expect(left(localStorage).toSorted()).toEqual([
    'vorlane.own-recordings.v1:12',
    'vorlane.recording-project-links.v1:1',
    'vorlane.recording-project-links.v1:12',
    'vorlane.unsavedWords.12.visit.quick',
  ]);
  expect(left(sessionStorage)).toEqual(['vorlane.chatDrafts.12']);
});

test('on a phone, tabs keep their notes apart, and a new tab finds the note of a lost one', () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone');
  onTestFinished(() => void vi.restoreAllMocks());
  const note = userRecord('noteDraft', parse, { userId: 1 });
  function inOtherTab(work: () => void): void {
    const own = { ...sessionStorage };
    sessionStorage.clear();
    work();
    sessionStorage.clear();
    Object.assign(sessionStorage, own);
  }
  expect(note.read()).toBeUndefined();
  inOtherTab(() => note.write('Buy bread'));
  expect(note.read()).toBeUndefined();
  note.write('Call Agnes');
  inOtherTab(() => {
    note.write('Buy milk');
    note.remove();
  });
  expect(note.read()).toBe('Call Agnes');
  note.write('Call Agnes about the mill');
  inOtherTab(() => expect(note.read()).toBe('Call Agnes about the mill'));
  note.remove();
  expect(note.read()).toBeUndefined();
  inOtherTab(() => expect(note.read()).toBeUndefined());
});

test('a window that learns late of a sign-out removes only the texts that it has written itself', () => {
  const texts = userRecord('unsavedWords', parse, { userId: 1, part: 'visit.title' });
  const words = userRecord('unsavedWords', parse, { userId: 1, part: 'visit.quick' });
  words.write('Written in this window');
  texts.write('Written in this window');
  localStorage.setItem('vorlane.unsavedWords.1.visit.title', '"Written elsewhere since"');
  forgetOwnRecords(1, 'window');
  expect([words.read(), texts.read()]).toEqual([undefined, 'Written elsewhere since']);
});

test('keeps the texts of users who stay signed in, even if another user uses the device for a long time', () => {
  for (const userId of [1, 2, 3])
    userRecord('unsavedWords', parse, { userId, part: 'visit.quick' }).write('words');
  for (const userId of [1, 2]) lastingToken.begin({ token: `of-${userId}`, userId });
  forgetExpiredRecords();
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + longestAbsenceMs + 1000 });
  onTestFinished(() => void vi.useRealTimers());
  forgetExpiredRecords();
  const left = Object.keys(localStorage).filter((key) => key.includes('unsavedWords'));
  expect(left.toSorted()).toEqual([
    'vorlane.unsavedWords.1.visit.quick',
    'vorlane.unsavedWords.2.visit.quick',
  ]);
});

test('stores nothing without a user', () => {
  userRecord('noteAttempts', parse).write('words');
  expect(sessionStorage).toHaveLength(0);
});
