/*
 * Checks which drafts count as a search for a skill, and in which order the matches are listed.
 */
import { expect, test } from 'vitest';
import type { Skill } from '../../settings/records.ts';
import { rankSkills, skillQuery } from './rankSkills.ts';

test.each([
  ['/', ''],
  ['/min', 'min'],
  ['／min', 'min'],
  ['/min ', undefined],
  ['/a/b', undefined],
  ['see /min', undefined],
])('the draft %j searches for the skill %j', (draft, query) => {
  expect(skillQuery(draft)).toBe(query);
});

test('lists skills whose name begins with the query before skills that only contain the query', () => {
  const skills = [
    { name: 'team-minutes', title: '' },
    { name: 'notes', title: 'Ｍinutes of a meeting' },
    { name: 'minutes', title: '' },
    { name: 'plan', title: '' },
  ] as Skill[];
  const names = (query: string) => rankSkills(skills, query).map(({ name }) => name);
  // "notes" matches only by its title, whose full-width M is normalized. It stays behind
  // "team-minutes" because each group keeps the order of the input.
  expect(names('MIN')).toEqual(['minutes', 'team-minutes', 'notes']);
  expect(names('')).toEqual(['team-minutes', 'notes', 'minutes', 'plan']);
});
