import type { Hotword } from '#schema/vorlane/profile/v1/hotword_pb.ts';
import { requirePart, timestampToIso } from '#transport/calls/replyChecks.ts';

/** A word or phrase that the user has added for speech recognition. */
export interface HotwordRecord {
  hotword_id: string;
  phrase: string;
  etag: string;
  created_at?: string;
  updated_at?: string;
  /** The person who has this name. */
  linked_relation_id?: string;
}

/**
 * Returns a key for comparing phrases. The key ignores upper and lower case, and the difference between full-width and
 * normal characters.
 */
export const hotwordPhraseKey = (phrase: string): string =>
  phrase.trim().normalize('NFKC').toLocaleLowerCase();

export const mapHotword = (hotword: Hotword): HotwordRecord => ({
  hotword_id: requirePart(hotword.hotwordId, 'hotword_id'),
  phrase: hotword.phrase,
  etag: hotword.etag,
  created_at: timestampToIso(hotword.createdAt),
  updated_at: timestampToIso(hotword.updatedAt),
  linked_relation_id: hotword.linkedRelationId || undefined,
});
