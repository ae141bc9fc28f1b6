import type { Translate } from '#i18n/texts.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import { personNameKey } from './personName.ts';
import { roleLabels } from './roles.ts';

type Person = Pick<ProfileRelation, 'person_name' | 'roles'>;

/** Names people where one of them is chosen: those who share a name with their role. */
export function nameAmong(t: Translate, people: readonly Person[]): (person: Person) => string {
  const names = people.map(({ person_name }) => personNameKey(person_name));
  const shared = new Set(names.filter((name, index) => names.indexOf(name) !== index));
  return ({ person_name, roles }) =>
    shared.has(personNameKey(person_name))
      ? [person_name, roleLabels(t, roles)].filter(Boolean).join(' · ')
      : person_name;
}
