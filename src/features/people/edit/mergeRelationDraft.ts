/*
 * Builds the input for one person out of a target and its sources. The target comes first in each
 * list, so its name stays and its spelling of an alias wins over later ones.
 */
import type { ProfileRelationInput } from '#models/people/calls.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import { personNameKey } from './personName.ts';

/**
 * Keeps the first item for each key and the order of the items.
 */
function firstOfEach<Item>(items: readonly Item[], keyOf: (item: Item) => string): Item[] {
  const seenKeys = new Set<string>();
  return items.filter((item) => {
    const key = keyOf(item);
    const isNew = !seenKeys.has(key);
    seenKeys.add(key);
    return isNew;
  });
}

/** Combines several people into one. The user can edit the result before the merge. */
export function mergeRelationDraft(
  target: ProfileRelation,
  sources: readonly ProfileRelation[],
): ProfileRelationInput {
  const all = [target, ...sources];
  // The names of the sources become aliases, unless they are blank or only another spelling of the
  // target's name.
  const names = [
    ...target.aliases,
    ...sources.flatMap(({ person_name, aliases }) => [person_name, ...aliases]),
  ].filter((name) => ![personNameKey(target.person_name), ''].includes(personNameKey(name)));
  // The empty array makes `flatMap` skip people with a missing or blank note.
  const notes = new Set(all.flatMap(({ description }) => description?.trim() || []));
  return {
    person_name: target.person_name,
    roles: firstOfEach(
      all.flatMap(({ roles }) => roles),
      ({ type, custom_type = '' }) => `${type} ${custom_type}`,
    ),
    aliases: firstOfEach(names, personNameKey),
    reciprocal_roles: target.reciprocal_roles,
    description: [...notes].join('\n') || undefined,
  };
}
