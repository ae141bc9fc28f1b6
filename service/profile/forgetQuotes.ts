import type { EvidenceRef } from '#schema/common/v1/evidence_pb.ts';
import type { State } from '../core/state.ts';
import { edgesOf } from './edges.ts';
import { goalsOf } from './goals.ts';
import { relationsOf } from './people.ts';

interface Quoting<Item> {
  of(uid: number): Item[];
  put(uid: number, id: string, item: Item): Item;
}

/** Takes away what was said in a conversation that is gone, from all that the user's profile rests on it. */
export function forgetQuotes(state: State, uid: number, momentId: bigint): void {
  function forget<Item extends { evidence: EvidenceRef[] }>(
    collection: Quoting<Item>,
    idOf: (item: Item) => string,
  ) {
    for (const item of collection.of(uid)) {
      const evidence = item.evidence.filter(({ externalId }) => externalId !== String(momentId));
      if (evidence.length < item.evidence.length)
        collection.put(uid, idOf(item), { ...item, evidence });
    }
  }
  forget(relationsOf(state), ({ relationId }) => relationId);
  forget(edgesOf(state), ({ edgeId }) => edgeId);
  forget(goalsOf(state), ({ goalId }) => goalId);
}
