import type { ProfileRelation } from '#features/people/relation.ts';

/** Those of the people that stand behind the last one who was read again. People stand in the order of the service. */
export function peopleBeyond(
  read: readonly ProfileRelation[],
  held: readonly ProfileRelation[],
): ProfileRelation[] {
  const ids = new Set(read.map(({ relation_id }) => relation_id));
  return held.slice(held.findLastIndex(({ relation_id }) => ids.has(relation_id)) + 1);
}
