import { cutWords } from '#base/truncate.ts';
import type { Translate } from '#i18n/texts.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import { personNameKey } from './personName.ts';
import { roleLabels } from './roles.ts';

type Person = Pick<ProfileRelation, 'person_name' | 'roles' | 'aliases' | 'description'>;

const longestNote = 40;

/**
 * Returns a function that creates the label of a person in a list. If several people share a name, their roles and a
 * note are added.
 */
export function nameAmong(t: Translate, people: readonly Person[]): (person: Person) => string {
  const names = people.map(({ person_name }) => personNameKey(person_name));
  const shared = new Set(names.filter((name, index) => names.indexOf(name) !== index));
  return ({ person_name, roles, aliases, description }) => {
    if (!shared.has(personNameKey(person_name))) return person_name;
    const note = cutWords(description || aliases.join(', '), longestNote);
    return [person_name, roleLabels(t, roles), note].filter(Boolean).join(' · ');
  };
}
