import { isDeepStrictEqual } from 'node:util';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { type EvidenceRef, EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import { create } from '#schema/runtime.ts';
import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { type Suggestion, SuggestionSchema } from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import { nextEtag } from '../../core/etags.ts';
import type { Hint } from './conversationHints.ts';

/** Limit for the quotes that are stored with a suggestion or a person. Without a limit, they could fill the disk. */
export const mostQuotes = 100;

/** Returns a suggestion with the content of the first hint and the quotes of all hints. */
export function suggestionFrom(
  { id, occurredAt }: MomentMessage,
  hints: readonly Hint[],
  most = mostQuotes,
): Suggestion {
  const quotes = [...new Set(hints.map(({ quote }) => quote))].slice(0, most);
  const source = EvidenceRefSource.VORLANE_MOMENT;
  return create(SuggestionSchema, {
    payload: hints[0]!.payload,
    evidence: quotes.map((quote) => ({ source, externalId: String(id), occurredAt, quote })),
  });
}

interface MergedSuggestion {
  suggestion: Suggestion;
  /** Whether the user should see the change, so that clients are informed. */
  isVisibleChange: boolean;
}

/**
 * Returns an existing suggestion in which `hints` replace what their conversation has contributed earlier. `earlier`
 * contains the quotes of all conversations that still exist. Returns undefined if nothing changes.
 */
export function mergeHints(
  earlier: Suggestion,
  moment: MomentMessage,
  hints: readonly Hint[],
): MergedSuggestion | undefined {
  const isFromMoment = ({ externalId }: EvidenceRef) => externalId === String(moment.id);
  const evidenceBefore = earlier.evidence.filter(isFromMoment);
  const otherEvidence = earlier.evidence.filter((each) => !isFromMoment(each));
  const { payload, evidence } = suggestionFrom(moment, hints, mostQuotes - otherEvidence.length);
  // The suggestion for a voice belongs to a single conversation, so there are no other quotes to keep.
  if (payload.case === 'voiceprint')
    return { suggestion: { ...earlier, payload, evidence }, isVisibleChange: false };

  const quotesOf = (refs: EvidenceRef[]) => refs.map(({ quote }) => quote);
  if (isDeepStrictEqual(quotesOf(evidence), quotesOf(evidenceBefore))) {
    // The new summary of the conversation contains a task for this promise, so store the reference to the task.
    const isLatestPromise = payload.case === 'todo' && isFromMoment(earlier.evidence.at(-1)!);
    return isLatestPromise
      ? { suggestion: { ...earlier, payload }, isVisibleChange: false }
      : undefined;
  }

  // The user may have made the same promise again for another time, so use the newest version.
  const isPromise = payload.case === 'todo' || payload.case === 'scheduleEvent';
  const suggestion = {
    ...earlier,
    payload: isPromise ? payload : earlier.payload,
    evidence: [...otherEvidence, ...evidence],
    updatedAt: timestampNow(),
    etag: nextEtag(earlier),
  };
  return { suggestion, isVisibleChange: true };
}
