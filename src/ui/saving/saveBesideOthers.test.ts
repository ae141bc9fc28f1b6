/*
 * Runs `saveBesideOthers` against a service that is kept in memory. `begin` opens the stored page
 * and returns the function that saves a text, while `send` accepts a text only for the current
 * revision and can be made to fail through `loses`. The tests compare the outcomes with the stored
 * lines or the texts sent. This state is shared, so it is reset to revision 1 before each test.
 */
import { beforeEach, expect, test } from 'vitest';
import { ReportedFailure } from '#transport/failures/errors.ts';
import { saveBesideOthers } from './saveBesideOthers.ts';

/** Two lines that two people write: the first is ours. */
interface Page {
  revision: number;
  lines: [ours: string, theirs: string];
}

let stored: Page;
let loses: 'nothing' | 'answer' | 'request' | 'permission';
let sent: string[];

beforeEach(() => {
  stored = { revision: 1, lines: ['a', 'b'] };
  loses = 'nothing';
  sent = [];
});

const begin = () =>
  saveBesideOthers<Page, string>({
    opened: stored,
    changeFor: (_, text) => text,
    async send(text, { revision }) {
      sent.push(text);
      const lost = loses;
      // Only one request fails, so a further attempt can get through.
      loses = 'nothing';
      if (lost === 'request') throw new Error('offline');
      if (lost === 'permission') throw new ReportedFailure('no', {}, 403);
      if (revision !== stored.revision) throw new Error('stale');
      stored = { revision: revision + 1, lines: [text, stored.lines[1]] };
      // Thrown after the page was stored, unlike the failures above: the text has arrived although
      // the caller gets an error.
      if (lost === 'answer') throw new Error('offline');
      return stored;
    },
    readNewer: async ({ revision }) => (stored.revision === revision ? undefined : stored),
    isMadeBy: (text, { lines }) => lines[0] === text,
    // Only a different first line stops the saving. A different second line is no obstacle,
    // because `send` takes that line from the stored page.
    goOnFrom: (newer, { lines }) => (newer.lines[0] === lines[0] ? newer : undefined),
  });

/**
 * Replaces the page instead of changing it, so the object that `begin` has passed as `opened`
 * keeps its old revision and lines.
 */
const writeElsewhere = (...lines: Page['lines']) =>
  (stored = { revision: stored.revision + 1, lines });

test('each save goes on from the one before', async () => {
  const save = begin();
  expect([await save('one'), await save('two')]).toEqual(['saved', 'saved']);
  // Revision 3 shows that both texts were stored, one after the other: from 1 to 2, then to 3.
  expect(stored).toEqual({ revision: 3, lines: ['two', 'b'] });
});

test('a lost answer is no conflict, also when the text has changed since', async () => {
  const save = begin();
  loses = 'answer';
  await save('one');
  expect(await save('two')).toBe('saved');
  expect(stored.lines).toEqual(['two', 'b']);
});

test('whoever may not write is told so', async () => {
  loses = 'permission';
  expect(await begin()('one')).toBe('forbidden');
});

test('a lost request is an error, and the next attempt saves', async () => {
  const save = begin();
  loses = 'request';
  expect([await save('one'), await save('one')]).toEqual(['error', 'saved']);
  expect(sent).toEqual(['one', 'one']);
});

test('what others write elsewhere stays', async () => {
  const save = begin();
  writeElsewhere('a', 'theirs');
  expect(await save('one')).toBe('saved');
  expect(stored.lines).toEqual(['one', 'theirs']);
});

test('the same words changed twice are a conflict, and nothing is overwritten', async () => {
  const save = begin();
  writeElsewhere('theirs', 'b');
  expect(await save('one')).toBe('conflict');
  expect(stored.lines).toEqual(['theirs', 'b']);
});
