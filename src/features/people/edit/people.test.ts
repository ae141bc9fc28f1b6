/*
 * Checks the pure functions behind the forms and the graph labels: name keys, labels for shared
 * names, merging people, and the conversion between drafts and inputs for people and edges. Most
 * expected texts come from the real `t`, so they follow the current language and wording. Both
 * draft modules export `draftOf` and `readDraft`, so the one for edges is imported as a namespace.
 */
import { expect, test } from 'vitest';
import { t } from '#i18n/texts.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import type { ProfileRelationEdge } from '#models/people/relationEdge.ts';
import type { RelationRole } from '#models/people/relationRole.ts';
import * as edgeDraft from './edgeDraft.ts';
import { mergeRelationDraft } from './mergeRelationDraft.ts';
import { draftOf, isSelf, personErrors, readDraft, toggleRole, toggleSelf } from './personDraft.ts';
import { nameAmong } from './nameAmong.ts';
import { personNameKey } from './personName.ts';
import type { RoleType } from './roles.ts';

/**
 * Builds a person with empty lists. The id equals the name, so people of the same name share an id
 * unless `more` sets another.
 */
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

test('ignores the case, width and spaces of a name', () => {
  expect(personNameKey('Ａｄａ　Lovelace')).toBe(personNameKey('adalovelace'));
});

test('adds roles and notes to the names of people who share a name', () => {
  const roles = [{ type: 'other' as const, custom_type: 'neighbour' }];
  const people = [
    relation('Jo', { roles, description: 'Has the key' }),
    relation('Jo', { roles, aliases: ['Joanna', 'Joey'] }),
    relation('jo'),
    relation('Ada', { roles, description: 'Has a dog' }),
  ];
  // "jo" counts as sharing the name, but has no role or note to add. Ada's name is unique, so hers
  // are left out. The second Jo has no description, so the aliases take its place.
  const names = ['Jo · neighbour · Has the key', 'Jo · neighbour · Joanna, Joey', 'jo', 'Ada'];
  expect(people.map(nameAmong(t, people))).toEqual(names);
});

test('merges names, roles and notes without losing or repeating any', () => {
  const target = relation('Alice', {
    aliases: ['Al'],
    roles: [{ type: 'friend' }],
    description: 'allergic to nuts',
  });
  // "al" repeats the target's alias "Al", and "ALICE" repeats the target's name, so both
  // disappear. "B., Alice" has the key "b.,alice" and stays.
  const source = relation('Alice B', {
    aliases: ['al', 'ALICE', 'B., Alice'],
    roles: [{ type: 'friend' }, { type: 'other', custom_type: 'neighbour' }],
    description: 'from school',
  });
  // Has the target's name, so it adds no alias, and its note is already there from `source`.
  const twin = relation('Alice', { description: 'from school' });
  expect(mergeRelationDraft(target, [source, twin])).toEqual({
    person_name: 'Alice',
    aliases: ['Al', 'Alice B', 'B., Alice'],
    roles: [{ type: 'friend' }, { type: 'other', custom_type: 'neighbour' }],
    reciprocal_roles: [],
    description: 'allergic to nuts\nfrom school',
  });
});

/**
 * The alias contains a comma itself, so joining and splitting the aliases could break it into two.
 */
const smith = { person_name: 'Jo', roles: [], aliases: ['Smith, John'] };

// Each row holds a title, the fields that the user changed, the aliases expected after reading,
// and the expected errors. Eleven times "a," gives eleven aliases, because the empty part at the
// end is dropped and repeated names are kept.
test.each([
  ['an unchanged alias with a comma', {}, ['Smith, John'], {}],
  [
    'aliases around one with a comma',
    { aliases: 'J, Smith, John, K' },
    ['J', 'Smith, John', 'K'],
    {},
  ],
  ['a longer name in an alias with a comma', { aliases: 'Smith, Johnny' }, ['Smith', 'Johnny'], {}],
  [
    'aliases that are separated by different commas',
    { aliases: 'a, b，c、d, ' },
    ['a', 'b', 'c', 'd'],
    {},
  ],
  [
    'too many aliases',
    { aliases: 'a,'.repeat(11) },
    Array(11).fill('a'),
    { aliases: t('profile.relationAliasesLimit', { n: 10 }) },
  ],
  [
    'an alias that is too long',
    { aliases: '😀'.repeat(129) },
    ['😀'.repeat(129)],
    { aliases: t('profile.relationAliasLengthLimit', { n: 128 }) },
  ],
  ['an empty name', { name: ' ' }, ['Smith, John'], { name: t('profile.personNameRequired') }],
  [
    'a custom role without a name',
    { roles: [{ type: 'other' as const }] },
    ['Smith, John'],
    { custom: t('profile.relationCustomPlaceholder') },
  ],
])('reads %s', (_, typed, aliases, expected) => {
  const person = readDraft({ ...draftOf(smith), ...typed }, smith);
  expect(person.aliases).toEqual(aliases);
  expect(personErrors(t, person)).toEqual(expected);
});

// The entry starts as a mentor, so this also covers that choosing "me" drops earlier roles.
test('replaces the role "me" when the user chooses another role', () => {
  const empty = draftOf({ person_name: 'Me', roles: [{ type: 'mentor' }] });
  const self = { ...empty, ...toggleSelf(empty) };
  expect(isSelf(self)).toBe(true);
  expect(toggleRole(self, 'friend')).toEqual({ roles: [{ type: 'friend' }], custom: '' });
});

// Each row holds the new role of the first person and what should remain of the second person's
// first role. Friend is mutual and is copied, while mentor is not, so the old role goes. Colleague
// is no change of type, so "collaborator" stays.
test.each<[from: string, to: RelationRole, back: RelationRole[]]>([
  ['a mutual role', { type: 'friend' }, [{ type: 'friend' }]],
  ['a role in one direction', { type: 'mentor' }, []],
  ['the same role with a note', { type: 'colleague' }, [{ type: 'collaborator' }]],
])('changes the role of the other person together with the first one: %s', (_, role, back) => {
  // The second role on both sides, which the form doesn't show and which has to survive the edit.
  const family = { type: 'family' as const };
  const edge: ProfileRelationEdge = {
    edge_id: 'edge',
    from_relation_id: 'ada',
    to: { kind: 'relation', relation_id: 'jo' },
    roles: [{ type: 'colleague' }, family],
    reciprocal_roles: [{ type: 'collaborator' }, family],
    origin: 'user_created',
    etag: '1',
  };
  const draft = { ...edgeDraft.draftOf(edge), type: role.type as RoleType, description: 'Met' };
  expect(edgeDraft.readDraft(draft, edge)).toMatchObject({
    roles: [role, family],
    reciprocal_roles: [...back, family],
    description: 'Met',
  });
});
