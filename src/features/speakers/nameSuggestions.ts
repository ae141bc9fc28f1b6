/*
 * Suggests names while the user types, by comparing normalized text from people and active
 * voiceprints. The result keeps the original spelling, has no duplicates and is cut only after
 * sorting.
 */
import { normalizeSearchText } from '#i18n/normalizeSearchText.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';

const most = 8;

/**
 * Returns the names of known people and voices that contain the typed text. Names that begin with the text come first.
 */
export function nameSuggestions(
  typed: string,
  relations: readonly Pick<ProfileRelation, 'person_name' | 'aliases'>[],
  voiceprints: readonly Pick<Voiceprint, 'display_name' | 'status'>[],
): string[] {
  const query = normalizeSearchText(typed);
  if (!query) return [];
  const matches = (name: string) => normalizeSearchText(name).includes(query);
  // A match in an alias suggests the person's main name, not the alias.
  const people = relations
    .filter(({ person_name, aliases }) => [person_name, ...aliases].some(matches))
    .map(({ person_name }) => person_name.trim());
  const voices = voiceprints
    .filter(({ status, display_name }) => status === 'active' && matches(display_name))
    .map(({ display_name }) => display_name.trim());
  const names = [...new Set([...people, ...voices])].filter(Boolean);
  const begins = (name: string) => normalizeSearchText(name).startsWith(query);
  // For "sam", "Samuel" comes before "Rosamund". A person found only by an alias lands in the
  // second group.
  return [...names.filter(begins), ...names.filter((name) => !begins(name))].slice(0, most);
}
