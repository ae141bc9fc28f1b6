/*
 * Checks in tables how a speaker's name follows the choice of "self" or "other", and which new
 * names can still be the user's own. The generated name "Speaker 1" stands for a speaker without a
 * name.
 */
import { expect, test } from 'vitest';
import { isOwnName, nameOfSubject } from './nameOfSubject.ts';

test.each([
  ['self', 'Speaker 1', 'Nora'],
  ['self', '', 'Nora'],
  ['self', 'Dr. Lang', 'Dr. Lang'],
  ['other', 'Nora', 'Speaker 1'],
  ['other', 'Dr. Lang', 'Dr. Lang'],
] as const)('for the subject "%s" and the name "%s", returns "%s"', (subject, name, expected) => {
  expect(nameOfSubject(subject, name, 'Speaker 1', 'Nora')).toBe(expected);
});

// In the last row, "kyleolsen" would contain "leo", but "kyle olsen" doesn't. "Speaker 2" passes
// because a generated name rules nobody out.
test.each([
  ['Samuel', 'Sam', '', true],
  ['Sam', 'Speaker 1', 'sam lang', true],
  ['Speaker 2', 'Sam', 'Sam', true],
  ['Anna', 'Speaker 1', '', true],
  ['Anna', 'Sam', '', false],
  ['Anna', 'Speaker 1', 'Sam', false],
  ['José', 'Jose', '', true],
  ['山田 太郎', '山田太郎', '', true],
  ['Jean-Marc', 'Speaker 1', 'jean marc', true],
  ['Jean-Marc', 'Speaker 1', 'Jean Marc Dupont', true],
  ['Leo', 'Speaker 1', 'Kyle Olsen', false],
])('"%s", renamed from "%s", can be the user "%s": %s', (name, nameBefore, ownName, isOwn) => {
  expect(isOwnName(name, nameBefore, ownName)).toBe(isOwn);
});
