import { expect, test } from 'vitest';
import { mergeDescriptions } from './mergeDescriptions.ts';

const guests = (...names: string[]) =>
  `---\nvorlane:\n  version: 1\n  participants:\n${names.map((name) => `    - name: ${name}\n`).join('')}---\n`;

test.each([
  [
    'a guest and the text',
    guests('Ann', 'Bea') + 'Hi',
    guests('Ann') + 'Hello',
    guests('Ann', 'Bea') + 'Hello',
  ],
  [
    'a guest each',
    guests('Ann', 'Bea') + 'Hi',
    guests('Cid', 'Ann') + 'Hi',
    guests('Cid', 'Ann', 'Bea') + 'Hi',
  ],
  ['the name of the same guest', guests('Anna') + 'Hi', guests('Anne') + 'Hi', undefined],
])('two people change %s', (_, mine, others, merged) => {
  expect(mergeDescriptions(guests('Ann') + 'Hi', mine, others)).toBe(merged);
});

test('of two first lists of guests, none becomes text', () => {
  expect(mergeDescriptions('Hi', guests('Ann') + 'Hi', guests('Bea') + 'Hi')).toBeUndefined();
});
