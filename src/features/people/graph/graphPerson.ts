import { hasEveryWord } from '#i18n/hasEveryWord.ts';
import type { RelationRole } from '#models/people/relationRole.ts';

/** The colour of a kind of relation. */
export type RelationTone = 'work' | 'family' | 'friend';

export const relationTones: Record<RelationRole['type'], RelationTone> = {
  collaborator: 'work',
  colleague: 'work',
  friend: 'friend',
  family: 'family',
  mentor: 'work',
  spouse: 'family',
  other: 'friend',
  unspecified: 'friend',
};

export interface GraphPerson {
  id: string;
  name: string;
  /** Other names of the person as one text. May be empty. */
  alias: string;
  /** The kind of relation, in the interface language. People of the same kind are placed together. */
  type: string;
  typeTone: RelationTone;
  description?: string;
  /** The date of the latest mention, formatted for the user. */
  last?: string;
  /** The evidence for this person. The graph uses only its amount. */
  ev: readonly unknown[];
}

/** An edge of the graph: two people who know each other. */
export interface GraphEdge {
  id?: string;
  a: string;
  b: string;
  label: string;
}

export const edgeKey = ({ id, a, b }: GraphEdge): string => id ?? [a, b].sort().join('~');

export type GraphSubject = { kind: 'person'; id: string } | { kind: 'edge'; key: string };

export type GraphSelection = GraphSubject | { kind: 'me' };

/** Counts the people of each kind. The kinds are in the order in which they first appear. */
export function countByType(people: readonly GraphPerson[]): [type: string, count: number][] {
  const counts = new Map<string, number>();
  for (const { type } of people) counts.set(type, (counts.get(type) ?? 0) + 1);
  return [...counts];
}

export const byEvidence = (people: readonly GraphPerson[]): GraphPerson[] =>
  people.toSorted((one, other) => other.ev.length - one.ev.length);

export const matchesPersonQuery = ({ name, alias }: GraphPerson, query: string): boolean =>
  hasEveryWord([name, alias], query);
