/*
 * Checks the edits on the sample circle and the generator of sample mentions. The expected counts
 * follow from the links in `demoPeople.ts`, so they change with that data.
 */
import { expect, test } from 'vitest';
import { demoPeople, demoPerson, demoRelations } from './demoPeople.ts';
import { merged, withoutPerson } from './peopleEdits.ts';

const circle = { people: demoPeople, relations: demoRelations };
/**
 * The gaps skip positions, so each name matches the numbers that count from 1 in `links`.
 */
const [first, second, , fourth, , , , eighth, ninth] = demoPeople;

test('merging two people keeps their names, mentions and relations, without duplicates', () => {
  const { people, relations } = merged(circle, eighth!, ninth!);
  expect(people).toHaveLength(20);
  expect(people.find(({ id }) => id === ninth!.id)).toMatchObject({ alias: eighth!.name });
  const dates = people.find(({ id }) => id === ninth!.id)!.ev.map(({ date }) => date);
  expect(dates).toEqual(dates.toSorted().toReversed());
  // 5 mentions of the eighth person and 2 of the ninth; equal dates are not merged.
  expect(dates).toHaveLength(7);
  // The relation between the two merged people is gone.
  expect(relations).toHaveLength(demoRelations.length - 1);

  // Both know the fourth person, so moving 2–4 to 1–4 creates a duplicate, of which one must
  // remain. The target already has an alias and keeps it.
  const others = merged(circle, second!, first!);
  expect(others.people[0]!.alias).toBe(first!.alias);
  expect(others.relations.filter(({ a, b }) => a === first!.id && b === fourth!.id)).toHaveLength(
    1,
  );
});

test('deleting a person deletes their relations, too', () => {
  const { people, relations } = withoutPerson(circle, first!.id);
  expect(people).not.toContain(first);
  // The first person is in three links: 1–2, 1–4 and 17–1.
  expect(relations).toHaveLength(demoRelations.length - 3);
});

test('creates the requested number of mentions, newest first', () => {
  // The seed is 2 + 108 = 110, so the date positions are 6, 0, 2, 4 and 6 (modulo 8). This is why
  // the oldest date appears twice.
  const { ev } = demoPerson('ly', '陆远', '同事', 5);
  expect(ev.map(({ date }) => date)).toEqual([
    '2026-09-26',
    '2026-09-19',
    '2026-09-11',
    '2026-08-28',
    '2026-08-28',
  ]);
  expect(ev[0]!.text).toMatch(/^陆远/);
});
