import { expect, test } from 'vitest';
import { nameOfSubject } from './nameOfSubject.ts';

test.each([
  ['self', 'Speaker 1', 'Nora'],
  ['self', '', 'Nora'],
  ['self', 'Dr. Lang', 'Dr. Lang'],
  ['other', 'Nora', 'Speaker 1'],
  ['other', 'Dr. Lang', 'Dr. Lang'],
] as const)('who is said to be "%s" and called "%s" is called "%s"', (subject, name, expected) => {
  expect(nameOfSubject(subject, name, 'Speaker 1', 'Nora')).toBe(expected);
});
