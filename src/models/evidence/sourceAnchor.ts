/*
 * Converts the place of a quote from its protobuf message into a plain union that `kind` tells
 * apart. The case of the locator selects the variant, and bigint values pass through
 * `toSafeInteger` on the way. An anchor that is missing, unknown or incomplete becomes undefined
 * instead of a half-filled object.
 */
import type { SourceAnchor } from '#schema/vorlane/profile/v1/chat_reference_pb.ts';
import { toSafeInteger } from '#transport/calls/replyChecks.ts';

/** The place of a quote in its source. */
export type SuggestionSourceAnchor =
  | { kind: 'chat_turn'; session_id: string; user_message_id: string }
  | { kind: 'moment_transcript'; transcript_revision: number; segment_ids: string[] }
  | { kind: 'moment_content'; source_ids: number[]; asset_ids: number[] };

const idsOf = (ids: bigint[], name: string): number[] =>
  ids.map((id) => toSafeInteger(id, `profile_chat_reference.${name}`));

/** Returns undefined if the anchor lacks the ids that are needed to find the place. */
export function mapSuggestionSourceAnchor(
  anchor?: SourceAnchor,
): SuggestionSourceAnchor | undefined {
  // Without an anchor, `locator` is undefined, and the switch ends in its default branch.
  const { locator } = anchor ?? {};
  switch (locator?.case) {
    case 'chatTurn': {
      const { sessionId, userMessageId } = locator.value;
      if (!sessionId || !userMessageId) return undefined;
      return { kind: 'chat_turn', session_id: sessionId, user_message_id: userMessageId };
    }
    case 'momentTranscript': {
      const { transcriptRevision, segmentIds } = locator.value;
      // Revisions count from 1 here. Callers can rely on a first segment id, because an empty list
      // is rejected.
      if (transcriptRevision <= 0n || segmentIds.length === 0) return undefined;
      return {
        kind: 'moment_transcript',
        transcript_revision: toSafeInteger(
          transcriptRevision,
          'profile_chat_reference.transcript_revision',
        ),
        segment_ids: segmentIds,
      };
    }
    case 'momentContent': {
      const { sourceIds, assetIds } = locator.value;
      // One id in either list is enough, so an anchor with no sources and one asset is kept.
      if (sourceIds.length + assetIds.length === 0) return undefined;
      return {
        kind: 'moment_content',
        source_ids: idsOf(sourceIds, 'source_id'),
        asset_ids: idsOf(assetIds, 'asset_id'),
      };
    }
    default:
      return undefined;
  }
}
