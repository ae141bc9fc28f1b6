/*
 * Checks three-way merging of section versions: `before` is the common base, and `mine` and
 * `theirs` were both made from it. Small builders wrap entries in the member of their template
 * kind, so each case shows just the texts that differ. One table compares the merged section, the
 * other expects undefined for a conflict, and a test between them covers the full text that is
 * written again from merged groups.
 */
import { expect, test } from 'vitest';
import { mergeTemplates } from './mergeTemplates.ts';

const notes = (fullContent: string) => ({ fullContentTemplate: { fullContent } });
/**
 * `more` is spread last, so a case can replace the summary. A summary that stays "as it was" in
 * one version lets the other version's summary win.
 */
const point = (title: string, more = {}) => ({ title, summary: 'as it was', ...more });
/**
 * `taskId` is one of the `entryIds`, so two tasks with different ids in the same place are a
 * conflict and aren't merged member by member.
 */
const task = (taskId: string, more = {}) => ({ taskId, title: taskId, ...more });
const tasks = (...all: object[]) => ({ todoTemplate: { tasks: all } });
const risks = (...items: object[]) => ({ risksIssuesTemplate: { items } });
const questions = (...all: object[]) => ({ questionsTemplate: { questions: all } });
const chapter = (title: string, ...keyPoints: string[]) => ({
  chaptersTemplate: { chapters: [{ title, keyPoints }] },
});
const topics = (...all: object[]) => ({ topicsTemplate: { topics: all } });

// Lists of equal length are merged by index, and records by member. With the titles "a", "mine",
// "a" and the summaries "as it was", "as it was", "theirs", each member has changed on one side,
// so the result takes "mine" and "theirs". A member that one side has dropped, such as
// `annotatedTitle`, stays dropped if the other side left it alone.
test.each([
  [
    'changes to different texts of one item',
    topics(point('a', { annotatedTitle: 'a' })),
    topics(point('mine')),
    topics(point('a', { annotatedTitle: 'a', summary: 'theirs' })),
    topics(point('mine', { summary: 'theirs' })),
  ],
  [
    'a corrected question with its corrected answer',
    questions({ question: 'a', answered: { answer: 'b' } }),
    questions({ question: 'mine', answered: { answer: 'b' } }),
    questions({ question: 'a', answered: { answer: 'theirs' } }),
    questions({ question: 'mine', answered: { answer: 'theirs' } }),
  ],
  [
    'a renamed chapter with one of its key points',
    chapter('a', 'b', 'c'),
    chapter('mine', 'b', 'c'),
    chapter('a', 'theirs', 'c'),
    chapter('mine', 'theirs', 'c'),
  ],
  [
    'changes to different items',
    topics(point('a'), point('b'), point('c')),
    topics(point('mine'), point('b'), point('mine')),
    topics(point('a'), point('theirs'), point('c')),
    topics(point('mine'), point('theirs'), point('mine')),
  ],
  [
    'a ticked task with the corrected text of another task',
    tasks(task('a'), task('b')),
    tasks(task('a', { status: 'COMPLETED' }), task('b')),
    tasks(task('a'), task('b', { content: 'theirs' })),
    tasks(task('a', { status: 'COMPLETED' }), task('b', { content: 'theirs' })),
  ],
  [
    'a task that was corrected on the page with its new date from the form',
    tasks(task('a', { content: 'a' })),
    tasks(task('a', { dueDate: 'mine' })),
    tasks(task('a', { title: 'theirs', content: 'theirs' })),
    tasks(task('a', { title: 'theirs', dueDate: 'mine' })),
  ],
  [
    'an undone change with a later change, and keeps the latest revision',
    { revision: '2', ...topics(point('mine')) },
    { revision: '1', ...topics(point('a')) },
    { revision: '3', ...topics(point('mine', { summary: 'theirs' })) },
    { revision: '3', ...topics(point('a', { summary: 'theirs' })) },
  ],
])('merges %s', (_, before, mine, theirs, both) =>
  expect(mergeTemplates(before, mine, theirs)).toEqual(both),
);

// Both sides change `fullContent` here, which would be a conflict for a text without groups.
// Because the outline has sections, the merge drops the derived text and writes it again from the
// merged items, so "a b" becomes a heading with two list lines.
test('rebuilds the full text of an outline from the items that two people have changed', () => {
  const outline = (fullContent: string, ...texts: string[]) => ({
    fullContentTemplate: {
      fullContent,
      sections: [{ title: 'One', items: texts.map((text) => ({ text })) }],
    },
  });
  const before = outline('a b', 'a', 'b');
  expect(
    mergeTemplates(before, outline('mine b', 'mine', 'b'), outline('a theirs', 'a', 'theirs')),
  ).toEqual(outline('## One\n\n- mine\n- theirs', 'mine', 'theirs'));
});

// Entries are matched by their place, so a different id or list length means that the same index
// may hold another entry. In the risk case the id is all that `theirs` changes, and that alone is
// enough. Notes without groups are compared as one text, so changes to different lines still
// conflict.
test.each([
  ['the same text', topics(point('a')), topics(point('mine')), topics(point('theirs'))],
  [
    'a task that one of them has replaced',
    tasks(task('a')),
    tasks(task('a', { dueDate: 'mine' })),
    tasks(task('b')),
  ],
  [
    'a risk that one of them has replaced',
    risks({ riskIssueId: 'a' }),
    risks({ riskIssueId: 'a', severity: 'HIGH' }),
    risks({ riskIssueId: 'b' }),
  ],
  [
    'a list to which one of them has added an item',
    topics(point('a')),
    topics(point('mine')),
    topics(point('a'), point('theirs')),
  ],
  ['a text that one of them has deleted', topics(point('a')), topics(point('mine')), topics()],
  ['different lines of a text', notes('a\nb'), notes('mine\nb'), notes('a\ntheirs')],
])('finds a conflict if two people have changed %s', (_, before, mine, theirs) =>
  expect(mergeTemplates(before, mine, theirs)).toBeUndefined(),
);
