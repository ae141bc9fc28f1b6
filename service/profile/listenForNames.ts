import { randomUUID } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import { HotwordSchema } from '#schema/vorlane/profile/v1/hotword_pb.ts';
import type { ProfileRelation } from '#schema/vorlane/profile/v1/relation_pb.ts';
import type { State } from '../ground/state.ts';
import { hotwordsOf } from '../personal/hotwords.ts';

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
  const now = timestampNow();
  for (const phrase of names) {
    const hotwordId = randomUUID();
    const times = { createdAt: now, updatedAt: now };
    const about = { hotwordId, phrase, linkedRelationId: relationId, ...times, etag: '1' };
    shelf.put(uid, hotwordId, create(HotwordSchema, about));
  }
}
