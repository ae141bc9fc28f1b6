/*
 * Turns the relations and edges of a profile into the people and edges that the graph draws.
 * Labels are translated here, so the graph code gets finished texts.
 */
import { formatDate } from '#i18n/dates.ts';
import { formatList } from '#i18n/formatList.ts';
import type { Translate } from '#i18n/texts.ts';
import type { ProfileEvidence } from '#models/people/evidence.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import type { ProfileRelationEdge } from '#models/people/relationEdge.ts';
import { roleLabel, roleLabels } from './edit/roles.ts';
import { type GraphEdge, type GraphPerson, relationTones } from './graph/graphPerson.ts';

/**
 * Sorts a copy. The dates are compared as text, and evidence without a date comes last.
 */
export const newestFirst = (evidence: readonly ProfileEvidence[]): ProfileEvidence[] =>
  evidence.toSorted((one, other) => (other.occurred_at ?? '').localeCompare(one.occurred_at ?? ''));

/**
 * People are grouped by the translated `type`, so relations with the same label share a sector.
 */
export function graphPerson(t: Translate, relation: ProfileRelation): GraphPerson {
  const evidence = newestFirst(relation.evidence);
  return {
    id: relation.relation_id,
    name: relation.person_name,
    alias: formatList(relation.aliases),
    type: roleLabel(t, relation),
    typeTone: relationTones[relation.type],
    description: relation.description,
    last: formatDate(evidence[0]?.occurred_at) || undefined,
    ev: evidence,
  };
}

/**
 * `indexGraph` and `crowdFinder` look up both ends without a check, so edges with an `external:`
 * end must be filtered out before.
 */
export const graphEdge = (
  t: Translate,
  { edge_id, from_relation_id, to, roles }: ProfileRelationEdge,
): GraphEdge => ({
  id: edge_id,
  a: from_relation_id,
  // If the second person isn't in the graph, use an id that belongs to nobody, so that the edge isn't drawn.
  b: to.kind === 'relation' ? to.relation_id : `external:${edge_id}`,
  label: roleLabels(t, roles) || t('common.view'),
});
