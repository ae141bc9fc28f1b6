import type { ProfileRelation } from '#schema/vorlane/profile/v1/relation_pb.ts';
import type { State } from '../ground/state.ts';
import { addHotword, hotwordsOf } from '../personal/hotwords.ts';

/** Lets speech recognition know the names of a person, and no longer those that the person had before. */
export function listenForNames(
  state: State,
  uid: number,
  { relationId, personName, aliases }: ProfileRelation,
): void {
  const shelf = hotwordsOf(state);
  const names = new Set([personName, ...aliases]);
  for (const { hotwordId, phrase, linkedRelationId } of shelf.of(uid)) {
    if (linkedRelationId === relationId && !names.has(phrase)) shelf.delete(uid, hotwordId);
    names.delete(phrase);
  }
  for (const phrase of names) addHotword(state, uid, phrase, relationId);
}
