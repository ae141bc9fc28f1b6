import { expect, test } from 'vitest';
import { t } from '#i18n/texts.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import { mergeRelationDraft } from './mergeRelationDraft.ts';
import { draftOf, isSelf, readDraft, toggleRole, toggleSelf } from './personDraft.ts';
import { nameAmong } from './nameAmong.ts';
import { personNameKey } from './personName.ts';

const relation = (person_name: string, more: Partial<ProfileRelation> = {}): ProfileRelation => ({
  relation_id: person_name,
  person_name,
  type: 'unspecified',
  roles: [],
  reciprocal_roles: [],
  aliases: [],
  evidence: [],
  ...more,
});

test('knows a name in other letters', () => {
  expect(personNameKey('Ａｄａ　Lovelace')).toBe(personNameKey('adalovelace'));
});

test('tells people of one name apart by their roles and notes', () => {
  const roles = [{ type: 'other' as const, custom_type: 'neighbour' }];
  const people = [
    relation('Jo', { roles, description: 'Has the key' }),
    relation('Jo', { roles, aliases: ['Joanna', 'Joey'] }),
    relation('jo'),
    relation('Ada', { roles, description: 'Has a dog' }),
  ];
  const names = ['Jo · neighbour · Has the key', 'Jo · neighbour · Joanna, Joey', 'jo', 'Ada'];
  expect(people.map(nameAmong(t, people))).toEqual(names);
});

test('merges names, roles and notes, without losing or repeating any', () => {
  const target = relation('Alice', {
    aliases: ['Al'],
    roles: [{ type: 'friend' }],
    description: 'allergic to nuts',
  });
  const source = relation('Alice B', {
    aliases: ['al', 'ALICE', 'B., Alice'],
    roles: [{ type: 'friend' }, { type: 'other', custom_type: 'neighbour' }],
    description: 'from school',
  });
  const twin = relation('Alice', { description: 'from school' });
  expect(mergeRelationDraft(target, [source, twin])).toEqual({
    person_name: 'Alice',
    aliases: ['Al', 'Alice B', 'B., Alice'],
    roles: [{ type: 'friend' }, { type: 'other', custom_type: 'neighbour' }],
    reciprocal_roles: [],
    description: 'allergic to nuts\nfrom school',
  });
});

const smith = { person_name: 'Jo', roles: [], aliases: ['Smith, John'] };

test.each([
  ['an untouched name with a comma', {}, ['Smith, John'], []],
  ['four names', { aliases: 'a, b，c、d, ' }, ['a', 'b', 'c', 'd'], []],
  ['too many names', { aliases: 'a,'.repeat(11) }, Array(11).fill('a'), ['aliases']],
  ['a name that is too long', { aliases: '😀'.repeat(129) }, ['😀'.repeat(129)], ['alias']],
  ['nobody', { name: ' ' }, ['Smith, John'], ['name']],
  ['a role without a word', { roles: [{ type: 'other' as const }] }, ['Smith, John'], ['custom']],
])('reads %s', (_, typed, aliases, expected) => {
  const { person, faults } = readDraft({ ...draftOf(smith), ...typed }, smith);
  expect(person.aliases).toEqual(aliases);
  expect(faults).toEqual(expected);
});

test('leaves the user themself for another role', () => {
  const empty = draftOf({ person_name: 'Me', roles: [{ type: 'mentor' }] });
  const self = { ...empty, ...toggleSelf(empty) };
  expect(isSelf(self)).toBe(true);
  expect(toggleRole(self, 'friend')).toEqual({ roles: [{ type: 'friend' }], custom: '' });
});
