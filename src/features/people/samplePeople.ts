/*
 * Builds a small invented graph in the shape of loaded profile data, so that it can take the same
 * path as real relations and edges. The tables hold only keys, kinds and amounts, and the names
 * and labels come from the translated texts. `idOf` gives people and edge ends the same ids, which
 * is what connects them.
 */
import { textGroup } from '#i18n/texts.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import type { ProfileRelationEdge } from '#models/people/relationEdge.ts';
import type { RoleType } from './edit/roles.ts';

type SampleKey = 'ji' | 'wyb' | 'lys' | 'hyt' | 'zqm' | 'wk' | 'jjy' | 'mom' | 'dad' | 'xb' | 'az';

/**
 * The number of mentions decides the ring: `az` with 1 is on the outermost, while `wk` with 5
 * counts as 4 and is on the innermost.
 */
const people: [key: SampleKey, type: RoleType, mentions: number][] = [
  ['ji', 'colleague', 2],
  ['wyb', 'colleague', 3],
  ['lys', 'colleague', 4],
  ['hyt', 'colleague', 4],
  ['zqm', 'colleague', 3],
  ['wk', 'colleague', 5],
  ['jjy', 'colleague', 3],
  ['mom', 'family', 4],
  ['dad', 'family', 2],
  ['xb', 'friend', 3],
  ['az', 'friend', 1],
];

/**
 * The order within a pair matters, because `from-to` is also the key of its label, such as
 * `ji-wyb`.
 */
const edges: [from: SampleKey, to: SampleKey][] = [
  ['ji', 'wyb'],
  ['ji', 'lys'],
  ['wyb', 'lys'],
  ['lys', 'hyt'],
  ['hyt', 'zqm'],
  ['jjy', 'wk'],
  ['wk', 'zqm'],
  ['mom', 'dad'],
  ['xb', 'az'],
];

const idOf = (key: SampleKey) => `sample-${key}`;

/** Returns invented people, which show a new user how the graph works. */
export function samplePeople(): ProfileRelation[] {
  const texts = textGroup('profilePeople.samples');
  // Not everybody has an alias, hence `Partial`. Without one, the list of aliases is empty.
  const aliases: Partial<Record<SampleKey, string>> = textGroup('profilePeople.sampleAliases');
  return people.map(([key, type, mentions]) => {
    const { name, description } = texts[key];
    const alias = aliases[key];
    return {
      relation_id: idOf(key),
      person_name: name,
      type,
      roles: [{ type }],
      reciprocal_roles: [],
      aliases: alias ? [alias] : [],
      description,
      evidence: Array.from({ length: mentions }, () => ({ source: 'unknown', external_id: '' })),
    };
  });
}

export function sampleEdges(): ProfileRelationEdge[] {
  // The key is cast below, so the compiler doesn't notice if a new pair has no text.
  const texts = textGroup('profilePeople.sampleEdges');
  return edges.map(([from, to]) => ({
    edge_id: `sample-edge-${from}-${to}`,
    from_relation_id: idOf(from),
    to: { kind: 'relation', relation_id: idOf(to) },
    roles: [{ type: 'other', custom_type: texts[`${from}-${to}` as keyof typeof texts] }],
    reciprocal_roles: [],
    origin: 'kg_inferred',
    etag: '',
  }));
}
