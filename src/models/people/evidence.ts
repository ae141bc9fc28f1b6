import { type EvidenceRef, EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';

type SourceWord = WordOf<typeof EvidenceRefSource>;

/**
 * The source of a statement about the user. Conferences count as "unknown", because the client has no links to them.
 */
export type EvidenceSourceName = Exclude<SourceWord, `vorlane_conference${string}`> | 'unknown';

const isNamed = (word: SourceWord): word is Exclude<EvidenceSourceName, 'unknown'> =>
  !word.startsWith('vorlane_conference');

export function evidenceSourceName(source: EvidenceRefSource): EvidenceSourceName {
  const word = enumWord(EvidenceRefSource, source);
  return word && isNamed(word) ? word : 'unknown';
}

/** The evidence for a statement about the user. */
export interface ProfileEvidence {
  source: EvidenceSourceName;
  /** The id of the moment, goal or person from which the statement comes. */
  external_id: string;
  occurred_at?: string;
  quote?: string;
  chat_session_id?: string;
  chat_message_id?: string;
}

export const mapEvidenceRef = (evidence: EvidenceRef): ProfileEvidence => ({
  source: evidenceSourceName(evidence.source),
  external_id: evidence.externalId,
  occurred_at: timestampToIso(evidence.occurredAt),
  quote: evidence.quote || undefined,
  chat_session_id: evidence.chatSessionId || undefined,
  chat_message_id: evidence.chatMessageId || undefined,
});
