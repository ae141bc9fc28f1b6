/*
 * Checks each rule alone: filtering both lists together must return exactly the covered paths.
 */
import { expect, test } from 'vitest';
import { ignoreMatcher } from './ignoreMatcher.ts';

// For `a*b*bc`, the name `abc` fails: the middle `b` ends at position 2, and `bc` would need two
// more of its three characters.
test.each([
  ['Old offers/', ['Old offers/barn.md', 'a/Old offers/b/c.md', 'Old offers'], ['Old offers 2/a']],
  ['*.log', ['run.log', 'a/run.log', 'a.log/b'], ['run.log.md', 'log']],
  ['a*b*bc', ['abbc', 'a-b-b-bc'], ['abc', 'ab/bc']],
  ['a/*', ['a/b', 'x/a/b/c'], ['a', 'x/a']],
  ['Priv\u00E9', ['Prive\u0301/diary.md'], ['Prive']],
  ['secrets/', ['Secrets/a', 'b/SECRETS'], ['secret/a']],
  ['\\private\\notes\\', ['private/notes/a', 'b/Private/notes'], ['private/a', 'notes/a']],
  ['', [], ['a']],
  ['\\', [], ['a']],
])('the rule "%s" covers %j, but not %j', (rule, covered, others) => {
  expect([...covered, ...others].filter(ignoreMatcher([rule]))).toEqual(covered);
});
