import { hasEveryWord } from '#i18n/hasEveryWord.ts';
import type { RelationRole } from '#models/people/relationRole.ts';

/** Which family of colours a kind of relation belongs to. */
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

/** A person as the graph shows them. */
export interface GraphPerson {
  id: string;
  name: string;
  /** Other names, joined; may be empty. */
  alias: string;
  /** What the relation is called. People are grouped by it. */
  type: string;
  typeTone: RelationTone;
  description?: string;
  /** When they were last mentioned, as it is read. */
  last?: string;
  /** What the relation rests on; here only how much it is. */
  ev: readonly unknown[];
}

/** How two people know each other. */
export interface GraphEdge {
  id?: string;
  a: string;
  b: string;
  label: string;
}

export const edgeKey = ({ id, a, b }: GraphEdge): string => id ?? [a, b].sort().join('~');

/** What the pointer can be on. */
export type GraphSubject = { kind: 'person'; id: string } | { kind: 'edge'; key: string };

export type GraphSelection = GraphSubject | { kind: 'me' };

/** The people of each kind, counted in the order in which the kinds first appear. */
export function countByType(people: readonly GraphPerson[]): [type: string, count: number][] {
  const counts = new Map<string, number>();
  for (const { type } of people) counts.set(type, (counts.get(type) ?? 0) + 1);
  return [...counts];
}

export const byEvidence = (people: readonly GraphPerson[]): GraphPerson[] =>
  people.toSorted((one, other) => other.ev.length - one.ev.length);

export const matchesPersonQuery = ({ name, alias }: GraphPerson, query: string): boolean =>
  hasEveryWord([name, alias], query);
