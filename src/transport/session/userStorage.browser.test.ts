import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { lastingToken } from './lastingToken.ts';
import {
  forgetExpiredRecords,
  forgetOwnRecords,
  longestAbsenceMs,
  userRecord,
} from './userStorage.ts';

const parse = (stored: unknown) => stored;
const inTab = true;

beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
});

test('whoever signs out leaves only what waits for their return, and others lose nothing', () => {
  for (const userId of [1, 12]) {
    userRecord('unsavedWords', parse, { userId, part: 'visit.quick' }).write('words');
    userRecord('unsentQuestions', parse, { userId, inTab }).write('question');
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

test('a window that learns late of a sign-out forgets its own words, and none that were written since', () => {
  const texts = userRecord('unsentQuestions', parse, { userId: 1, part: 'texts' });
  const words = userRecord('unsavedWords', parse, { userId: 1, part: 'visit.quick' });
  words.write('Written in this window');
  texts.write('Written in this window');
  localStorage.setItem('vorlane.chatDrafts.1.texts', '"Written elsewhere since"');
  forgetOwnRecords(1, 'window');
  expect([words.read(), texts.read()]).toEqual([undefined, 'Written elsewhere since']);
});

test('words wait for everybody who stays signed in, however long somebody else has the device', () => {
  for (const userId of [1, 2, 3]) {
    userRecord('unsavedWords', parse, { userId, part: 'visit.quick' }).write('words');
    userRecord('unsentQuestions', parse, { userId }).write('words');
  }
  for (const userId of [1, 2]) lastingToken.begin({ token: `of-${userId}`, userId });
  forgetExpiredRecords();
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + longestAbsenceMs + 1000 });
  onTestFinished(() => void vi.useRealTimers());
  forgetExpiredRecords();
  const left = Object.keys(localStorage).filter((key) => /unsavedWords|chatDrafts/.test(key));
  expect(left.toSorted()).toEqual([
    'vorlane.chatDrafts.1',
    'vorlane.chatDrafts.2',
    'vorlane.unsavedWords.1.visit.quick',
    'vorlane.unsavedWords.2.visit.quick',
  ]);
});

test('nothing is kept of nobody', () => {
  userRecord('noteAttempts', parse).write('words');
  expect(sessionStorage).toHaveLength(0);
});
